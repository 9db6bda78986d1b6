// How the battle's UI layer follows the battle.
#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Scene/Battle/BattleScreens.h"
#include "Classes/Template/GunInstanceConfigTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Utils/KLCreateGLProgram.h"
#include "account/survival/events.h"
#include "hud/BattleUILayer.h"
#include "proto/survival_records.h"
#include "rules/modes/battle_course.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameEffect.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/InstanceCondition.h"
#include "world/partner/GamePartner.h"

namespace {

void startInstanceTime() {
    if (qd::GameInstance* instance = hud::instance()) instance->startUpdateTime();
}

// Whoever is worth a prize while the clock runs.
std::string nameOfPrey() {
    if (const qd::GameInstance* instance = hud::instance())
        for (const qd::LimitKillEntry& kill : instance->getLimitKills())
            if (kill.state == qd::LimitKillEntry::ACTIVE)
                if (const auto* prey = qd::getTemplate<qd::MonsterTemplate>(kill.monsterId)) return prey->name;
    return "";
}

void loseByTime() { raise(qd::ev::InstanceTimeOverFailEvent); }

}  // namespace

// --- The hero and the partners ---

void BattleUILayer::hearFighters() {
    on(ev::onDeathAlert, [this] { showAlert(); });
    on(ev::onCancelDeathAlert, [this] { hideAlert(); });
    on(ev::PartnerGroupCoolDownEnd, [](PartnerBattleGroupUI& group) { group.setCanTouch(); });
    on(ev::InitGunInstanceSpellEvent, [this] { showGunSpells(); });

    on(qd::ev::AvatarEnterState, [this](qd::GameAvatar& avatar) {
        if (avatar.isBeExternalControl()) holdAvatarButtons(true);
    });
    on(qd::ev::AvatarExitState, [this](qd::GameAvatar& avatar) {
        if (avatar.isBeExternalControl()) holdAvatarButtons(false);
    });
    on(qd::ev::PartnerEnterState, [this](qd::GamePartner& partner) {
        if (partner.isBeExternalControl()) holdPartnerButton(partner, true);
    });
    on(qd::ev::PartnerExitState, [this](qd::GamePartner& partner) {
        if (partner.isBeExternalControl()) holdPartnerButton(partner, false);
    });
    on(qd::ev::PartnerStateSubvert, [this](qd::GamePartner& partner) { holdPartnerButton(partner, true); });
    on(qd::ev::PartnerGetUp, [this](qd::GamePartner& partner) { holdPartnerButton(partner, false); });

    on(qd::ev::AvatarEffectStart, [this](qd::GameEffect& effect) {
        activeEffects.emplace_back(&effect);
        refreashBuffs();
    });
    on(qd::ev::AvatarEffectEnd, [this](qd::GameEffect& effect) {
        std::erase_if(activeEffects, [&](const auto& shown) { return shown.get() == &effect; });
        refreashBuffs();
    });
    on(qd::ev::AvatarEffectChanged, [this] { refreashBuffs(); });
}

void BattleUILayer::holdAvatarButtons(bool held) {
    if (!held) {
        skills[3]->refreashSkill();
        skills[2]->refreashSkill();
    }
    for (Widget* button : std::initializer_list<Widget*>{fireAndSwitch, skills[3], skills[2], tempSkill}) {
        button->setEnabled(!held);
        setGrey(button, held);
    }
}

void BattleUILayer::holdPartnerButton(qd::GamePartner& partner, bool held) {
    for (const int n : {0, 1}) {
        if (hud::activePartner(n) != &partner) continue;
        skills[n]->setHeld(held);
        return partner.addSkillAnger(0, true);  // its button shows it again
    }
}

void BattleUILayer::showGunSpells() {
    const qd::GameInstance* instance = hud::instance();
    if (!instance || !instance->gunConfig) return;
    const auto& spells = instance->gunConfig->GunInstanceSpellObjs;
    if (spells.size() > 0) skills[3]->setCurGunInstanceSpellIndex(spells[0]._index);
    if (spells.size() > 1) skills[2]->setCurGunInstanceSpellIndex(spells[1]._index);
}

// --- What the stage asks for ---

void BattleUILayer::hearGoals() {
    on(qd::ev::addBattleProgressEvent, [this](int& step) { sceneProgress->addProgress(step); });
    on(qd::ev::InstanceFinished, [this](qd::GameInstance& run) {
        if (run.getState() == qd::INSTANCE_WON) sceneProgress->complete();  // a clock may have won it
    });
    on(qd::ev::StarDecided, [this](qd::GameInstanceStarEvaluation& star) {
        const qd::GameInstance* instance = hud::instance();
        // What the crew decides was said before it sailed, the rest the result says.
        if (!instance || instance->getPassTime() == 0 || instance->isOver()) return;
        const char* news = star.isImpossibleFinish() ? "STR_STAR_LOST" : "STR_STAR_WON";
        missionTips->show(format(getUIString(news), {star.getStarEvaluationTemplate()->evaluatName}), 0.5f, 4);
    });
    schedule("stars", [this](float) { showStars(); }, {.interval = 0.2f});
    on(qd::ev::AddInstanceLeftTime, [this](int& ms) { onAddInstanceLeftTime(ms); });

    on(qd::ev::onLimitKillActivate, [this](int& seconds) {
        startInstanceTime();
        missionTips->show(format(getUIString("STR_LIMIT_KILL_START"), {nameOfPrey()}), 1, 3);
        limitKillClock->setOwnTime(seconds);
        startClock(limitKillClock, seconds);
    });
    on(qd::ev::onLimitKillFinished, [this] { endLimitKill("STR_LIMIT_KILL_FINISHED"); });
    limitKillClock->onTimeOver = [this] {
        endLimitKill("STR_LIMIT_KILL_FAILED");
        if (qd::GameInstance* instance = hud::instance()) instance->setLimitKillFailed();
    };

    on(qd::ev::SunmonMonsterSeqNumEvent, [this](int& waves) { monsterWave->setMonsterWaveAll(waves); });
    on(qd::ev::SunmonMonsterSeqEvent, [this](int& wave) { monsterWave->setCurMonsterWave(wave); });
    on(qd::ev::EscapeAllNumEvent, [this](int& allowed) { monsterWave->setEscapeNumAll(allowed); });
    on(qd::ev::showMonsterAllHpEvent, [this](int& tmplId) {
        monsterWave->trackMonster(tmplId);
        monsterWave->setVisible(true);
    });
    on(qd::ev::MonsterEscape, [this](qd::Id& id) {
        if (Enemy* view = BattleField::running ? BattleField::running->views().getEnemy(id) : nullptr)
            view->setVisible(false);
        monsterWave->addEscapeNum();
    });
    on(qd::ev::ShowBeforeSunmonMonsterMessgeEvent,
       [this](qd::InstanceStartTips& news) { missionTips->show(news.tips, news.time / 2.0f, news.time / 2.0f); });

    on(qd::ev::ShowInfoEvent, [this](std::string& text) {
        if (text.empty()) return;
        targetTips->setVisible(true);
        targetTips->setString(getUIString(text));
    });
    on(qd::ev::HideInfoEvent, [this] { targetTips->setVisible(false); });
    on(ev::FailStrEvent, [this](std::vector<qd::GameInstanceFail*>& fails) {
        targetTips->setVisible(false);
        failureTips->setFailStr(fails);
        failureTips->setLocalZOrder(modeWidgetZ + 1);
        failureTips->setVisible(!fails.empty());  // without a reason the result follows at once
    });
}

void BattleUILayer::showStars() {
    for (Node* star : stars) star->setVisible(false);
    const qd::GameInstance* run = hud::instance();
    if (!run || run->isOver()) return;
    for (size_t line = 0; const auto& star : run->getGameInstanceStarEvaluationList()) {
        const std::string figures = qd::figuresOf(*star);
        if (figures.empty() || line == std::size(stars)) continue;
        stars[line]->setVisible(true);
        starFigures[line]->setString(figures);
        Text* terms = starTerms[line];
        terms->setString(star->getStarEvaluationTemplate()->evaluatName);
        Node* ground = starGrounds[line++];
        ground->setContentSize({terms->getX() + terms->getContentSize().width + 22, ground->getContentSize().height});
    }
}

void BattleUILayer::startClock(StageCountDownUI* clock, int seconds) {
    clock->stopAllActions();
    clock->setOpacity(255);
    clock->setVisible(true);
    clock->setSumTime(seconds);
    clock->startCountDown();
}

void BattleUILayer::endLimitKill(Str textKey) {
    missionTips->show(getUIString(textKey), 1, 3);
    limitKillClock->stopCountDown();
    limitKillClock->runAction(fadeOut(1));
}

// --- How a mode begins ---

void BattleUILayer::hearModeStarts() {
    on(qd::ev::BossBattleStart, [this](int& seconds) {
        startInstanceTime();
        bossClock->onTimeOver = loseByTime;
        startClock(bossClock, seconds);
    });
    on(qd::ev::ClockStopped, [this] {
        bossClock->stopCountDown();
        bossClock->runAction(sequence(fadeOut(0.5f), vanish()));
    });
    on(qd::ev::ChaseKillInstanceStart, [this](int& seconds) {
        startInstanceTime();
        instanceClock->onTimeOver = loseByTime;
        instanceClock->setY(instanceClock->getY() - 20);
        startClock(instanceClock, seconds);
    });
    on(qd::ev::SurvivalInstanceStart, [this](qd::InstanceStartTips& start) {
        instanceClock->setWarningTime(10);
        promptThenStart(format(getUIString(start.tips), {start.time}),
                        [this, seconds = start.time] { startClock(instanceClock, seconds); });
    });
    on(qd::ev::survivalEndEvent, [this](qd::SurvivalEndData& end) {
        if (BattleScreens::survivalResult) BattleScreens::survivalResult(*this, end, verticalOffset);
    });
    on(qd::ev::CollectInstanceStart, [this](qd::CollectInstanceData& data) { startCollecting(data); });
    on(qd::ev::MonsterKillInstanceStart, [this](qd::InstanceStartTips& start) { startHunt(start); });
}

// The time runs only when the player has had the chance to read. The wait is the layer's own, since another tip may
// take the prompt's place.
void BattleUILayer::promptThenStart(Str text, Fn<> start) {
    constexpr float reading = 2;
    constexpr float blinking = 3;
    missionTips->blinkShow(text, reading, blinking, 3, call([this] { missionTips->setVisible(false); }));
    runAction(sequence(delay(reading + blinking), call([start = std::move(start)] {
                           startInstanceTime();
                           start();
                       })));
}

void BattleUILayer::startCollecting(const qd::CollectInstanceData& data) {
    qd::GameInstance* instance = hud::instance();
    if (!instance) return;
    const int limit = data.limitTime;
    const std::string tips = getUIString(data.tips);
    instance->setCollectData(qd::CollectInstanceData(data));
    promptThenStart(limit ? format(tips, {limit}) : tips, [this, limit] {
        collectTips->setVisible(true);
        collectTips->setSumTime(limit ? limit : -1);
        if (limit) collectTips->startCountDown();
    });
    collectTips->setTargetCollectCount(instance->getCollectTargetItemCount());
    collectTips->setDropItemName(instance->getCollectTargetItemName());
}

void BattleUILayer::startHunt(const qd::InstanceStartTips& start) {
    if (!hud::instance()) return;
    const int limit = start.time;
    const std::string tips = getUIString(start.tips);
    promptThenStart(limit > 0 ? format(tips, {limit}) : tips, [this, limit] {
        if (limit > 0) {
            killMonster->showTimeView();
            killMonster->setSumTime(limit);
            killMonster->startCountDown();
        }
        killMonster->setVisible(true);
    });
}
