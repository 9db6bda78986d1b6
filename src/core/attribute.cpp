/*
 * Draws random ranges, and compares, hashes and prints the seven parts of a numeric attribute; its
 * computed and old values take no part in these. Flags of cells are read and written here too.
 */
#include "core/attribute.h"

#include <cstdio>

#include "core/random.h"

namespace qd {
namespace {

std::string toText(float x) {
    char text[32];
    std::snprintf(text, sizeof text, "%g", x);
    return text;
}
std::string toText(const RandomRange& range) { return range.toString(); }

uint32_t add(uint32_t hash, float x) { return hashCombine(hash, hashOf(x)); }
// The last draw is left out, as in isNearlyEqual(), so reading a range doesn't change its hash.
uint32_t add(uint32_t hash, const RandomRange& range) { return add(add(hash, range.low), range.high); }

}  // namespace

// Remembers the draw in last, which is why reading isn't const.
float RandomRange::getValue() { return last = static_cast<float>(frandom_between(low, high)); }

std::string RandomRange::toString() const {
    return "[" + toText(low) + ", " + toText(high) + " | " + toText(last) + "]";
}

template <class Number>
bool NumericAttributeData<Number>::isEqualTo(const NumericAttributeData& other) const {
    return isNearlyEqual(base, other.base) && isNearlyEqual(base_add, other.base_add) &&
           isNearlyEqual(base_per, other.base_per) && isNearlyEqual(base_delta, other.base_delta) &&
           isNearlyEqual(per, other.per) && isNearlyEqual(delta, other.delta) &&
           isNearlyEqual(final_percent, other.final_percent);
}

template <class Number>
uint32_t NumericAttributeData<Number>::hash() const {
    // These two are of type Number and may be ranges, so they can't join the float list below.
    uint32_t hash = add(add(0, base), base_add);
    for (float part : {base_per, base_delta, per, delta, final_percent}) hash = add(hash, part);
    return hash;
}

template <class Number>
std::string NumericAttributeData<Number>::toString() const {
    return "base=" + toText(base) + ", base_add=" + toText(base_add) + ", base_per=" + toText(base_per) +
           ", base_delta=" + toText(base_delta) + ", per=" + toText(per) + ", delta=" + toText(delta) +
           ", final_percent=" + toText(final_percent);
}

// The member templates are defined in this source file, so another Number type needs its own line
// here to link.
template struct NumericAttributeData<float>;
template struct NumericAttributeData<RandomRange>;

bool attributeFlag(BaseValue* cell) {
    if (auto* flag = attributeAs<BoolAttrValue>(cell)) return flag->value();
    // Other kinds count as on when their number isn't 0; a random range draws for this, and a null
    // cell gives false.
    return attributeNumber(cell) != 0;
}

void setAttributeFlag(BaseValue* cell, bool on) {
    // Only a bool cell is written; the kinds that attributeFlag() reads as numbers stay as they
    // are.
    if (auto* flag = attributeAs<BoolAttrValue>(cell)) flag->setValue(on);
}

}  // namespace qd
