#include "hud/Status/AvatarBuffUI.h"

#include "Classes/Utils/SpriteFactory.h"

void AvatarBuffUI::wire() {
    sweep =
        hud::addSweep(this, SpriteFactory::getInstance()->createSprite("ui/fight/buff_CD.png"), icon->getPosition());
    sweep->setScale(icon->getScale());
}

void AvatarBuffUI::setBuffIcon(Str picture) { SpriteFactory::getInstance()->loadTexture(icon, picture); }

void AvatarBuffUI::setIsBuff(bool good) {
    goodFrame->setVisible(good);
    badFrame->setVisible(!good);
}

void AvatarBuffUI::setCd(float seconds, float fromPercent, float toPercent) {
    sweep->stopAllActions();
    sweep->setPercentage(fromPercent);
    sweep->runAction(progressFromTo(seconds, fromPercent, toPercent));
}

void AvatarBuffUI::setNum(int stacks) { stackCount->setString(std::to_string(stacks)); }

void AvatarBuffUI::setEmpty() {
    sweep->stopAllActions();
    setVisible(false);
}
