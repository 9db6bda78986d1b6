#pragma once

#include "hud/HudWidget.h"

// How long a lent weapon still lasts, in tenths of a second, over the hero's head.
class TemporaryWeaponTimerUI : public Hud<TemporaryWeaponTimerUI> {
 public:
    void setTime(uint64_t ms);

 private:
    Child<Sprite> tens{this, "time2"};
    Child<Sprite> seconds{this, "time1"};
    Child<Sprite> tenths{this, "time0"};
    int shown = -1;
};
