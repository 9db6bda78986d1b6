/*
 * Estimates what shots, blows and healing would do from a fighter's current numbers and the
 * templates, changing nothing. Hits, shots and blows pass through onOrdinaryCreature, which
 * applies the fighter's bonuses and one fixed creature's protection. A hero's numbers already hold
 * the gun in her hand, so to judge another gun its share is taken off through valueOfGun and the
 * other gun's values are put in. Critical hits are a separate factor, which expectedShot includes
 * and expectedHit leaves out.
 */
#include "world/avatar/firepower.h"

#include <cmath>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "base/text.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/BattleAttack.h"

namespace qd {

namespace {

constexpr float luck = 5.5f;  // each hit does 1 to 10 more

float meanOf(RandomRangeAttrValue* damage) { return damage ? (damage->current().low + damage->current().high) / 2 : 0; }

float wholeDamage(const GeneralGameObject& fighter) {
    return meanOf(attributeAs<RandomRangeAttrValue>(fighter.get("damage")));
}

// What the gun in her hand adds, its features included.
std::pair<float, float> valueOfGun(const GameAvatar& hero, const char* attribute) {
    const GameWeapon* inHand = hero.getCurrentWeapon();
    const auto* row = getAttrTmplIdByTypeName(attribute);
    // No gun, an unknown attribute or one the gun lacks gives {0, 0}, so callers can subtract the
    // result unchecked.
    if (!inHand || !row) return {};
    const AttributeMap& values = *inHand->getAttributes();
    const auto value = values.find(row->tmplId);
    return value == values.end() ? std::pair(0.f, 0.f) : value->second;
}

// Takes the mean of the gun in her hand off her whole damage: 120 with a gun of 80 to 100 leaves
// 30.
float ownDamage(const GameAvatar& hero) {
    const auto [least, most] = valueOfGun(hero, "damage");
    return std::max(0.f, wholeDamage(hero) - (least + most) / 2);
}

float onOrdinaryCreature(const GeneralGameObject& fighter, int damageType, float damage, float morePiercing = 0) {
    struct Kind {
        const char *strength, *sunder;
        float MonsterDictContent::* resist;
    };
    static constexpr Kind kinds[] = {
        {"physicalDamageAddPercent", "sunderPhysicalResist", &MonsterDictContent::physicalResist},
        {"fireDamageAddPercent", "sunderFireResist", &MonsterDictContent::fireResist},
        {"coldDamageAddPercent", "sunderColdResist", &MonsterDictContent::coldResist},
        {"lightingDamageAddPercent", "sunderLightingResist", &MonsterDictContent::lightingResist},
        {"acidDamageAddPercent", "sunderAcidResist", &MonsterDictContent::acidResist}};
    constexpr int ordinary = 1, level = 1;  // the same one always: no number falls because she has risen
    // The rows stand in the order of the damage types, as the type less one is the index. A type
    // outside fire to acid, such as the 0 of a hero without a gun, counts as physical.
    const Kind& kind = kinds[damageType >= DAMAGE_FIRE && damageType <= DAMAGE_ACID ? damageType - 1 : 0];
    const MonsterDictContent* creature = MonsterDict::getDictContent(ordinary, level);
    const auto passing = [&fighter](const char* sunder, float protection, float more = 0) {
        const float penetration = fighter.getNumber(sunder) + more;
        // Penetration 300 against protection 100 lets 0.75 through; without protection everything
        // passes.
        return protection > 0 ? float(base::ratio(penetration, penetration + protection)) : 1;
    };
    // General and elemental bonuses add up before the main attribute multiplies them: 0.2, 0.3 and
    // 0.1 give 1.5 * 1.1 = 1.65.
    const float strength = (1 + fighter.getNumber("damageAddPercent") + fighter.getNumber(kind.strength)) *
                           (1 + fighter.getNumber("mainAttrDamageAddPercent"));
    const float hit = damage * strength;
    if (!creature) return hit + luck;
    return hit * passing("sunderAmor", creature->armor, morePiercing) * passing(kind.sunder, creature->*kind.resist) +
           luck;
}

}  // namespace

float shareOfOneBall(const WeaponTemplate& gun, float balls) {
    // The share falls with the root of the balls, so more balls still do more together: at
    // numberPerSec 1, nine balls do a third each, three times the damage in all.
    const float parts = gun.numberPerSec * std::sqrt(balls);
    return parts > 0 ? 1 / parts : 1;
}

float expectedHit(const GameAvatar& hero, const WeaponTemplate& gun, float damageOfBall, float piercing, float share) {
    // Her sunderAmor includes the gun in her hand, so only the difference is passed on; it is
    // negative for a gun that pierces less.
    return onOrdinaryCreature(hero, gun.damageType, (damageOfBall + ownDamage(hero)) * share,
                              piercing - valueOfGun(hero, "sunderAmor").first);
}

float expectedCritical(const GameAvatar& hero, float ratioOfGun, float damageOfGun) {
    const auto withGun = [&hero](const char* name, float ofGun) {
        return hero.getNumber(name) - valueOfGun(hero, name).first + ofGun;
    };
    const float damage = std::max(1.5f, withGun("criticalDamagePercent", damageOfGun));
    // A chance of 0.2 at double damage gives 1 + 0.2 * (2 - 1) = 1.2.
    return 1 + std::clamp(withGun("criticalRatio", ratioOfGun), 0.f, 1.f) * (damage - 1);
}

float expectedShot(const GameAvatar& hero) {
    const GameWeapon* gun = hero.getCurrentWeapon();
    const int damageType = gun ? gun->getTemplate()->damageType : 0;
    // Passing the held gun's own values cancels their subtraction, so her numbers count as they
    // are.
    const float critical = expectedCritical(hero, valueOfGun(hero, "criticalRatio").first,
                                            valueOfGun(hero, "criticalDamagePercent").first);
    return onOrdinaryCreature(hero, damageType, wholeDamage(hero)) * critical;
}

float healingOf(float damage, float strength, float mainAttribute) {
    return 2 * (damage + strength) * (mainAttribute + 1) + 200;
}

float expectedHealing(const GeneralGameObject& fighter, float strength) {
    return healingOf(wholeDamage(fighter), strength, fighter.getNumber("mainAttrDamageAddPercent"));
}

float expectedBlow(const GeneralGameObject& fighter, const SpellTemplate& skill, float strength) {
    // The skill's strength is added to the damage before this ratio, so it is scaled too.
    const float ratio = skill.spellEffectRatio - skill.getParam("declineRatio").getFloatValue();  // of a chain's first
    return onOrdinaryCreature(fighter, skill.damageAttrType, (wholeDamage(fighter) + strength) * ratio);
}

}  // namespace qd
