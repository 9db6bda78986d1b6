#include "Classes/UI/MainScene/Weapon/WeaponSheet.h"

#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Partner/PartnerManager.h"
#include "Classes/UI/MainScene/Weapon/WeaponEffect.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/GamePartnerWeapon.h"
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

WeaponSheet WeaponSheet::of(const qd::GameWeapon& weapon) {
    const auto& ranks = weapon.getTemplate()->rankInfoMap;
    WeaponSheet sheet = sheetWithoutEffects(weapon, ranks);
    sheet.name = entryOfRank(ranks, sheet.rank).name;
    sheet.isPrivate = weapon.getPrivateOwner();
    sheet.damage = {weapon.getMinDamage(), weapon.getMaxDamage()};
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

qd::GamePartnerWeapon* weaponOfPartner(uint64_t partnerId) {
    const qd::GamePartner* partner = account().getGamePartner(partnerId);
    return partner ? partner->getWeapon() : nullptr;
}
