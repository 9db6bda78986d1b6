// The attributes that come once for each element.
#include <array>

#include "world/fighter/GeneralGameObject.h"

namespace qd {

namespace {

using Family = std::array<const char*, 5>;

// The position in the array is the element number, and the same order holds in all three families.
// An entry moved in one of them would pair an element's resist with another element's damage
// bonus.
constexpr Family resists{"physicalResist", "fireResist", "coldResist", "lightingResist", "acidResist"};
constexpr Family damageAddPercents{"physicalDamageAddPercent", "fireDamageAddPercent", "coldDamageAddPercent",
                                   "lightingDamageAddPercent", "acidDamageAddPercent"};
constexpr Family resistPercents{"physicalResistPercent", "fireResistPercent", "coldResistPercent",
                                "lightingResistPercent", "acidResistPercent"};

// Elements 1 to 4 pick their own entry, and every other number falls back to entry 0, the physical
// one. So 2 gives the cold name, while -1, 0 and 5 give the physical name and the index stays
// inside the array.
const char* memberOf(const Family& family, int element) {
    return family[element > 0 && element < static_cast<int>(family.size()) ? element : 0];
}

}  // namespace

BaseValue* GeneralGameObject::getResistValue(int element) const { return get(memberOf(resists, element)); }

BaseValue* GeneralGameObject::getAttrDamageAttriAddPercent(int element) const {
    return get(memberOf(damageAddPercents, element));
}

BaseValue* GeneralGameObject::getAttrDamageAttriResistPercent(int element) const {
    return get(memberOf(resistPercents, element));
}

}  // namespace qd
