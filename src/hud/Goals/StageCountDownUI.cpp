#include "hud/Goals/StageCountDownUI.h"

#include "Classes/Utils/UITools.h"
#include "world/events.h"

namespace {

constexpr DigitFont clockChars{"ui/fight/text-tiaozhantime-", {{':', "ui/fight/text-tiaozhantime-maoHao.png"}}};
constexpr int clockLightSkeleton = 109724;

}  // namespace

void CountDownWidget::wire() {
    pauseWithBattle();
    on(qd::ev::InstanceFinished, [this] { stopCountDown(); });
}

void CountDownWidget::startCountDown() {
    const auto tick = [this](float) {
        const int seconds = nextSecond();
        setSumTime(seconds);
        if (seconds >= 1) return;
        stopCountDown();
        if (onTimeOver) onTimeOver();
    };
    schedule("countDown", tick, {.interval = 1});
}

void CountDownWidget::onExit() {
    HudWidget::onExit();
    stopCountDown();
}

void StageCountDownUI::wire() {
    CountDownWidget::wire();
    secondsOnly = getChildByName("DaoJiShi-di") != nullptr;
    time = secondsOnly ? hud::addDigits(digitsPlace, digits::survival, {0.5f, 0.5f}, -6)
                       : hud::addDigits(digitsPlace, clockChars, {0, 0.5f}, 0);
    if (secondsOnly) on(qd::ev::InstanceFinished, [this] { runAction(fadeOut(0.5f)); });  // nobody waits any more
    if (Node* light = getChildByName("light")) hud::addLoopingSkeleton(light, clockLightSkeleton);
}

void StageCountDownUI::setSumTime(int seconds) {
    if (seconds < 0 || !time) return;
    time->setString(secondsOnly ? std::to_string(seconds) : minutesText(seconds));
}

int StageCountDownUI::nextSecond() {
    const int seconds = ownTime > 0 ? --ownTime : hud::secondsLeft();
    if (seconds <= warningTime) runAction(blink(1, 1));
    return seconds;
}
