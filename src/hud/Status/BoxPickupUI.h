#pragma once

#include "hud/HudWidget.h"

// Counts the boxes that were picked up; each flies here from where it lay. For a HUD that wants it.
class BoxPickupUI : public Node {
 public:
    BoxPickupUI();

 private:
    void flyIn(const qd::DropAt&);

    NumericLabel* label = nullptr;
    Vec2 landing;
    int count = 0;
    Listeners listeners;
};
