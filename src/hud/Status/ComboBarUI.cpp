#include "hud/Status/ComboBarUI.h"

#include <algorithm>

#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/SpriteFactory.h"

ComboBarUI::ComboBarUI() {
    setContentSize(addPicture(ResourceName::pictureComboBackground)->getContentSize());
    const float width = addPicture(ResourceName::pictureComboProgressBG)->getContentSize().width;
    for (int i = 0; i < 3; ++i) {
        stars[i] = addPicture(ResourceName::pictureComboStar, {230.0f + 50 * i, 40});
        stars[i]->setVisible(false);
    }
    bar = hud::addSweep(this, SpriteFactory::getInstance()->createSprite(ResourceName::pictureComboProgress), {0, 0});
    bar->setAnchorPoint({0, 0});
    bar->setKind(ProgressTimer::bar);
    bar->setBarRate({1, 0});
    bar->setMidpoint({0, 1});
    word = addPraise({width, 60});
    bonus = addPraise({width, -21});
    listen(listeners, ev::onUpdateCombo, [this](ComboMsg& combo) { onUpdateCombo(combo); });
}

Sprite* ComboBarUI::addPicture(Str picture, Vec2 at) {
    Sprite* sprite = SpriteFactory::getInstance()->createSprite(picture);
    sprite->setAnchorPoint({0, 0});
    sprite->setPosition(at);
    addChild(sprite);
    return sprite;
}

SkeletonNode* ComboBarUI::addPraise(Vec2 at) {
    SkeletonNode* praise = createSkeleton(110005);
    if (!praise) return nullptr;
    praise->setPosition(at);
    praise->setVisible(false);
    addChild(praise);
    return praise;
}

void ComboBarUI::onUpdateCombo(const ComboMsg& combo) {
    constexpr const char* bonuses[] = {"damInc01", "damInc02", "damInc03"};
    constexpr const char* words[] = {"cool", "impressive", "unbelievable"};
    for (int i = 0; i < 3; ++i) stars[i]->setVisible(combo.level > i);
    if (bonus && combo.level > level) {
        const int reached = std::clamp(combo.level, 1, 3) - 1;
        bonus->setVisible(true);
        bonus->setAnimation(0, bonuses[reached], false);
        word->setVisible(true);
        word->setAnimation(0, words[reached], false);
    }
    if (bonus && combo.level == 0) bonus->setVisible(false);
    level = combo.level;
    bar->setPercentage(combo.percent * 100);
}
