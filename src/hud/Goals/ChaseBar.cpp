#include "hud/Goals/ChaseBar.h"

#include <algorithm>

#include "world/events.h"

void ChaseBar::wire() {
    track = bar->getBoundingBox();
    setPercent(avatar, 0);
    setPercent(boss, 0);
    boss->setVisible(false);
    on(qd::ev::ChaseProgressPercent, [this](float& fraction) { setPercent(avatar, fraction); });
    on(qd::ev::ChaseKillInstanceStart, [this] { started = true; });
    on(qd::ev::GameSpellPause, [this] { spellsPaused = true; });
    on(qd::ev::GameSpellResume, [this] { spellsPaused = false; });
    on(qd::ev::InstanceTimeOverFailEvent, [this] { timeEnd(); });
    on(qd::ev::InstanceFinished, [this] { timeEnd(); });
    schedule("wait", [this](float seconds) { waitForBoss(seconds); }, {.interval = 0.1f});
}

void ChaseBar::setInfo(float speed, float delaySeconds, float offset) {
    bossSpeed = speed;
    bossDelay = delaySeconds;
    boss->setX(boss->getX() + offset);
}

void ChaseBar::setPercent(Node* marker, float fraction) const {
    marker->setX(track.x + std::clamp(fraction, 0.0f, 1.0f) * track.width);
}

void ChaseBar::waitForBoss(float seconds) {
    if (!started || spellsPaused) return;
    elapsed += seconds;
    if (elapsed < bossDelay) return;
    unschedule("wait");
    showBoss();
}

void ChaseBar::showBoss() {
    boss->setVisible(true);
    if (bossSpeed > 0) boss->runAction(moveBy(track.width / bossSpeed, {track.width, 0}));
}

void ChaseBar::timeEnd() {
    unschedule("wait");
    boss->stopAllActions();
}
