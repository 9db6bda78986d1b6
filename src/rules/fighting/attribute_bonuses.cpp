#include "rules/fighting/attribute_bonuses.h"

#include "Classes/Template/AttributeTemplate.h"
#include "core/attribute.h"
#include "world/fighter/GeneralGameObject.h"

namespace qd {

namespace {

struct Target {
    BaseValue* cell = nullptr;  // null: the fighter has no such attribute
    float powerCoefficient = 0;
};

Target targetOf(unsigned attrId, const GeneralGameObject& fighter) {
    const auto* attribute = getTemplate<AttributeTemplate>(attrId);
    if (!attribute) return {};
    return {fighter.get(attribute->typeName.c_str()), attribute->powerCoefficient};
}

bool isNumber(BaseValue* cell) { return attributeAs<NumericAttrValue>(cell) || attributeAs<RoundAttrValue>(cell); }

float addAll(const auto& bonuses, const GeneralGameObject& fighter, float times) {
    float power = 0;
    for (const auto& [attrId, bonus] : bonuses) power += setAttrAndGetPower(attrId, bonus, fighter, times);
    return power;
}

}  // namespace

float setAttrAndGetPower(unsigned attrId, AttributeBonus bonus, const GeneralGameObject& fighter, float times) {
    const auto [cell, powerCoefficient] = targetOf(attrId, fighter);
    const float first = bonus.first * times;
    const float second = bonus.second * times;
    if (auto* range = attributeAs<RandomRangeAttrValue>(cell)) {
        range->addBaseValue({first, second});
        return powerCoefficient * (first + second) / 2;
    }
    if (auto* counter = attributeAs<IntAttrValue>(cell)) {
        counter->setValue(static_cast<int>(counter->value() + first));
        return powerCoefficient * first;
    }
    if (isNumber(cell)) {
        addToAttribute(cell, AttributePart::BaseDelta, first);
        return powerCoefficient * first;
    }
    if (attributeAs<BoolAttrValue>(cell)) setAttributeFlag(cell, bonus.first != 0);
    return 0;
}

float setAttributeAndGetEffectPower(const AttributeMap& bonuses, const GeneralGameObject& fighter, float times) {
    return addAll(bonuses, fighter, times);
}

float setAttributeAndGetEffectPower(const AttributeVector& bonuses, const GeneralGameObject& fighter, float times) {
    return addAll(bonuses, fighter, times);
}

float setAttributePercentAndGetEffectPower(const AttributeMap& bonuses, const GeneralGameObject& fighter, int times) {
    float power = 0;
    for (const auto& [attrId, bonus] : bonuses) {
        const auto [cell, powerCoefficient] = targetOf(attrId, fighter);
        if (!isNumber(cell)) continue;
        addToAttribute(cell, AttributePart::BasePer, bonus.first * times);
        power += powerCoefficient * bonus.first * times;
    }
    return power;
}

void addToNumbersAndRanges(const AttributeMap& bonuses, const GeneralGameObject& fighter) {
    for (const auto& [attrId, bonus] : bonuses) {
        BaseValue* cell = targetOf(attrId, fighter).cell;
        if (isNumber(cell) || attributeAs<RandomRangeAttrValue>(cell)) setAttrAndGetPower(attrId, bonus, fighter, 1);
    }
}

}  // namespace qd
