#include "Classes/UI/MainScene/Weapon/WeaponRankSuccess.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Partner/PartnerManager.h"
#include "Classes/UI/MainScene/Weapon/WeaponSheet.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/staging.h"
#include "account/GameAccount.h"
#include "account/GamePartnerWeapon.h"

namespace {

constexpr int raisedWeaponLight = 109714;

void showAtRank(WeaponIconUI& widget, Str icon, int rank) {
    const auto* row = qd::getTemplate<qd::WeaponRankTemplate>(rank);
    widget.setFrame(row ? row->iconFrame : "");
    widget.setrank(row ? row->icon : "");
    widget.setIcon(icon);
}

}  // namespace

void WeaponRankSuccess::initFields() {
    setResourcebarShowType(ResourcebarBelow);
    coverWindow(backdrop);
    tap(backdrop, 1, [this] { close(); });
    iconsY = before->getY();
}

void WeaponRankSuccess::onEnter() {
    KLWidget::onEnter();
    showSkeleton(light, raisedWeaponLight, "stand");
    celebrate(mode == rankUp ? rankTitle : starTitle, after);
}

void WeaponRankSuccess::setAvatarWeaponData(uint64_t weaponId) {
    const qd::GameWeapon* weapon = account().getGameWeaponByGid(weaponId);
    if (!weapon) return;
    const auto atStar = [weapon](int star) {
        return attributesAt(*weapon->getTemplate(), weapon->getRank(), weapon->getLevel(), star);
    };
    showWeapon(WeaponSheet::of(*weapon));
    if (mode == starUp) showAttributes(atStar(weapon->getStar() - 1), atStar(weapon->getStar()));
}

void WeaponRankSuccess::setPartnerWeaponData(uint64_t partnerId) {
    const qd::GamePartnerWeapon* weapon = weaponOfPartner(partnerId);
    if (!weapon) return;
    const auto atStar = [weapon](int star) {
        return PartnerManager::getInstance()->getWeaponNextAttr(*weapon->getTemplate(), weapon->getRank(),
                                                                weapon->getLevel(), star);
    };
    WeaponSheet sheet = WeaponSheet::of(*weapon);  // tells of the first effect that rose, and of no other
    std::erase_if(sheet.effects, [](const WeaponSheet::Effect& effect) { return effect.level <= effect.levelBefore; });
    if (sheet.effects.size() > 1) sheet.effects.resize(1);
    showWeapon(sheet);
    if (mode == starUp) showAttributes(atStar(weapon->getStar() - 1), atStar(weapon->getStar()));
}

void WeaponRankSuccess::showWeapon(const WeaponSheet& weapon) {
    const bool isRank = mode == rankUp;
    rankTitle->setVisible(isRank);
    effectText->setVisible(isRank);
    for (Node* part : std::initializer_list<Node*>{starTitle, starsBefore, starsAfter, attributes}) {
        part->setVisible(!isRank);
    }
    showAtRank(*before, isRank ? weapon.iconBefore : weapon.icon, weapon.rank - isRank);
    showAtRank(*after, weapon.icon, weapon.rank);
    starsBefore->setStar(weapon.star - 1);
    starsAfter->setStar(weapon.star);
    effectIcon->setVisible(false);
    if (isRank) showEffects(weapon);

    const bool hasMoreToTell = !isRank || effectIcon->isVisible();
    banner->setVisible(hasMoreToTell);
    for (Node* part : std::initializer_list<Node*>{before, after, arrow, light}) {
        part->setY(hasMoreToTell ? iconsY : iconsY - 50);
    }
}

void WeaponRankSuccess::showEffects(const WeaponSheet& weapon) {
    std::string lines;
    for (const WeaponSheet::Effect& effect : weapon.effects) {
        if (effect.level <= effect.levelBefore) continue;
        const bool isNew = effect.levelBefore == 0;
        if (!lines.empty()) lines += "\r\n";
        lines += isNew ? format(getUIString("STR_WEAPON_NEW_FEATURE"), {effect.name})
                       : format(getUIString("STR_WEAPON_UP_FEATURE"),
                                {effect.name.substr(0, effect.name.find(':')), effect.level});
        effectIcon->setVisible(true);
        effectIcon->setEffectIcon(effect.icon);
        isNew ? effectIcon->notMaxLevle(1) : effectIcon->newUpgrade(effect.level - 1, effect.level);
    }
    effectText->setString(lines);
}

void WeaponRankSuccess::showAttributes(const qd::AttributeMap& old, const qd::AttributeMap& now) {
    size_t used = 0;
    for (const auto& [id, value] : old) {
        if (used == std::size(rows) || !now.contains(id) || attributeRow(id).tmplId != id) continue;
        const auto [first, second] = now.at(id);
        const std::pair gain{first - value.first, second - value.second};
        if (gain.first <= 0 && gain.second <= 0) continue;
        if (valueAndGain(attributeRow(id), value, now.at(id)).gain.empty()) continue;
        rows[used++]->setData(id, first, second, gain.first, gain.second);
    }
    for (size_t index = 0; PropertyUpRank * row : rows) row->setVisible(index++ < used);
    if (used) return;
    banner->setVisible(false);  // a star multiplies what the levels have brought
}
