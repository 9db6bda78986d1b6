#include "Classes/UI/MainScene/Weapon/WeaponEffect.h"

#include "Classes/UI/hands_at_rest.h"
#include "Classes/UI/looks.h"
#include "Classes/Utils/UITools.h"

void WeaponEffect::initFields() { levelX = levelText->getX(); }

void WeaponEffect::setTips(const Fn<bool>& show) {
    effect->button->setTouchListener(
        [show](Widget* button, TouchType type) { tellUntilNextPress(*button, type, show); });
}

void WeaponEffect::setEffectIcon(Str picture) { showPicture(effect->icon, picture); }

void WeaponEffect::showLabel(Str level, Str nextLevel) {
    constexpr float roomForNext = 14;
    effect->lockImage->setVisible(false);
    setGrey(effect->icon, false);
    labelBack->setVisible(true);
    newMark->setVisible(false);
    levelText->setString(level);
    levelText->setX(nextLevel.empty() ? levelX : levelX - roomForNext);
    nextLevelText->setString(nextLevel);
    arrow->setVisible(!nextLevel.empty());
}

void WeaponEffect::lock() {
    showLabel("");
    labelBack->setVisible(false);
    effect->lockImage->setVisible(true);
    setGrey(effect->icon, true);
}

void WeaponEffect::newUnlock() {
    showLabel("");
    newMark->setVisible(true);
}

void WeaponEffect::newUpgrade(int from, int to) { showLabel(writtenLevel(from), std::to_string(to)); }
void WeaponEffect::notMaxLevle(int level) { showLabel(writtenLevel(level)); }
void WeaponEffect::maxLevel() { showLabel("Lv.MAX"); }
