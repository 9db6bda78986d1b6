#pragma once
#include <string>

#include "core/AnyValue.h"

namespace qd {

// Named values that a record hands to the code it names, which alone knows what they mean.
using Params = AnyMap;

inline const AnyValue& paramOf(const Params& params, const std::string& name) {
    const auto found = params.find(name);
    return found == params.end() ? AnyValue::Null : found->second;
}

// One entry of a parameter list that may name a parameter twice.
struct ParamInfo {
    uint8_t type = 0;
    std::string name;
    AnyValue value;
};

}  // namespace qd
