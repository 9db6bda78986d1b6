#include "hud/Controls/VirtualJoystick.h"

#include <cmath>
#include <numbers>

#include "hud/events.h"

using namespace engine;

bool VirtualJoystick::initWithRect(const Rect& rect) {
    setJoystickRadius(rect.width / 2);
    setMaxThumbRadius();
    setPosition(rect.x, rect.y);
    return true;
}

void VirtualJoystick::setIsDPad(bool on) {
    isDPad = on;
    if (on) setDeadRadius(10);
}

void VirtualJoystick::onEnter() {
    Node::onEnter();
    listener = make<TouchListener>();
    listener->setSwallowTouches(true);
    listener->onTouchBegan = [this](Touch& touch) { return onTouchBegan(touch); };
    listener->onTouchMoved = [this](Touch& touch) { updateVelocity(toLocal(touch.now)); };
    listener->onTouchEnded = listener->onTouchCancelled = [this](Touch& touch) { onTouchEnded(touch); };
    Input::get().add(listener, this);
}

void VirtualJoystick::onExit() {
    Input::get().remove(listener);
    active = false;
    Node::onExit();
}

bool VirtualJoystick::onTouchBegan(const Touch& touch) {
    const Vec2 finger = toLocal(touch.now);
    if (active || !isShown() || finger.length() >= joystickRadius) return false;
    active = true;
    updateVelocity(finger);
    return true;
}

void VirtualJoystick::onTouchEnded(const Touch& touch) {
    active = false;
    updateVelocity(autoCenter ? Vec2{} : toLocal(touch.now));
}

void VirtualJoystick::updateVelocity(Vec2 finger) {
    constexpr float turn = 2 * std::numbers::pi_v<float>;
    curJoystickRadius = finger.length();
    float angle = std::atan2(finger.y, finger.x);
    if (angle < 0) angle += turn;
    const Vec2 towards{std::cos(angle), std::sin(angle)};
    arrowRotation = -angle * 360 / turn;
    arrowPosition = towards * (joystickRadius + arrowRadius);
    stickPosition = finger;
    originPosition = {};

    if (curJoystickRadius <= deadRadius) {
        velocity = {};
        degrees = 0;
    } else {
        if (curJoystickRadius > std::abs(maxThumbRadius)) {
            stickPosition = towards * maxThumbRadius;
            if (followMode) originPosition = shiftTowards(finger - stickPosition);
        }
        const float sector = turn / numberOfDirections;
        const float direction = isDPad ? std::round(angle / sector) * sector : angle;
        const float across = std::cos(direction);
        const float upright = std::sin(direction);
        velocity = {std::abs(across) < 0.001f ? velocity.x : across, std::abs(upright) < 0.001f ? 0 : upright};
        degrees = direction * 360 / turn;
    }
    raise(ev::UpdateVelocity, Vec2{velocity});
}

Vec2 VirtualJoystick::shiftTowards(Vec2 beyondReach) const {
    const Vec2 world = toWorld(beyondReach);
    return {fitsAcross(world.x) ? beyondReach.x : 0, fitsUpright(world.y) ? beyondReach.y : 0};
}

bool VirtualJoystick::fitsAcross(float x) const {
    return x - joystickRadius >= 0 && x + joystickRadius <= Director::get().getWindowSize().width * 2 / 5;
}

bool VirtualJoystick::fitsUpright(float y) const {
    return y - joystickRadius >= 0 && y + joystickRadius <= Director::get().getWindowSize().height * 2 / 3;
}
