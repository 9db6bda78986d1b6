#pragma once

#include "engine/engine.h"

// Turns a finger's distance from its centre into a direction, and raises "UpdateVelocity" at each change. It draws
// nothing.
class VirtualJoystick : public engine::Node {
 public:
    using Vec2 = engine::Vec2;

    bool initWithRect(const engine::Rect&);
    void onEnter() override;
    void onExit() override;
    void updateVelocity(Vec2 finger);  // from the centre

    bool getIsActive() const { return active; }  // a finger holds it
    // A direction, however far the finger is. Straight up or down keeps the x from before.
    Vec2 getVelocity() const { return velocity; }
    Vec2 getStickPosition() const { return stickPosition; }
    Vec2 getArrowPosition() const { return arrowPosition; }
    float getArrowRotation() const { return arrowRotation; }
    float getCurJoystickRadius() const { return curJoystickRadius; }  // how far the finger is

    void setJoystickRadius(float radius) { joystickRadius = radius; }  // within which a finger takes hold
    float getJoystickRadius() const { return joystickRadius; }
    void setThumbRadius(float radius) { thumbRadius = radius; }
    void setMaxThumbRadius() { maxThumbRadius = joystickRadius - thumbRadius; }
    void setDeadRadius(float radius) { deadRadius = radius; }
    void setArrowRadius(float beyondJoystick) { arrowRadius = beyondJoystick; }
    void setIsDPad(bool on);  // snaps to a number of directions
    void setNumberOfDirections(int count) { numberOfDirections = std::max(count, 1); }

    bool getFollowMode() const { return followMode; }
    Vec2 getOriginPosition() const { return originPosition; }
    void setOriginPosition(Vec2 shift) { originPosition = shift; }
    // Whether it would still lie in the window's lower left at this world point, for each axis.
    bool fitsAcross(float worldX) const;
    bool fitsUpright(float worldY) const;

    // --- Kept for other callers ---
    float getDegrees() const { return degrees; }
    float getMaxThumbRadius() const { return maxThumbRadius; }
    void setAutoCenter(bool on) { autoCenter = on; }
    // Following, it asks to be moved after a finger that has left its reach.
    void setFollowMode(bool on) { followMode = on; }

 private:
    bool onTouchBegan(const engine::Touch&);
    void onTouchEnded(const engine::Touch&);
    Vec2 shiftTowards(Vec2 beyondReach) const;

    engine::Ref<engine::TouchListener> listener;
    bool active = false;
    Vec2 velocity;
    float degrees = 0;
    Vec2 stickPosition;
    Vec2 originPosition;
    Vec2 arrowPosition;
    float arrowRotation = 0;
    float curJoystickRadius = 0;

    bool autoCenter = true;
    bool isDPad = false;
    bool followMode = false;
    int numberOfDirections = 4;
    float joystickRadius = 0;
    float thumbRadius = 32;
    float maxThumbRadius = 0;
    float deadRadius = 0;
    float arrowRadius = 0;
};
