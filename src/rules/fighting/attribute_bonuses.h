// Bonuses that are added to a fighter's attributes. Each call answers how much fighting power it has added; a bonus
// for an attribute that the table or the fighter doesn't have does nothing.
#pragma once

#include <vector>

#include "core/attribute_map.h"

namespace qd {

class GeneralGameObject;

using AttributeBonus = AttributeMap::mapped_type;
using AttributeVector = std::vector<std::pair<uint16_t, AttributeBonus>>;  // may name an attribute several times

// A range takes both numbers and is worth their mean; a flag is set or cleared and worth nothing.
float setAttrAndGetPower(unsigned attrId, AttributeBonus, const GeneralGameObject& fighter, float times);
float setAttributeAndGetEffectPower(const AttributeMap&, const GeneralGameObject& fighter, float times);
float setAttributeAndGetEffectPower(const AttributeVector&, const GeneralGameObject& fighter, float times);

// As shares of what the fighter has; only plain numbers take them.
float setAttributePercentAndGetEffectPower(const AttributeMap&, const GeneralGameObject& fighter, int times);

// Once, and leaving counters and flags alone.
void addToNumbersAndRanges(const AttributeMap&, const GeneralGameObject& fighter);

}  // namespace qd
