#include "world/growth.h"

#include "world/BattleAttack.h"

namespace qd {

namespace {

RandomRange damageRange(const GeneralGameObject& fighter) {
    auto* damage = attributeAs<RandomRangeAttrValue>(fighter.get("damage"));
    return damage ? damage->current() : RandomRange{};
}

const char* damageName(int damageType) {
    switch (damageType) {
        case DAMAGE_FIRE:
            return "fireDamage";
        case DAMAGE_COLD:
            return "coldDamage";
        case DAMAGE_LIGHTING:
            return "lightingDamage";
        case DAMAGE_ACID:
            return "acidDamage";
    }
    return "physicalDamage";
}

}  // namespace

float attackValueOf(const GeneralGameObject& fighter, float mainAttribute) {
    const auto damage = damageRange(fighter);
    const float critical = fighter.getNumber("criticalRatio") * (fighter.getNumber("criticalDamagePercent") - 1);
    return (damage.low + damage.high) * 0.5f * mainAttribute * (1 + critical);
}

float defenseValueOf(const GeneralGameObject& fighter) {
    const float armor = fighter.getNumber("armor");
    float resist = fighter.getNumber("resist");
    for (int element = 0; element < 5; ++element) resist += attributeNumber(fighter.getResistValue(element)) / 5;
    const float level = static_cast<float>(fighter.getLevel());
    return fighter.getNumber("hpMax") / (1 - armor / (armor + 50 * level)) / (1 - resist / (resist + 5 * level));
}

uint32_t fightingCapacityOf(const GeneralGameObject& fighter, uint32_t mainAttributeId, int damageType, int balls) {
    AttributeMap values;
    const auto put = [&](const char* name, float first, float second) {
        if (const auto* attribute = getAttrTmplIdByTypeName(name)) values[attribute->tmplId] = {first, second};
    };
    const float mainAttribute = mainAttributeOf(fighter, mainAttributeId);
    if (mainAttributeId) values[mainAttributeId] = {mainAttribute, mainAttribute};
    const auto damage = damageRange(fighter);
    put(damageName(damageType), damage.low * balls, damage.high * balls);
    for (const char* name : {"hpMax", "armor", "physicalResist", "fireResist", "coldResist", "lightingResist",
                             "acidResist", "criticalRatio", "criticalDamagePercent"})
        put(name, fighter.getNumber(name), fighter.getNumber(name));
    return getFightingCapacity(values);
}

}  // namespace qd
