#pragma once

#include "hud/HudWidget.h"

// The button that is held to shoot, and above it the one that changes the weapon. The first shows the weapon in hand,
// or a box to open, or the fixed gun.
class FireSwitchButtonUI : public Hud<FireSwitchButtonUI> {
 public:
    bool isFireSelected() const { return pressed; }
    void setSwitchBtnVisible(bool);

 private:
    void wire() override;
    void hearTouches(Node* area, Fn<> began, Fn<> ended, Fn<> cancelled);
    void pressFire();
    void releaseFire();
    void releaseSwitch();
    void updateWeapon();
    void showFireIcon(const Node* icon);

    void fireSelected();
    void fireUnselected();
    void switchSelected();
    void switchUnselected();

    Child<Node> fireButton{this, "fireBtn"};
    Child<Node> fireArea{fireButton, "weaponBg"};
    Child<Sprite> weaponIcon{fireButton, "imgWeapon"};
    Child<Node> boxIcon{fireButton, "openBox"};
    Child<Node> gunIcon{fireButton, "weaponJiQiang"};
    Child<Node> switchButton{this, "switchBtn"};
    Child<Node> switchArea{switchButton, "switchBg"};
    Child<Node> switchResting{switchButton, "imgSwitch1"};
    Child<Node> switchTurning{switchButton, "imgSwitch2"};
    Child<Node> switchPlate{this, "Image_5"};

    bool clickEnabled = true;  // the switch; not while a weapon is being changed
    bool pressed = false;
};
