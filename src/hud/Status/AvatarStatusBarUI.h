#pragma once

#include "hud/HudWidget.h"

// The hero's health, as a bar and in numbers. Heroes have no mana, so the layout's second bar stays hidden.
class AvatarStatusBarUI : public Hud<AvatarStatusBarUI> {
 public:
    void updateHp();

 private:
    void wire() override;
    void refresh() override { updateHp(); }

    Child<Sprite> bar{this, "hpBg/hpBar"};
    Child<Node> numbersPlace{this, "Node_1"};
    Child<Node> manaTrack{this, "mpBg"};
    Child<Node> manaIcon{this, "Image_4_Copy"};
    NumericLabel* numbers = nullptr;
    Rect fullBar;
};
