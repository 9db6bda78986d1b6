#pragma once

#include "hud/Controls/VirtualJoystick.h"
#include "hud/HudWidget.h"

// Draws a joystick: one picture while it rests; ring, arrow and thumb while it is held. The pictures' heights are the
// joystick's radii.
class VirtualJoystickSkin : public Node {
 public:
    struct Pictures {
        Sprite* normal;
        Sprite* background;
        Sprite* arrow;
        Sprite* thumb;
    };

    // Takes the sprites away from their parent.
    VirtualJoystickSkin(const Pictures&, VirtualJoystick*);
    VirtualJoystick* getJoystick() const { return joystick; }
    void updatePositions();

 private:
    Pictures pictures;
    VirtualJoystick* joystick;
};

// The stick at the lower left that steers the hero in eight directions.
class PositionControlerUI : public Hud<PositionControlerUI> {
 public:
    VirtualJoystick* getJoystick() const { return skin ? skin->getJoystick() : nullptr; }

 private:
    void wire() override;
    void followFingers();

    Child<Sprite> normal{this, "yidonganniu1"};
    Child<Sprite> background{this, "yidonganniu2-1"};
    Child<Sprite> thumb{this, "yidonganniu"};
    Child<Sprite> arrow{this, "yidonganniu2-2"};
    VirtualJoystickSkin* skin = nullptr;
};
