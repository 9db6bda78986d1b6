#include "Classes/UI/MainScene/Weapon/WeaponSheet.h"

#include <algorithm>
#include <cmath>

#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Partner/PartnerManager.h"
#include "Classes/UI/MainScene/Weapon/WeaponEffect.h"
#include "Classes/UI/MainScene/Weapon/WeaponLibraryUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/GamePartnerWeapon.h"
#include "account/names.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/firepower.h"
#include "world/partner/GamePartner.h"

namespace {

// An empty one for a rank that the weapon lacks.
template <class Ranks>
const auto& entryOfRank(const Ranks& ranks, int rank) {
    static const typename Ranks::mapped_type nothing;
    const auto found = ranks.find(rank);
    return found == ranks.end() ? nothing : found->second;
}

int levelOfEffect(const qd::WeaponRankInfo& rank, int effectId) {
    return rank.effects.contains(effectId) ? rank.effects.at(effectId).level : 0;
}

int levelOfEffect(const qd::PartnerWeaponRankInfo& rank, int featureId) {
    const auto found = std::ranges::find(rank.levelList, featureId, &qd::PartnerWeaponFeatureLevelInfo::id);
    return found == rank.levelList.end() ? 0 : found->level;
}

template <class Weapon, class Ranks>
WeaponSheet sheetWithoutEffects(const Weapon& weapon, const Ranks& ranks) {
    const auto* damageType = qd::getTemplate<qd::DamageTypeTemplate>(weapon.getTemplate()->damageType);
    return {.icon = entryOfRank(ranks, weapon.getRank()).icon,
            .iconBefore = entryOfRank(ranks, weapon.getRank() - 1).icon,
            .damageTypeName = damageType ? damageType->name : "",
            .damageTypeIcon = damageType ? damageType->icon : "",
            .level = weapon.getLevel(),
            .rank = weapon.getRank(),
            .star = weapon.getStar()};
}

}  // namespace

std::vector<const qd::GameAvatar*> bearersOf(const qd::GameWeapon& weapon) {
    std::vector<const qd::GameAvatar*> bearers;
    for (const qd::GameAvatar* hero : PartnerManager::getInstance()->getAvatarInstList(0)) {
        if (hero->getPrivateWeapon() == &weapon || hero->getGeneralWeapon() == &weapon) bearers.push_back(hero);
    }
    return bearers;
}

const qd::GameAvatar* shooterOf(const qd::GameWeapon& weapon) {
    const qd::GameAvatar* present = account().getCurrentGameAvatar();
    const auto bearers = bearersOf(weapon);
    return bearers.empty() || std::ranges::count(bearers, present) ? present : bearers.front();
}

WeaponSheet WeaponSheet::of(const qd::GameWeapon& weapon, const qd::GameAvatar* shooter) {
    const auto& ranks = weapon.getTemplate()->rankInfoMap;
    WeaponSheet sheet = sheetWithoutEffects(weapon, ranks);
    sheet.name = entryOfRank(ranks, sheet.rank).name;
    sheet.isPrivate = weapon.getPrivateOwner();
    const qd::WeaponTemplate& row = *weapon.getTemplate();
    qd::AttributeMap values = attributesAt(row, sheet.rank, sheet.level, sheet.star);
    sheet.damage = values[uint16_t(attributeIdOf("damage"))];
    sheet.perSecond = damageASecond(row, values, shooter);
    for (const auto& [id, effect] : weapon.getTemplate()->effects) {
        const int level = levelOfEffect(entryOfRank(ranks, sheet.rank), id);
        const int highest = levelOfEffect(entryOfRank(ranks, weapon.getMaxRank()), id);
        sheet.effects.push_back({effect.name, effect.icon, effect.description, effect.description2, level,
                                 levelOfEffect(entryOfRank(ranks, sheet.rank - 1), id), highest && level >= highest});
    }
    return sheet;
}

WeaponSheet WeaponSheet::of(const qd::GamePartnerWeapon& weapon) {
    const auto& ranks = weapon.getTemplate()->rankList;
    WeaponSheet sheet = sheetWithoutEffects(weapon, ranks);
    sheet.name = weapon.getTemplate()->name;
    sheet.damage = {weapon.getMinDamage(), weapon.getMaxDamage()};
    for (const auto& [id, feature] : weapon.getTemplate()->featureLogicList) {
        sheet.effects.push_back({feature.desc, feature.icon, feature.desc, feature.desc,
                                 levelOfEffect(entryOfRank(ranks, sheet.rank), id),
                                 levelOfEffect(entryOfRank(ranks, sheet.rank - 1), id),
                                 sheet.rank == PartnerManager::getInstance()->getEquipMaxRank()});
    }
    return sheet;
}

void WeaponSheet::showEffect(WeaponEffect& widget, size_t index, bool justRanked) const {
    widget.setVisible(index < effects.size());
    if (index >= effects.size()) return;
    const Effect& effect = effects[index];
    widget.setEffectIcon(effect.icon);
    widget.getEffectActiveInfo() = {effect.name, effect.unlockedText, effect.lockedText, effect.level > 0};
    if (effect.level == 0) {
        widget.lock();
    } else if (justRanked && effect.levelBefore < effect.level) {
        effect.levelBefore > 0 ? widget.newUpgrade(effect.levelBefore, effect.level) : widget.newUnlock();
    } else {
        effect.isAtMaximum ? widget.maxLevel() : widget.notMaxLevle(effect.level);
    }
}

qd::AttributeMap attributesAt(const qd::WeaponTemplate& row, int rank, int level, int star) {
    qd::AttributeMap values;
    qd::GameWeapon::getWeaponNextAttr(values, &row, rank, level, star);
    if (!row.rankInfoMap.contains(rank)) return values;
    for (const auto& [id, opened] : row.rankInfoMap.at(rank).effects) {
        const auto effect = row.effects.find(id);
        if (effect == row.effects.end() || effect->second.effectType != "WeaponFeatureAttrLogic") continue;
        if (const auto params = effect->second.params.find(1); params != effect->second.params.end()) {
            qd::GameWeapon::mergeAttr(qd::attributesOf(params->second.param1.getIntValue(), opened.level), values);
        }
    }
    return values;
}

int damageASecond(const qd::WeaponTemplate& gun, const qd::AttributeMap& values, const qd::GameAvatar* hero,
                  float gained) {
    const auto value = [&values](Str name) {
        const auto found = values.find(uint16_t(attributeIdOf(name)));
        return found == values.end() ? std::pair(0.f, 0.f) : found->second;
    };
    if (!hero) return 0;
    const float balls = std::max(1.f, value("ballNumber").first);
    const float damage = (value("damage").first + value("damage").second) / 2 + gained;
    const float critical =
        qd::expectedCritical(*hero, value("criticalRatio").first, value("criticalDamagePercent").first);
    const float share = qd::shareOfOneBall(gun, balls), piercing = value("sunderAmor").first;
    const float shot = qd::expectedHit(*hero, gun, damage, piercing, share) * balls * critical;
    const float magazine = std::max(1.f, value("ammunitionCap").first);
    const float ms = magazine * float(std::max(1, gun.autoShootTime)) + value("reloadTime").first;
    return int(std::lround(shot * magazine * 1000 / ms));
}

bool hasBetterWeapon(const qd::GameAvatar& hero) {
    if (!account().isOpenByFunctionName(qd::FunctionName::generalWeapon)) return false;
    const auto strength = [&hero](const qd::GameWeapon& gun) { return WeaponSheet::of(gun, &hero).perSecond; };
    const qd::GameWeapon* carried = hero.getGeneralWeapon();
    const int least = carried ? strength(*carried) : 0;
    return std::ranges::any_of(WeaponManager::getInstance()->getGeneralWeapon(WeaponManager::anyType),
                               [&](const qd::GameWeapon* gun) { return strength(*gun) > least; });
}

qd::GamePartnerWeapon* weaponOfPartner(uint64_t partnerId) {
    const qd::GamePartner* partner = account().getGamePartner(partnerId);
    return partner ? partner->getWeapon() : nullptr;
}
