#include "hud/Field/TemporaryWeaponTimerUI.h"

#include "Classes/Utils/SpriteFactory.h"

void TemporaryWeaponTimerUI::setTime(uint64_t ms) {
    const int time = ms / 100 % 1000;
    if (std::exchange(shown, time) == time) return;
    const auto show = [](Sprite* place, int digit) {
        SpriteFactory::getInstance()->setTexture(place, format("ui/fight/jishi-%d.png", {digit}));
    };
    show(tens, time / 100);
    show(seconds, time % 100 / 10);
    show(tenths, time % 10);
}
