#pragma once

#include "hud/HudWidget.h"

// A grenade button with the number that is left, for a HUD that wants one. It acts when the finger comes down.
class BombButtonUI : public Node {
 public:
    explicit BombButtonUI(Fn<> onPress);
    void selected();
    void unselected();

 private:
    Node* addFace(Str background);
    bool isTouched(const Touch&) const;

    Node* normal = nullptr;
    Node* pressed = nullptr;
    NumericLabel* count = nullptr;
    Listeners listeners;
};
