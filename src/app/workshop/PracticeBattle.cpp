#include "app/workshop/PracticeBattle.h"

#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Scene/LoadingSence.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/loaders.h"
#include "account/GameAccount.h"
#include "account/StageEndMsg.h"
#include "account/events.h"
#include "core/Platform.h"
#include "rules/automatic/auto_fight.h"
#include "rules/modes/battle_course.h"
#include "world/EngineGameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/BattleAttack.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/strategies.h"

namespace {

constexpr const char* practiceEntrance = "PracticeEntranceLogic";

qd::GameInstance* runningInstance() { return qd::GameWorld::getInstance()->getRunningInstance(); }

int starsOf(const qd::GameInstance& instance) { return std::min(3, 1 + instance.getStarEvaluationFinishCount()); }

// Answers as the server would, but gives nothing.
struct PracticeEntranceLogic : qd::BattleEntranceLogic {
    void enterInstance(const qd::BattleEntranceData& battle) const override {
        if (qd::GameWorld::getInstance()->enterStoryInstance(battle.stageId))
            raise(qd::ev::EnterInstance, runningInstance()->getId());
    }

    void exitInstance(const qd::BattleEntranceData& battle) const override {
        if (!battle.isWin) return;
        const qd::GameAvatar& hero = *runningInstance()->getAvatar();
        qd::StageEndMsg end{.won = true, .accountLevel = hero.getLevel(), .avatarLevel = hero.getLevel()};
        end.reward.stageId = battle.stageId;
        end.reward.star = starsOf(*runningInstance());
        qd::GameWorld::getInstance()->callLater(0, [end]() mutable { raise(qd::ev::stageEnd, end); });
    }
};

}  // namespace

PracticeBattle::PracticeBattle() {
    if (!qd::GameWorld::getInstance()) loadTexts();
    qd::EnginePlatform::initializeInstance(1, InitializeGameWorld);
    programsWorld = qd::GameWorld::getInstance();
    qd::Strategies<qd::BattleEntranceLogic>::getInstance().add<PracticeEntranceLogic>(practiceEntrance);

    listen(listeners, ev::InstanceOnEnter, [this] { onEntered(); });
    listen(listeners, ev::enteringEnd, [this] { letGo(); });
    listen(listeners, qd::ev::AttackDamageCommited, [this](qd::BattleAttack& attack) {
        ++result.hits;
        const qd::GeneralGameObject* target = attack.getTarget();
        if (qd::GameAvatar::isGameAvatar(target))
            result.wounds += float(ratio(attack.getDamage(), target->getNumber("hpMax")));
    });
    listen(listeners, qd::ev::InstanceFinished, [this](qd::GameInstance& instance) {
        result.decided = true;
        result.won = instance.getState() == qd::INSTANCE_WON;
        result.seconds = instance.getPassTime() / 1000.f;
        result.health = instance.getAvatar()->getHpPercent();
        result.stars = result.won ? starsOf(instance) : 0;
    });
    listen(listeners, qd::ev::stageEnd, [this] { result.shown = true; });
    listen(listeners, ev::FailStrEvent, [this] { result.shown = true; });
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
    const auto* stage = qd::getTemplate<qd::StageTemplate>(qd::storyStage(plan.stage));
    if (!stage) {
        logError("there is no stage %u", plan.stage);
        return false;
    }
    if (plan.lineup.level == 0) plan.lineup.level = stage->stageLevel;
    plan.lineup.star = qd::fairLineup(plan.lineup.level).star;

    world = qd::freshWorld(programsWorld->serverId);
    base::Random::get().seed(plan.seed);
    const qd::GameAvatar* hero = qd::recruitLineup(plan.lineup);
    if (!hero || !hero->getOwner()->unlockStage(stage->tmplId) || !world->enterStoryInstance(stage->tmplId))
        return false;
    world->setBattleEntranceData({.logicName = practiceEntrance, .stageId = stage->tmplId});
    LoadingSence::enterInstance(stage->tmplId, stage->plotInstanceTmplId, runningInstance()->getId(), hero->getId(),
                                practiceEntrance);
    return true;
}

void PracticeBattle::onEntered() {
    result = {};
    base::Random::get().seed(plan.seed);  // whatever the loading has drawn
}

void PracticeBattle::letGo() {
    qd::GameAvatar& hero = *runningInstance()->getAvatar();
    constexpr int race = 2;  // there he runs by himself, and would stop to fight
    if (!plan.automatic || hero.isAutoFight() || runningInstance()->getInstanceLogicType() == race) return;
    if (!hero.blackBoard) qd::giveAutomaticFighting(hero);
    hero.setAutoFight(true);
}

std::string PracticeBattle::describeField() const {
    const qd::GameInstance* instance = runningInstance();
    if (!instance || !instance->getCurrentScene()) return "the run is gone";
    const auto place = [](const qd::GeneralGameObject& fighter) {
        const qd::GamePosition& at = fighter.getGamePosition();
        return " at " + std::to_string(int(at.x)) + "," + std::to_string(int(at.y)) + "," + std::to_string(int(at.z));
    };
    const qd::GameAvatar& hero = *instance->getAvatar();
    std::string text = "pause level " + std::to_string(instance->getPauseLevel()) + "; hero" + place(hero) +
                       " in state " + std::to_string(hero.getAvatarState());
    for (const auto& monster : instance->getCurrentScene()->getGameMonsterList())
        text += "; " + monster->getTemplate()->name + place(*monster) + " in state " +
                std::to_string(monster->getMonsterState());
    return text;
}
