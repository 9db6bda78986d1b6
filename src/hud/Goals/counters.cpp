#include "hud/Goals/counters.h"

#include "world/GameWorld.h"
#include "world/combat/BattleAttack.h"
#include "world/events.h"
#include "world/monster/GameMonster.h"

// --- SceneProgressUI ---

void SceneProgressUI::wire() {
    number = hud::digitsInPlaceOf(numberPlace, digits::sceneProgressChars, -1);
    showProgress();
}

void SceneProgressUI::setAllProgress(float all) {
    total = all;
    if (total == 0) setVisible(false);
}

void SceneProgressUI::addProgress(float step) {
    if (total == 0) return;
    progress += step;
    showProgress();
}

void SceneProgressUI::showProgress() {
    const int percent = std::min(100.0, ratio(progress * 100.0, total));
    bar->setPercent(percent);
    number->setString(std::to_string(std::max(percent, 0)) + "%");
}

// --- MonsterWaveUI ---

void MonsterWaveUI::wire() {
    for (Node* panel : std::initializer_list<Node*>{wavePanel, escapePanel, hpPanel}) panel->setVisible(false);
    for (Text* count : std::initializer_list<Text*>{wave, waves, escaped, escapesAllowed}) count->setString("0");
    hpPercent->setString("100%");
    on(qd::ev::MonsterCreated, [this](qd::MonsterMade& made) {
        if (const auto* monster = ifTracked(qd::GameWorld::getInstance()->getGameObject(made.monsterId))) {
            setAllHp(monster->getMaxHp());
        }
    });
    on(qd::ev::AttackEnd, [this](qd::BattleAttack& attack) {
        if (const auto* monster = ifTracked(attack.getTarget())) setCurHp(monster->getHp());
    });
}

const qd::GameMonster* MonsterWaveUI::ifTracked(const qd::GameObject* object) const {
    const auto* monster = trackedTmplId ? dynamic_cast<const qd::GameMonster*>(object) : nullptr;
    return monster && monster->getTmplId() == trackedTmplId ? monster : nullptr;
}

void MonsterWaveUI::setMonsterWaveAll(int count) {
    waves->setString(std::to_string(count));
    wavePanel->setVisible(true);
}

void MonsterWaveUI::setEscapeNumAll(int count) {
    escapesAllowed->setString(std::to_string(count));
    escapePanel->setVisible(true);
    escapedCount = 0;
    allowedEscapes = count;
}

void MonsterWaveUI::addEscapeNum() {
    escapedCount = std::min(escapedCount + 1, allowedEscapes);
    escaped->setString(std::to_string(escapedCount));
}

void MonsterWaveUI::setAllHp(int total) {
    totalHp = total;
    hpPanel->setVisible(true);
    setCurHp(total);
}

void MonsterWaveUI::setCurHp(int hp) {
    const double percent = std::clamp(ratio(hp * 100.0, totalHp), 0.0, 100.0);
    hpBar->setPercent(percent);
    hpPercent->setString(std::to_string(static_cast<int>(percent)) + "%");
}

// --- KillMonsterUI ---

void KillMonsterUI::wire() {
    CountDownWidget::wire();
    setCount(0);
    timePanel->setVisible(false);
    on(qd::ev::MonsterKillForSetCount, [this](int& count) { setMonsterCount(count); });
    on(qd::ev::MonsterKillDead, [this](int& count) { setCount(count); });
}

// --- CollectInstanceTipsUI ---

void CollectInstanceTipsUI::wire() {
    CountDownWidget::wire();
    setVisible(false);
    setSumTime(-1);
    on(qd::ev::CollectSpecialDropItem,
       [this](int& count) { collected->setString(std::to_string(std::min(count, targetCount))); });
}

void CollectInstanceTipsUI::setTargetCollectCount(int count) {
    targetCount = count;
    target->setString(format("/%d", {count}));
    collected->setString("0");
}

void CollectInstanceTipsUI::setSumTime(int seconds) {
    time->setString(format("%ds", {seconds}));
    time->setVisible(seconds >= 0);
    for (Node* part : timeParts) part->setVisible(seconds >= 0);
}
