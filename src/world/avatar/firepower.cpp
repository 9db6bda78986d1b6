#include "world/avatar/firepower.h"

#include <cmath>

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "base/text.h"
#include "world/avatar/GameAvatar.h"

namespace qd {

namespace {

constexpr float luck = 5.5f;  // each hit does 1 to 10 more

float meanOf(RandomRangeAttrValue* damage) { return damage ? (damage->current().low + damage->current().high) / 2 : 0; }

float ownDamage(const GameAvatar& hero) {
    const GameWeapon* inHand = hero.getCurrentWeapon();
    const float ofGun = inHand ? (inHand->getMinDamage() + inHand->getMaxDamage()) / 2 : 0;
    return std::max(0.f, meanOf(attributeAs<RandomRangeAttrValue>(hero.get("damage"))) - ofGun);
}

}  // namespace

float shareOfOneBall(const WeaponTemplate& gun, float balls) {
    const float parts = gun.numberPerSec * std::sqrt(balls);
    return parts > 0 ? 1 / parts : 1;
}

float expectedHit(const GameAvatar& hero, const WeaponTemplate& gun, float damageOfBall, float share) {
    struct Kind {
        const char *strength, *sunder;
        float MonsterDictContent::*resist;
    };
    static constexpr Kind kinds[] = {
        {"physicalDamageAddPercent", "sunderPhysicalResist", &MonsterDictContent::physicalResist},
        {"fireDamageAddPercent", "sunderFireResist", &MonsterDictContent::fireResist},
        {"coldDamageAddPercent", "sunderColdResist", &MonsterDictContent::coldResist},
        {"lightingDamageAddPercent", "sunderLightingResist", &MonsterDictContent::lightingResist},
        {"acidDamageAddPercent", "sunderAcidResist", &MonsterDictContent::acidResist}};
    constexpr int ordinary = 1;
    const Kind& kind = kinds[gun.damageType >= DAMAGE_FIRE && gun.damageType <= DAMAGE_ACID ? gun.damageType - 1 : 0];
    const MonsterDictContent* creature = MonsterDict::getDictContent(ordinary, hero.getLevel());
    const auto passing = [&hero](const char* sunder, float protection) {
        const float penetration = hero.getNumber(sunder);
        return protection > 0 ? float(base::ratio(penetration, penetration + protection)) : 1;
    };
    const float strength = (1 + hero.getNumber("damageAddPercent") + hero.getNumber(kind.strength)) *
                           (1 + hero.getNumber("mainAttrDamageAddPercent"));
    const float hit = (damageOfBall + ownDamage(hero)) * share * strength;
    if (!creature) return hit + luck;
    return hit * passing("sunderAmor", creature->armor) * passing(kind.sunder, creature->*kind.resist) + luck;
}

}  // namespace qd
