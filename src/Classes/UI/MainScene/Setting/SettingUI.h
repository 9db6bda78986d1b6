#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Screen.h"

// The page of settings: the switches, which its layout brings along, over a text about the game.
class SettingUI : public Screen<SettingUI> {
 public:
    void initFields() override;
    void onEnter() override;

 private:
    void showArrows();

    Child<Widget> backdrop{this, "Panel_1"};
    Popup body{this, "bg1"};
    Child<Button> closeButton{this, "bg1/btnClose"};
    Child<ScrollView> view{this, "bg1/bg3/ScrollView_1"};
    Child<Text> about{view, "text"};
    Child<Node> moreAbove{this, "bg1/Sprite_2"};
    Child<Node> moreBelow{this, "bg1/Sprite_1"};
};
