#include "hud/Controls/PositionControlerUI.h"

VirtualJoystickSkin::VirtualJoystickSkin(const Pictures& pictures, VirtualJoystick* joystick)
    : pictures(pictures), joystick(joystick) {
    int z = 0;
    for (const Ref<Sprite> sprite : {pictures.normal, pictures.background, pictures.arrow, pictures.thumb}) {
        sprite->removeFromParent();
        addChild(sprite, z++);
    }
    addChild(joystick, z);

    const float reach = pictures.background->getContentSize().height;
    joystick->setThumbRadius(pictures.thumb->getContentSize().height);
    joystick->setJoystickRadius(reach);
    joystick->setArrowRadius(-reach / 2);
    joystick->setMaxThumbRadius();
    updatePositions();
    schedule("updatePositions", [this](float) { updatePositions(); });
}

void VirtualJoystickSkin::updatePositions() {
    const bool held = joystick->getIsActive();
    const float rotation = joystick->getArrowRotation() + 90;
    pictures.normal->setVisible(!held);
    for (Sprite* sprite : {pictures.background, pictures.thumb, pictures.arrow}) sprite->setVisible(held);
    pictures.background->setRotation(rotation);
    pictures.thumb->setPosition(joystick->getStickPosition());
    pictures.arrow->setPosition(joystick->getArrowPosition());
    pictures.arrow->setRotation(rotation);

    if (joystick->getFollowMode() && joystick->getOriginPosition() != Vec2{}) {
        setPosition(getParent()->toLocal(joystick->toWorld(joystick->getOriginPosition())));
        joystick->setOriginPosition({});
    }
}

void PositionControlerUI::wire() {
    setContentSize(background->getContentSize());
    auto* joystick = make<VirtualJoystick>();
    joystick->initWithRect({0, 0, 64, 64});
    skin = make<VirtualJoystickSkin>(VirtualJoystickSkin::Pictures{normal, background, arrow, thumb}, joystick);
    joystick->setNumberOfDirections(8);
    joystick->setIsDPad(true);
    joystick->setDeadRadius(0);
    addChild(skin);
    followFingers();
}

// In follow mode the stick appears wherever a finger comes down at the lower left.
void PositionControlerUI::followFingers() {
    VirtualJoystick* joystick = getJoystick();
    auto* listener = make<TouchListener>();
    listener->onTouchBegan = [this, joystick](Touch& touch) {
        if (!joystick->getFollowMode()) return false;
        if (joystick->fitsAcross(touch.now.x) && joystick->fitsUpright(touch.now.y)) {
            skin->setVisible(true);
            skin->setPosition(toLocal(touch.now));
        }
        return true;
    };
    listener->onTouchEnded = [this, joystick](Touch&) {
        runAction(sequence(delay(0.2f), call([this, joystick] { skin->setVisible(joystick->getIsActive()); })));
    };
    Input::get().add(listener, joystick);
}
