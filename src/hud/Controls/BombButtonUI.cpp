#include "hud/Controls/BombButtonUI.h"

#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/SpriteFactory.h"

BombButtonUI::BombButtonUI(Fn<> onPress) {
    normal = addFace(ResourceName::pictureSkillBtnBgNormal);
    pressed = addFace(ResourceName::pictureSkillBtnBgPress);
    count = hud::addDigits(this, digits::commonWhite, {0, 0}, -5);
    count->setString("10");
    unselected();
    listen(listeners, ev::onUpdateBombCount, [this](int& left) {
        count->setFont(left == 0 ? &digits::reliveRed : &digits::commonWhite);
        count->setString(std::to_string(left));
    });

    auto* finger = make<TouchListener>();
    finger->setSwallowTouches(true);
    finger->onTouchBegan = [this, onPress = std::move(onPress)](Touch& touch) {
        if (!isTouched(touch)) return false;
        selected();
        if (onPress) onPress();
        return true;
    };
    finger->onTouchEnded = finger->onTouchCancelled = [this](Touch&) { unselected(); };
    Input::get().add(finger, this);
}

Node* BombButtonUI::addFace(Str background) {
    Node* face = make<Node>();
    Sprite* disc = SpriteFactory::getInstance()->createSprite(background);
    const Size size = disc->getContentSize();
    setContentSize(size);
    face->setContentSize(size);
    for (Sprite* part : {disc, SpriteFactory::getInstance()->createSprite(ResourceName::pictureBombNormal)}) {
        part->setPosition(size.width / 2, size.height / 2);
        face->addChild(part);
    }
    addChild(face);
    return face;
}

bool BombButtonUI::isTouched(const Touch& touch) const {
    const Size size = getContentSize();
    return isShown() && Rect{0, -100, size.width + 10, size.height + 100}.contains(toLocal(touch.now));
}

void BombButtonUI::selected() {
    normal->setVisible(false);
    pressed->setVisible(true);
    Node* disc = pressed->getChildren().front();
    disc->runAction(repeatForever(sequence(rotateTo(0.6f, 180), call([disc] { disc->setRotation(0); }))));
}

void BombButtonUI::unselected() {
    normal->setVisible(true);
    pressed->setVisible(false);
    pressed->getChildren().front()->stopAllActions();
}
