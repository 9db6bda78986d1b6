/*
 * Turns a fighter's attributes into the numbers that players compare: attack value, defence value
 * and fighting capacity, optionally as they would be with a chip fitted. The valuations read
 * through Fitted, which adds the chip's share at lookup and leaves the fighter untouched, so a
 * chip can be tried without being worn. Others do change the fighter: addAttributes raises base
 * values, and renewCollectEffect swaps the effect that carries the account's collection bonus.
 */
#include "world/fighter/growth.h"

#include <utility>

#include "Classes/Template/ServerConfigTemplate.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "world/GameWorld.h"
#include "world/combat/BattleAttack.h"

namespace qd {

namespace {

constexpr const char* elementResists[] = {"fireResist", "coldResist", "lightingResist", "acidResist"};

// A fighter's attributes with those of a chip on top.
struct Fitted {
    // Borrowed, not owned: a Fitted is meant to live within one call. A null chip gives the plain
    // fighter.
    const GeneralGameObject& fighter;
    const GameEquip* chip;

    float ofChip(const char* name) const { return chip ? chip->getAttrValue(name).first : 0; }
    float number(const char* name) const { return fighter.getNumber(name) + ofChip(name); }

    float mainAttribute(uint32_t attributeId) const {
        const auto* attribute = getTemplate<AttributeTemplate>(attributeId);
        // An unknown id counts as 0, which makes the whole attack value 0.
        return attribute ? number(attribute->typeName.c_str()) : 0;
    }

    RandomRange damage() const {
        auto* own = attributeAs<RandomRangeAttrValue>(fighter.get("damage"));
        const auto [low, high] = chip ? chip->getAttrValue("damage") : std::pair(0.f, 0.f);
        // Ranges add end by end: 10 to 20 with a chip of 2 to 4 gives 12 to 24.
        return (own ? own->current() : RandomRange{}) + RandomRange{low, high};
    }
};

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

void addAttributes(const GeneralGameObject& fighter, const AttributeMap& values) {
    for (const auto& [id, value] : values) {
        const auto* attribute = getTemplate<AttributeTemplate>(id);
        auto* cell = attribute ? fighter.get(attribute->typeName.c_str()) : nullptr;
        if (auto* range = attributeAs<RandomRangeAttrValue>(cell)) {
            // An upper end of about 0 means that only one number was given: 5 and 0 becomes 5 to
            // 5, while 5 and 8 stays as it is.
            range->addBaseValue({value.first, value.second < 0.00001f ? value.first : value.second});
        } else {
            addToAttribute(cell, AttributePart::BaseDelta, value.first);
        }
    }
}

float mainAttributeOf(const GeneralGameObject& fighter, uint32_t attributeId) {
    return Fitted{fighter, nullptr}.mainAttribute(attributeId);
}

// Never lowers the power, and answers true only for a rise from a known value: 50 to 80 is true, 0
// to 50 is stored but false, 80 to 70 changes nothing.
bool raisePower(int& power, int value) { return value > power && std::exchange(power, value) != 0; }

void renewCollectEffect(GeneralGameObject& fighter, const GameAccount* account, Id& effectId) {
    auto* world = GameWorld::getInstance();
    auto attributes = std::make_shared<AttributeMap>();
    if (account) account->getCollectAttriList(*attributes);
    // The old effect goes before the new one comes, or the bonus would count twice. The caller's
    // id then names the new one for the next renewal.
    if (effectId) world->removeAttrEffect(effectId);
    effectId =
        world->addAttrEffect(&fighter, ServerConfigTemplate::getInstance()->collectEffectId, &fighter, attributes);
    // Last, so that the sum includes the new effect.
    fighter.calcEffectAttributes();
}

float attackValueOf(const GeneralGameObject& fighter, uint32_t mainAttributeId, const GameEquip* chip) {
    const Fitted fitted{fighter, chip};
    const RandomRange damage = fitted.damage();
    // The average gain from criticals: a ratio of 0.2 and a factor of 1.5 give 0.1. With damage 10
    // to 20 and a main attribute of 100 the value is 15 * 100 * 1.1 = 1650.
    const float critical = fitted.number("criticalRatio") * (fitted.number("criticalDamagePercent") - 1);
    return (damage.low + damage.high) * 0.5f * fitted.mainAttribute(mainAttributeId) * (1 + critical);
}

float defenseValueOf(const GeneralGameObject& fighter, const GameEquip* chip) {
    const Fitted fitted{fighter, chip};
    const float armor = fitted.number("armor");
    // Physical and the four elements weigh a fifth each, so together they count as their average.
    float resist = fitted.number("resist") + fitted.number("physicalResist") / 5;
    for (const char* name : elementResists) resist += fitted.number(name) / 5;
    // At least 1, since it divides below. At level 10, armor 500 doubles the health and so does a
    // resist of 50: 1000 becomes 4000.
    const float level = static_cast<float>(std::max(1, fighter.getLevel()));
    return fighter.getNumber("hpMax") * (1 + armor / (50 * level)) * (1 + resist / (5 * level));
}

uint32_t fightingCapacityOf(const GeneralGameObject& fighter, uint32_t mainAttributeId, int damageType, int balls,
                            const GameEquip* chip) {
    const Fitted fitted{fighter, chip};
    AttributeMap values;
    const auto putRange = [&](const char* name, float low, float high) {
        // A name without an attribute template is left out of the valuation.
        if (const auto* attribute = getAttrTmplIdByTypeName(name)) values[attribute->tmplId] = {low, high};
    };
    const auto put = [&](const char* name, float value) { putRange(name, value, value); };

    const float mainAttribute = fitted.mainAttribute(mainAttributeId);
    if (mainAttributeId) values[mainAttributeId] = {mainAttribute, mainAttribute};
    const RandomRange damage = Fitted{fighter, nullptr}.damage();
    // Every ball hits on its own: 10 to 20 with 3 balls counts as 30 to 60.
    putRange(damageName(damageType), damage.low * balls, damage.high * balls);
    for (const char* name : {"hpMax", "armor", "physicalResist", "criticalRatio", "criticalDamagePercent"})
        put(name, fitted.number(name));
    // The chip's elementResist counts for each of the four: with 5 of it, a fire resist of 10
    // becomes 15, and so does a cold resist of 10.
    for (const char* name : elementResists) put(name, fitted.number(name) + fitted.ofChip("elementResist"));
    return getFightingCapacity(values);
}

}  // namespace qd
