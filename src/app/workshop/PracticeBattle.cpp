#include "app/workshop/PracticeBattle.h"

#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Scene/LoadingSence.h"
#include "Classes/Template/loaders.h"
#include "account/GameAccount.h"
#include "account/GameSurvivalChallenge.h"
#include "account/StageEndMsg.h"
#include "account/events.h"
#include "account/tower/AccountTower.h"
#include "app/workshop/Climbers.h"
#include "app/workshop/outfit.h"
#include "app/workshop/stage_strength.h"
#include "core/Platform.h"
#include "rules/modes/battle_course.h"
#include "world/EngineGameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/strategies.h"

namespace {

qd::GameInstance* runningInstance() { return qd::GameWorld::getInstance()->getRunningInstance(); }

// Begins a stage as its page would: a floor takes its time and its rules from the tower, and at the pier waits a rival
// of the same level.
bool enterPlace(uint32_t stageId, int level = 0) {
    qd::GameAccount& account = *qd::getCurrentGameAccount();
    if (!account.unlockStage(stageId)) return false;
    if (isInTower(stageId) && !account.tower().inBattle()) Climbers::sendFresh();
    if (auto* duel = account.createGameSurvivalChallenge(qd::GameAccount::getCurSurvivalTmplId()))
        duel->opponentLevel = account.getLevel();
    return enterStage(stageId, level);
}

// Answers as the server would, but gives nothing.
struct PracticeEntranceLogic : qd::BattleEntranceLogic {
    void enterInstance(const qd::BattleEntranceData& battle) const override { beginPractice(battle.stageId, 0); }

    void exitInstance(const qd::BattleEntranceData& battle) const override {
        if (!battle.isWin) return;
        const qd::GameAvatar& hero = *runningInstance()->getAvatar();
        qd::StageEndMsg end{.won = true, .accountLevel = hero.getLevel(), .avatarLevel = hero.getLevel()};
        end.reward.stageId = battle.stageId;
        end.reward.star = qd::starsOfWin(*runningInstance());
        end.reward.score = std::max(battle.score, 0);
        qd::GameWorld::getInstance()->callLater(0, [end]() mutable { raise(qd::ev::stageEnd, end); });
    }

    bool canPlayAgain(qd::GameStage&, bool) const override { return true; }
};

}  // namespace

const char* const practiceEntrance = "PracticeEntranceLogic";

void beginPractice(uint32_t stageId, int level) {
    if (enterPlace(stageId, level)) raise(qd::ev::EnterInstance, runningInstance()->getId());
}

void openPracticeEntrance() {
    qd::Strategies<qd::BattleEntranceLogic>::getInstance().add<PracticeEntranceLogic>(practiceEntrance);
}

PracticeBattle::PracticeBattle() {
    if (!qd::GameWorld::getInstance()) loadTexts();
    qd::EnginePlatform::initializeInstance(1, InitializeGameWorld);
    programsWorld = qd::GameWorld::getInstance();
    openPracticeEntrance();

    // Whatever the loading has drawn.
    listen(listeners, ev::InstanceOnEnter, [this] { base::Random::get().seed(plan.seed); });
}

PracticeBattle::~PracticeBattle() {
    if (world) {
        if (qd::GameInstance* instance = runningInstance()) qd::leaveStage(*instance);
        world->removeAllGameObject();
    }
    qd::GameWorld::setInstance(programsWorld);
}

bool PracticeBattle::begin(const Plan& wanted) {
    plan = wanted;
    automatic = plan.automatic;
    const auto* stage = qd::getTemplate<qd::StageTemplate>(qd::storyStage(plan.stage));
    if (!stage) {
        logError("there is no stage %u", plan.stage);
        return false;
    }
    if (plan.lineup.level == 0) plan.lineup.level = strengthOf(stage->tmplId, 0).level;
    if (plan.lineup.level == 0) plan.lineup.level = stage->stageLevel;
    plan.lineup.star = qd::fairLineup(plan.lineup.level).star;

    world = qd::freshWorld(programsWorld->serverId);
    base::Random::get().seed(plan.seed);
    qd::GameAvatar* hero = qd::recruitLineup(plan.lineup);
    if (!hero) return false;
    outfitTeam(*hero);
    if (!enterPlace(stage->tmplId)) return false;
    world->setBattleEntranceData({.logicName = practiceEntrance, .stageId = stage->tmplId});
    LoadingSence::enterInstance(stage->tmplId, stage->plotInstanceTmplId, runningInstance()->getId(), hero->getId(),
                                practiceEntrance);
    return true;
}
