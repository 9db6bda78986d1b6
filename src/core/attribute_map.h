#pragma once
#include <cstdint>
#include <map>
#include <utility>
#include <vector>

namespace qd {

// What a piece of equipment, a gene or a collection adds: attribute template id to a pair of numbers,
// (low, high) for attributes over a range, else the first counts.
using AttributeMap = std::map<uint16_t, std::pair<float, float>>;
using AttributeChanges = std::vector<std::pair<uint32_t, float>>;

// By how much each first number grew or shrank, unchanged ones left out.
AttributeChanges calcAttrChange(const AttributeMap& before, const AttributeMap& after);
AttributeChanges calcAttrAdd(const AttributeMap& attributes);
AttributeChanges calcAttrSub(const AttributeMap& attributes);

}  // namespace qd
