#include "hud/Goals/RacingChapterUI.h"

#include "world/avatar/GameAvatar.h"
#include "world/events.h"

void RacingChapterUI::wire() {
    const Size plate = scorePlate->getContentSize();
    scoreLabel = hud::addDigits(scorePlate, digits::gunFightDeFen, {0.5f, 0.5f});
    scoreLabel->setPosition(plate.width * 0.6f, plate.height * 0.6f);
    setScoreText(0);
    showProgress(0);
    finish->setVisible(false);
    on(qd::ev::RacingMonsterDie, [this](int& points) { setScoreText(score += points); });
    on(qd::ev::UpdateGeneralGameObjectPosition, [this](qd::IdPosition& moved) {
        if (hud::avatar() && hud::avatar()->getId() == moved.id) showProgress(ratio(moved.x, trackLength) * 100);
    });
}

void RacingChapterUI::showProgress(float percent) {
    const Size size = bar->getContentSize();
    bar->setPercent(percent);
    car->setPosition(
        bar->getX() + (std::min<float>(percent, 100) * 0.01f - 0.5f) * size.width - 0.2f * car->getContentSize().width,
        bar->getY() + 0.5f * size.height);
}

void RacingChapterUI::runEndAction() {
    finish->setVisible(true);
    finish->setScale(0.5f);
    finish->runAction(sequence(scaleTo(0.25f, 1), delay(0.5f), fadeOut(0.5f)));
}
