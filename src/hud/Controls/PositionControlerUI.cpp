#include "hud/Controls/PositionControlerUI.h"

namespace {

constexpr const char* hasWalkedKey = "hasWalkedByKeys";

}  // namespace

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
    pictures.normal->setVisible(drawn && !held);
    for (Sprite* sprite : {pictures.background, pictures.thumb, pictures.arrow}) sprite->setVisible(drawn && held);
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

void PositionControlerUI::showArrows(bool on) {
    arrowKeys->setVisible(on);
    plate->setVisible(!on);
    skin->setDrawn(!on);
    skin->updatePositions();
    if (on && !Settings::get().getBool(hasWalkedKey)) shrinkAfterFirstStep();
    on ? liveInArrows() : skin->setPosition(0, 0);
    if (!on) getJoystick()->setJoystickRadius(background->getContentSize().height);
}

// A mouse presses them: the middle lies low, so that each of the lower three is to its side.
void PositionControlerUI::liveInArrows() {
    const Size keys = arrowKeys->getContentSize();
    const float scale = arrowKeys->getScale();
    skin->setPosition(arrowKeys->getPosition() + Vec2(keys.width / 2, keys.height * 0.4f) * scale);
    getJoystick()->setJoystickRadius(keys.width * 0.6f * scale);
}

// Who walks by the mouse goes on to need them large.
void PositionControlerUI::shrinkAfterFirstStep() {
    constexpr float large = 2;
    constexpr const char* task = "shrinkAfterFirstStep";
    arrowKeys->setScale(large);
    schedule(task, [this, isByMouse = false](float) mutable {
        const bool walks = BattleField::running && BattleField::running->hands().getVelocity() != Vec2();
        isByMouse = getJoystick()->getIsActive() || (isByMouse && walks);
        if (!walks || isByMouse) return;
        unschedule(task);
        Settings::get().set(hasWalkedKey, true);
        arrowKeys->runAction(sequence(scaleTo(0.3f, 1), call([this] {
                                          if (arrowKeys->isVisible()) liveInArrows();
                                      })));
    });
}
