#include "Classes/UI/MainScene/Formation/HeadButton.h"

#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Utils/KLCreateGLProgram.h"
#include "Classes/Utils/SpriteFactory.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr float starStep = 14;  // as in the layout

std::string headFrameOf(int quality) {
    const auto* looks = qd::getTemplate<qd::PartnerQualityTemplate>(quality);
    return looks ? looks->headFrame : "";
}

}  // namespace

void HeadButton::initFields() {
    button->setTouchEnabled(false);
    setHpVisible(false);
    setDeathVisible(false);
    setStarVisible(false);
    setSelected(false);
}

void HeadButton::showFighter(const auto& fighter, Str iconPicture) {
    tmplId = fighter.getTmplId();
    fighterId = fighter.getId();
    setData(headFrameOf(fighter.getQuality()), iconPicture, fighter.getLevel());
    setStar(fighter.getStar());
}

void HeadButton::setDataWithAvatar(const qd::GameAvatar* avatar) {
    avatar ? showFighter(*avatar, avatar->getTemplate()->avatarIcon) : resetButton();
}

void HeadButton::setDataWithPartner(const qd::GamePartner* partner) {
    partner ? showFighter(*partner, partner->getTemplate()->icon) : resetButton();
}

void HeadButton::setData(Str framePicture, Str iconPicture, int level) {
    button->setVisible(!framePicture.empty());
    if (button->isVisible()) SpriteFactory::getInstance()->loadTexture(button, framePicture);
    icon->setVisible(!iconPicture.empty());
    if (icon->isVisible()) SpriteFactory::getInstance()->loadTexture(icon, iconPicture);
    setLevelVisible(level != 0);
    levelText->setString(std::to_string(level));
    setHpVisible(false);
    setDeathVisible(false);
    setGray(false);
}

void HeadButton::resetButton() {
    tmplId = 0;
    fighterId = 0;
    setData(headFrameOf(1), "", 0);
    setStarVisible(false);
    setSelected(false);
}

void HeadButton::setLevelVisible(bool on) {
    levelPlate->setVisible(on);
    levelText->setVisible(on);
}

void HeadButton::setHp(int hp, int maxHp) {
    const bool counted = hp != 0 || maxHp != 0;
    setHpVisible(counted);
    hpBar->setPercent(percentOf(hp, maxHp));
    setDeathVisible(counted && hp == 0);
    setGray(counted && hp == 0);
}

void HeadButton::setGray(bool gray) { setGrey(icon, gray); }

// However many there are, they stand in the middle.
void HeadButton::setStar(int count) {
    const int shown = std::clamp<int>(count, 0, std::size(stars));
    for (int i = 0; i < std::ssize(stars); ++i) stars[i]->setVisible(i < shown);
    starRow->setX(button->getX() - starStep * (shown - 1) / 2);
}
