// What avatars and partners have in common as growing fighters.
#pragma once

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "core/log.h"
#include "world/AttackData.h"
#include "world/GeneralGameObject.h"

namespace qd {

// The base values of a level: what the kind has, and what each level adds with its star.
// Without a record for them the defaults stay.
template <class Data>
void setGrownValues(Data& data, uint32_t growthId, int star, int level) {
    for (const auto& whole : {data.treatmentEffectPercent, data.beTreatmentEffectPercent,
                              data.physicalDamageBeAddPercent, data.fireDamageBeAddPercent, data.coldDamageBeAddPercent,
                              data.lightingDamageBeAddPercent, data.acidDamageBeAddPercent})
        whole->setBaseValue(1);
    const auto* growth = getTemplate<GrowUpStarTemplate>(growthId);
    if (!growth || !growth->starGrowths.count(star))
        return ErrorLog("growth %u: no record for star %d", growthId, star);
    const ProperGrowth& ratio = growth->starGrowths.at(star);
    data.str->setBaseValue(growth->strength + level * ratio.strengthRatio);
    data.agi->setBaseValue(growth->agility + level * ratio.agilityRatio);
    data.inte->setBaseValue(growth->brains + level * ratio.brainsRatio);
    data.bodyPower->setBaseValue(growth->stamina + level * ratio.staminaRatio);
    const float damage = growth->damage + level * ratio.damageRatio;
    data.damage->setBaseValue({damage, damage});
    data.hp->setBaseValue(growth->maxHp + level * ratio.maxHpRatio);
    data.armor->setBaseValue(growth->armor + level * ratio.armorRatio);
    data.resist->setBaseValue(growth->resist + level * ratio.resistRatio);
    data.sunderAmor->setBaseValue(growth->sunderAmor + level * ratio.sunderAmorRatio);
    data.sunderResist->setBaseValue(growth->sunderResist + level * ratio.sunderResistRatio);
    data.hpAddition->setBaseValue(growth->hpAddition);
}

template <class Data>
float grownHpMax(Data& data) {
    return (data.hp->value() * (1 + data.bodyPower->value() * 0.01f) * (1 + data.hpPercent->value()) +
            data.hpAddition->value()) *
           (1 + data.effectHpPercent->value());
}

// Values of a gene or of equipment, added to the fighter's own.
inline void addAttributes(const GeneralGameObject& fighter, const AttributeMap& values) {
    for (const auto& [id, value] : values) {
        const auto* attribute = getTemplate<AttributeTemplate>(id);
        auto* cell = attribute ? fighter.get(attribute->typeName.c_str()) : nullptr;
        if (auto* range = attributeAs<RandomRangeAttrValue>(cell)) {
            range->addBaseValue({value.first, value.second < 0.00001f ? value.first : value.second});
        } else {
            addToAttribute(cell, AttributePart::BaseDelta, value.first);
        }
    }
}

// The strength that a fighter's kind lives by, given as the id of its attribute.
inline float mainAttributeOf(const GeneralGameObject& fighter, uint32_t attributeId) {
    const auto* attribute = getTemplate<AttributeTemplate>(attributeId);
    return attribute ? fighter.getNumber(attribute->typeName.c_str()) : 0;
}

// Summaries for the screens.
float attackValueOf(const GeneralGameObject& fighter, float mainAttribute);
float defenseValueOf(const GeneralGameObject& fighter);
uint32_t fightingCapacityOf(const GeneralGameObject& fighter, uint32_t mainAttributeId, int damageType, int balls);

}  // namespace qd
