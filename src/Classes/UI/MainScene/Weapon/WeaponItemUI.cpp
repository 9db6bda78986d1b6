#include "Classes/UI/MainScene/Weapon/WeaponItemUI.h"

#include "Classes/Template/WeaponTemplate.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponSheet.h"
#include "Classes/UI/MainScene/Weapon/events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/GamePartnerWeapon.h"
#include "account/events.h"
#include "account/names.h"
#include "guide/GuideEvent.h"

namespace {

// An effect that the highest rank no longer has counts as locked.
WeaponSheet sheetForBox(const qd::GameWeapon& weapon, const qd::GameAvatar* bearer) {
    WeaponSheet sheet = WeaponSheet::of(weapon, bearer);
    const qd::WeaponTemplate& row = *weapon.getTemplate();
    const auto highest = row.rankInfoMap.find(weapon.getMaxRank());
    for (size_t index = 0; const auto& [id, effect] : row.effects) {
        if (highest == row.rankInfoMap.end() || !highest->second.effects.contains(id)) sheet.effects[index].level = 0;
        ++index;
    }
    return sheet;
}

}  // namespace

void WeaponItemUI::initFields() {
    tap(upButton, [this] { onTouchBtnUp(); });
    tap(changeButton, [this] { onTouchBtnChange(); });
    tap(equipButton, [this] { onTouchBtnChange(); });
    refreshOn(qd::ev::WeaponLevelChanged, qd::ev::WeaponRankChanged);
}

void WeaponItemUI::setGameWeapon(const qd::GameWeapon* weapon, uint64_t hero) {
    heroId = hero;
    weaponId = weapon ? weapon->getId() : 0;
    partnerId = 0;
    refresh();
}

void WeaponItemUI::setPartnerWeapon(uint64_t partner) {
    heroId = weaponId = 0;
    partnerId = partner;
    refresh();
}

void WeaponItemUI::refresh() {
    const qd::GameAvatar* hero = account().getGameAvatar(heroId);
    const bool hasBetter = hero && hasBetterWeapon(*hero);
    for (Node* better : betterDots) better->setVisible(hasBetter);
    if (const qd::GameWeapon* weapon = account().getGameWeaponByGid(weaponId)) {
        showWeapon(sheetForBox(*weapon, hero), weapon->canOperation());
    } else if (const qd::GamePartnerWeapon* carried = weaponOfPartner(partnerId)) {
        showWeapon(WeaponSheet::of(*carried), carried->canOperation());
    } else {
        setNullWeapon();
    }
}

void WeaponItemUI::showWeapon(const WeaponSheet& weapon, bool canGrow) {
    showDetails(true);
    setIsGeneral(!weapon.isPrivate);
    changeButton->setVisible(!weapon.isPrivate);
    upButton->setX(weapon.isPrivate ? getContentSize().width / 2 : getContentSize().width - changeButton->getX());
    dot->setVisible(canGrow);
    showPicture(icon, weapon.icon);
    showPicture(damageTypeIcon, weapon.damageTypeIcon);
    nameText->setString(weapon.name);
    levelText->setString(writtenLevel(weapon.level));
    damageTypeText->setString(weapon.damageTypeName);
    damageText->setString(valueAndGain(attributeRow(attributeIdOf("damage")), weapon.damage, weapon.damage).value);
    secondText->setString(std::to_string(weapon.perSecond));
    for (Node* part : std::initializer_list<Node*>{secondLabel, secondText}) part->setVisible(weapon.perSecond > 0);
    stars->setStar(weapon.star);
    for (size_t index = 0; WeaponEffect * effect : effects) weapon.showEffect(*effect, index++);
}

void WeaponItemUI::setNullWeapon() {
    showDetails(false);
    setIsGeneral(true);
    changeButton->setVisible(false);
    for (WeaponEffect* effect : effects) effect->setVisible(false);
    showPicture(icon, "ui/avatarpanel/weapon-jianying.png");
}

void WeaponItemUI::setIsGeneral(bool general) {
    generalMark->setVisible(general);
    privateMark->setVisible(!general);
}

void WeaponItemUI::showDetails(bool show) {
    for (Node* part : std::initializer_list<Node*>{detailsBack, damageTypeIcon, nameText, levelText, damageTypeText,
                                                   damageText, stars, upButton, secondLabel, secondText}) {
        part->setVisible(show);
    }
    equipButton->setVisible(!show);
    FunctionOpenPanelUI::coverWhileClosed(equipButton, qd::FunctionName::generalWeapon);
}

void WeaponItemUI::onTouchBtnUp() const {
    if (weaponId) raise(MsgName::enterWeaponInfoPage, HeroesWeapon{weaponId, heroId});
    if (partnerId) raise(ev::partnerWeaponOperation, uint64_t{partnerId});
}

void WeaponItemUI::onTouchBtnChange() const {
    if (!account().isOpenByFunctionName(qd::FunctionName::generalWeapon)) {
        return FunctionOpenPanelUI::showFuntionOpenTips(qd::FunctionName::generalWeapon);
    }
    raise(ev::EventEquipEntrancePage, uint64_t{heroId});
}

void WeaponItemUI::guideUpButton(GuideEvent* lesson) {
    onTouchBtnUp();
    lesson->onComplete();
}

void WeaponItemUI::guideEquipWeapon(GuideEvent* lesson) {
    onTouchBtnChange();
    lesson->onComplete();
}
