#include "hud/Goals/MissionTipsUI.h"

void MissionTipsUI::show(Str text, float fadeInSeconds, float fadeOutSeconds, Action then) {
    play(text, 0, sequence(fadeIn(fadeInSeconds), fadeOut(fadeOutSeconds), then));
}

void MissionTipsUI::moveUp(Str text, Vec2 offset, float seconds, Action then) {
    play(text, 255, sequence(together(moveBy(seconds, offset), fadeOut(seconds)), then));
}

void MissionTipsUI::blinkShow(Str text, float wait, float blinkSeconds, int times, Action then) {
    play(text, 255, sequence(delay(wait), blink(blinkSeconds, times), then));
}

void MissionTipsUI::play(Str text, int opacity, Action action) {
    constexpr float margins = 64;
    line->setString(text);
    band->setContentSize({line->getContentSize().width + margins, band->getContentSize().height});
    stopAllActions();
    setY(restingY);
    setOpacity(opacity);
    setVisible(true);
    runAction(action);
}
