// Starting and dismantling one run of a stage.
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/SummonMonsterTemplate.h"
#include "Classes/Template/events.h"
#include "account/GameAccount.h"
#include "core/log.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/strategies.h"

namespace qd {

namespace {

// A null object passes through unregistered. The same reference comes back, which lets making,
// registering and attaching stand in one expression.
template <class T>
Ref<T> registered(const Ref<T>& object) {
    if (object) GameWorld::getInstance()->addGameObject(object);
    return object;
}

template <class T>
void removeConditions(const std::vector<Ref<T>>& conditions) {
    // Each condition is cleaned while the world still knows it, and is removed only after that.
    for (const auto& condition : conditions) {
        condition->onClean();
        GameWorld::getInstance()->removeGameObject(condition->getId());
    }
}

// Of a refused stage: the next try reads them anew.
void forgetFiles(uint32_t instanceTmplId) {
    auto& world = *GameWorld::getInstance();
    // The scene ids come from the instance's own record, so the scenes are cleared first; clearing
    // that record ahead of this loop could leave no list to walk. An unknown id skips the scenes
    // but still sends the last event.
    if (const auto* tmpl = getTemplate<InstanceTemplate>(instanceTmplId))
        for (uint32_t sceneId : tmpl->scenes) emit(world, ev::clearSceneTemplate, sceneId);
    emit(world, ev::clearInstanceTemplate, instanceTmplId);
}

}  // namespace

Ref<GameInstance> GameWorld::createGameInstance(Id id, uint32_t instanceTmplId, uint32_t stageTmplId,
                                                GameAvatar* avatar) {
    // The instance comes back unregistered, while its scenes and conditions are registered here as
    // they are made. A caller that gives the run up has to remove them from the world as well.
    const auto instance = GameInstance::create(id, instanceTmplId, stageTmplId, avatar);
    if (!instance) return nullptr;
    const InstanceTemplate& tmpl = *instance->getTemplate();
    for (const auto& row : tmpl.objectives)
        instance->addGameInstanceObjective(
            registered(GameInstanceObjective::create(newId(ObjectKind::InstanceObjective), row.step, instance)));
    for (const auto& row : tmpl.milestones)
        instance->addGameInstanceMileStone(
            registered(GameInstanceMileStone::create(newId(ObjectKind::InstanceMilestone), row.index, instance)));
    for (unsigned sceneId : tmpl.scenes) {
        // Goes out before createGameScene, so that whoever supplies the scene's record can act
        // first.
        emit(*this, ev::loadingSceneTemplate, sceneId);
        instance->addGameScene(registered(createGameScene(newId(ObjectKind::Scene), sceneId, instance)));
    }
    for (const auto& row : instance->getStageTemplate()->starEvaluations)
        instance->addGameInstanceStarEvaluation(
            registered(GameInstanceStarEvaluation::create(newId(ObjectKind::StarEvaluation), row.index, instance)));
    for (const auto& row : tmpl.fails)
        instance->addGameInstanceFail(
            registered(GameInstanceFail::create(newId(ObjectKind::InstanceFail), row.index, instance)));
    return instance;
}

bool GameWorld::createAndAddGameInstance(Id id, uint32_t instanceTmplId, Id stageId, GameAvatar* avatar, int stageLevel,
                                         int monsterDictLevel, const std::vector<LimitKill>& limitKills, bool network,
                                         bool noGold) {
    emit(*this, ev::loadingInstanceTemplate, instanceTmplId);
    Ref<GameStage> stage = findObject<GameStage>(stageId);
    // The account's adventure stage stands in when stageId finds nothing. With neither, the call
    // fails before an instance is made.
    if (!stage && getCurrentGameAccount()) stage = getCurrentGameAccount()->getAdventureStage();
    if (!stage) return false;
    const auto instance = createGameInstance(id, instanceTmplId, stage->getTmplId(), avatar);
    if (instance) addGameObject(instance);
    // canPlay is asked of a registered instance, so a refusal has to undo everything:
    // destroyGameInstance takes out scenes and conditions, removeGameObject the instance. If
    // creation failed, the test stops before getLogic, and destroyGameInstance returns when it
    // finds nothing under the id.
    if (!instance || !instance->getLogic()->canPlay(instance)) {
        destroyGameInstance(id);
        removeGameObject(id);
        forgetFiles(instanceTmplId);
        return false;
    }
    instance->init();
    instance->setNetwork(network);

    // Has to precede the copying of gold below: with 500 gold in the stage, the instance then
    // reads 0. The zero stays in the stage too.
    if (noGold) stage->setInstanceDropGolds(0);
    instance->setInstanceDropItems(stage->getInstanceDropItemList());
    instance->setInstanceFleeMonsterList(stage->getFleeMonsterList());
    if (!stage->getFleeMonsterList().empty()) instance->fleeTmplId = FleeMonsterTemplate::usual;
    instance->setInstanceDropGolds(stage->getInstanceDropGolds());
    instance->setInstanceBoxItems(stage->getBoxDropItems());
    instance->setRandomMonsterTmplId(stage->randomMonsterTmplId);
    instance->stageLevel = stageLevel;
    instance->monsterDictLevel = monsterDictLevel;
    instance->setLimitKillData(limitKills);
    // Sent last, when drops, levels and kill limits are in the instance for listeners to read.
    if (network) emit(*instance, ev::EnterInstance, id);
    return true;
}

bool GameWorld::enterStoryInstance(uint32_t stageTmplId) {
    auto* account = getCurrentGameAccount();
    GameStage* stage = account ? account->getGameStageByTmplId(stageTmplId) : nullptr;
    if (!stage) {
        ErrorLog("the account has no stage %u", stageTmplId);
        return false;
    }
    // Done ahead of the call below, because that call copies the stage's box items into the
    // instance.
    stage->setInstanceDropBoxItems();
    return createAndAddGameInstance(newId(ObjectKind::Instance), stage->getTemplate()->plotInstanceTmplId,
                                    stage->getId(), account->getCurrentGameAvatar(), 0, 0, {}, false, false);
}

// Dismantles what belongs to the run but leaves the instance itself registered; the caller removes
// it afterwards, as createAndAddGameInstance does. An unknown id only writes the trace line.
void GameWorld::destroyGameInstance(Id id) {
    const auto instance = findObject<GameInstance>(id);
    TraceLog("GameWorld::destroyGameInstance(), seq_no=%lld, %p", (long long)GameObject::extractSequence(id),
             static_cast<void*>(instance.get()));
    if (!instance) return;
    // Scenes and conditions are still in place at this point, before the removals below.
    emit(*instance, ev::beforeDestroyGameInstanceEvent);
    for (const auto& scene : instance->getGameSceneList()) {
        destroyGameScene(scene);
        removeGameObject(scene->getId());
    }
    removeConditions(instance->getGameInstanceStarEvaluationList());
    removeConditions(instance->getGameInstanceObjectiveList());
    removeConditions(instance->getGameInstanceMileStoneList());
    removeConditions(instance->getGameInstanceFailList());
    instance->clearInstanceReward();
    instance->onClean();  // drops its scenes and lets a paused world go on
}

}  // namespace qd
