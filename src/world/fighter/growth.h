// What avatars and partners have in common as growing fighters.
#pragma once

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "account/terms/levels.h"
#include "core/log.h"
#include "world/combat/AttackData.h"
#include "world/fighter/GeneralGameObject.h"

namespace qd {

class GameAccount;
class GameEquip;

// The base values of a level: what the kind has, and what each level adds with its star.
// Without a record for them the defaults stay.
void setGrownValues(auto& data, uint32_t growthId, int star, int level) {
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

float grownHpMax(auto& data) {
    return (data.hp->value() * (1 + data.bodyPower->value() * 0.01f) * (1 + data.hpPercent->value()) +
            data.hpAddition->value()) *
           (1 + data.effectHpPercent->value());
}

// The general resistance and penetration count for every element.
void spreadOverElements(auto& data, AttributePart part) {
    const float sunder = data.sunderResist->value();
    for (const auto& cell : {data.sunderPhysicalResist, data.sunderFireResist, data.sunderColdResist,
                             data.sunderLightingResist, data.sunderAcidResist})
        cell->add(part, sunder);
    const float resist = data.resist->value();
    data.physicalResist->add(part, resist);
    for (const auto& cell : {data.fireResist, data.coldResist, data.lightingResist, data.acidResist})
        cell->add(part, resist + data.elementResist->value());
}

// Values of a gene or of equipment, added to the fighter's own.
void addAttributes(const GeneralGameObject& fighter, const AttributeMap& values);

// The strength that a fighter's kind lives by, given as the id of its attribute.
float mainAttributeOf(const GeneralGameObject& fighter, uint32_t attributeId);

// Power only ever rises. True when that is news: the first value after login is not.
bool raisePower(int& power, int value);

// Puts what the account's collection gives in place of the effect that carried it so far.
void renewCollectEffect(GeneralGameObject& fighter, const GameAccount* account, Id& effectId);

// Summaries for the screens; with a chip, what they would be if it were fitted.
float attackValueOf(const GeneralGameObject& fighter, uint32_t mainAttributeId, const GameEquip* chip = nullptr);
float defenseValueOf(const GeneralGameObject& fighter, const GameEquip* chip = nullptr);
uint32_t fightingCapacityOf(const GeneralGameObject& fighter, uint32_t mainAttributeId, int damageType, int balls,
                            const GameEquip* chip = nullptr);

}  // namespace qd
