#include "hud/Status/BoxPickupUI.h"

#include "Classes/Template/ItemTemplate.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "account/GameItem.h"
#include "world/GameWorld.h"
#include "world/events.h"

BoxPickupUI::BoxPickupUI() {
    Sprite* background = SpriteFactory::getInstance()->createSprite(ResourceName::pictureBoxBackground);
    const Size size = background->getContentSize();
    background->setAnchorPoint({0, 0});
    addChild(background);
    setContentSize(size);
    setAnchorPoint({0.5f, 0.5f});

    label = hud::addDigits(this, digits::bulletWhite, {0, 0}, -12.5f);
    label->setString("0");
    label->setPosition(15, (size.height - label->getContentSize().height) / 2);

    Sprite* box = SpriteFactory::getInstance()->createSprite(ResourceName::pictureBox);
    box->setAnchorPoint({1, 0.5f});
    box->setPosition(size.width - 15, size.height / 2);
    addChild(box);
    landing = {size.width - box->getContentSize().width / 2, size.height / 2};
    listen(listeners, qd::ev::BoxCountChanged, [this](qd::DropAt& drop) { flyIn(drop); });
}

void BoxPickupUI::flyIn(const qd::DropAt& drop) {
    const auto* item = qd::GameWorld::getInstance()->getGameObject(drop.itemId).as<qd::GameItem>();
    SkeletonNode* box = item && getParent() && BattleField::running ? createSkeleton(110001) : nullptr;
    if (!box) return;
    const Vec2 onScreen =
        BattleField::running->landscape().logicLayer()->toWorld(ConvertFromGameSpaceToWorldSpace(drop.at));
    box->setAnimation(0, item->getTemplate()->animation, true);
    box->setPosition(getParent()->toLocal(onScreen));
    box->setScale(0.5f);
    getParent()->addChild(box);
    const Action home = together(moveTo(0.2f, getParent()->toLocal(toWorld(landing))), scaleTo(0.2f, 0.2f));
    box->runAction(sequence(easeOut(moveBy(0.2f, {0, 250}), 0.32f), delay(0.2f), easeOut(home, 0.8f),
                            call([self = Weak<BoxPickupUI>(this)] {
                                if (self) self->label->setString(std::to_string(++self->count));
                            }),
                            removeSelf()));
}
