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
    void setDrawn(bool on) { drawn = on; }  // it can be held all the same

 private:
    Pictures pictures;
    VirtualJoystick* joystick;
    bool drawn = true;
};

// The stick at the lower left that steers the hero in eight directions. Whoever steers by keys sees the arrows in its
// place, large until the first step by keys; a mouse can press them.
class PositionControlerUI : public Hud<PositionControlerUI> {
 public:
    VirtualJoystick* getJoystick() const { return skin ? skin->getJoystick() : nullptr; }
    void showArrows(bool on);
    // What a lesson's hand points at.
    Node* whereToSteer(bool toLeft) { return !arrowKeys->isVisible() ? this : toLeft ? leftArrow : rightArrow; }

 private:
    void wire() override;
    void followFingers();
    void liveInArrows();
    void shrinkAfterFirstStep();

    Child<Sprite> normal{this, "yidonganniu1"};
    Child<Sprite> background{this, "yidonganniu2-1"};
    Child<Sprite> thumb{this, "yidonganniu"};
    Child<Sprite> arrow{this, "yidonganniu2-2"};
    Child<Node> plate{this, "plate"};
    Child<Node> arrowKeys{this, "arrowKeys"};
    Child<Node> leftArrow{arrowKeys, "left"};
    Child<Node> rightArrow{arrowKeys, "right"};
    VirtualJoystickSkin* skin = nullptr;
};
