#include "hud/Field/AlertNode.h"

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"
#include "hud/BattleUILayer.h"

AlertNode::AlertNode(qd::Id bossId) : bossId(bossId) {
    listen(listeners, ev::showUseLampButton, [this] { showLampButton(); });
    listen(listeners, ev::hideUseLampButton, [this] {
        if (lampButton) lampButton->setVisible(false);
    });
}

AlertNode::~AlertNode() {
    if (lampButton) lampButton->removeFromParent();
}

// Over the heads of those who stand there, and in front of everybody: the marker itself lies on the ground.
void AlertNode::showLampButton() {
    const Vec2 overHeads{0, 280};
    if (!lampButton) makeLampButton();
    lampButton->setPosition(getPosition() + overHeads);
    lampButton->setVisible(true);
}

void AlertNode::makeLampButton() {
    constexpr int inFront = 9100;
    Sprite* lamp = SpriteFactory::getInstance()->createSprite(ResourceName::pictureLampBtnIcon);
    lampButton = Button::create("ui/buttons/switchBtnBGNormal.png", "ui/buttons/switchBtnBGPress.png");
    const Size size = lampButton->getContentSize();
    lamp->setPosition(size.width / 2, size.height / 2);
    lampButton->addChild(lamp);
    lampButton->setScale(2);
    lampButton->setTouchListener([this](Widget* button, TouchType type) {
        if (type != TouchType::moved) button->setScale(type == TouchType::began ? 2.4f : 2);
        if (type == TouchType::ended) onUseLamp();
    });
    getParent()->addChild(lampButton, inFront);
    nameItsKey();
}

void AlertNode::nameItsKey() {
    auto* keys = make<KeyListener>();
    keys->onKeyPressed = [this](int key) {
        const bool isHeard = BattleField::running && BattleField::running->hands().takesInput();  // not in a pause
        if (key == 'E' && isHeard && lampButton->isVisible()) onUseLamp();
    };
    Input::get().add(keys, this);
    const BattleUILayer* hud = BattleField::running ? BattleField::running->getUILayer() : nullptr;
    if (!hud || !hud->isPlayedByKeys()) return;
    Sprite* cap = SpriteFactory::getInstance()->createSprite("ui/hud/key.png");
    Text* letter = Text::create("E", "fonts/bold.ttf", 14);
    letter->setTextColor({0x1b, 0x1f, 0x3b});
    letter->setPosition(cap->getContentSize().width / 2, cap->getContentSize().height / 2 + 1);
    cap->addChild(letter);
    cap->setPosition(lampButton->getContentSize().width, 0);
    lampButton->addChild(cap);
}

void AlertNode::onUseLamp() {
    if (lampButton) lampButton->setVisible(false);
    BattleField* field = BattleField::running;
    Avatar* hero = field ? field->views().avatarView() : nullptr;
    if (!hero || !hero->isActive() || !hero->useLamppost()) return;
    Enemy* boss = field->views().getEnemy(bossId);
    if (!boss) return;
    boss->isLamppostRequested = true;
    plantLamp(*field);
}

void AlertNode::plantLamp(BattleField& field) {
    SkeletonNode* lamp = createSkeleton(7006);
    if (!lamp) return;
    const Vec2 at = field.landscape().logicLayer()->toLocal(toWorld({0, 0}));
    lamp->setPosition(at);
    field.landscape().logicLayer()->addChild(lamp, static_cast<int>(-at.y / groundFactor - 1));
    Landscape::zoomNode(lamp, field.landscape().getScaleInScene(at.y, 0.1f));

    // Each of its three animations runs ten times.
    static constexpr const char* life[] = {"spawn", "stand", "death"};
    lamp->setAnimation(0, life[0], true);
    lamp->onComplete = [lamp, stage = size_t{0}](int, int loops) mutable {
        if (loops <= 9) return;
        if (++stage >= std::size(life)) return static_cast<void>(lamp->runAction(removeSelf()));
        lamp->setAnimation(0, life[stage], true);
    };
}
