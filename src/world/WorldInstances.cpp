// Starting and dismantling one run of a stage.
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/events.h"
#include "account/GameAccount.h"
#include "core/log.h"
#include "world/GameAvatar.h"
#include "world/GameInstance.h"
#include "world/GameScene.h"
#include "world/GameWorld.h"
#include "world/events.h"

namespace qd {

namespace {

template <class T>
void registerCondition(const Ref<T>& condition, IdContainer<T>& container) {
    if (!condition) return;
    GameWorld::getInstance()->addGameObject(condition);
    container.add(condition);
}

template <class T>
void removeConditions(IdContainer<T>& container) {
    for (const auto& condition : container.list()) {
        condition->onClean();
        GameWorld::getInstance()->removeGameObject(condition->getId());
    }
    container.clear();
}

}  // namespace

Ref<GameInstance> GameWorld::createGameInstance(Id id, uint32_t instanceTmplId, uint32_t stageTmplId,
                                                GameAvatar* avatar) {
    const auto instance = GameInstance::create(id, instanceTmplId, stageTmplId, avatar);
    if (!instance) return nullptr;
    const InstanceTemplate& tmpl = *instance->getTemplate();
    for (const auto& row : tmpl.objectives)
        registerCondition(GameInstanceObjective::create(newId(ObjectKind::InstanceObjective), row.step, instance),
                          instance->objectives);
    for (const auto& row : tmpl.milestones)
        registerCondition(GameInstanceMileStone::create(newId(ObjectKind::InstanceMilestone), row.index, instance),
                          instance->milestones);
    for (unsigned sceneId : tmpl.scenes) {
        emit(*this, ev::loadingSceneTemplate, sceneId);
        const auto scene = createGameScene(newId(ObjectKind::Scene), sceneId, instance);
        if (!scene) continue;
        addGameObject(scene);
        instance->addGameScene(scene);
    }
    for (const auto& row : instance->getStageTemplate()->starEvaluations)
        registerCondition(GameInstanceStarEvaluation::create(newId(ObjectKind::StarEvaluation), row.index, instance),
                          instance->starEvaluations);
    for (const auto& row : tmpl.fails)
        registerCondition(GameInstanceFail::create(newId(ObjectKind::InstanceFail), row.index, instance),
                          instance->fails);
    return instance;
}

bool GameWorld::createAndAddGameInstance(Id id, uint32_t instanceTmplId, Id stageId, GameAvatar* avatar, int stageLevel,
                                         int monsterDictLevel, const std::vector<LimitKill>& limitKills, bool network,
                                         bool noGold) {
    emit(*this, ev::loadingInstanceTemplate, instanceTmplId);
    Ref<GameStage> stage = findObject<GameStage>(stageId);
    if (!stage && getCurrentGameAccount()) stage = getCurrentGameAccount()->getAdventureStage();
    if (!stage) return false;
    const auto instance = createGameInstance(id, instanceTmplId, stage->getTmplId(), avatar);
    if (!instance) return false;
    instance->init();
    instance->setNetwork(network);
    addGameObject(instance);

    if (noGold) stage->setInstanceDropGolds(0);
    instance->setInstanceDropItems(stage->getInstanceDropItemList());
    instance->setInstanceFleeMonsterList(stage->getFleeMonsterList());
    instance->setInstanceDropGolds(stage->getInstanceDropGolds());
    instance->setInstanceBoxItems(stage->getBoxDropItems());
    instance->randomMonsterTmplId = stage->randomMonsterTmplId;
    instance->stageLevel = stageLevel;
    instance->monsterDictLevel = monsterDictLevel;
    instance->setLimitKillData(limitKills);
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
    stage->setInstanceDropBoxItems();
    return createAndAddGameInstance(newId(ObjectKind::Instance), stage->getTemplate()->plotInstanceTmplId,
                                    stage->getId(), account->getCurrentGameAvatar(), 0, 0, {}, false, false);
}

void GameWorld::destroyGameInstance(Id id) {
    const auto instance = findObject<GameInstance>(id);
    TraceLog("GameWorld::destroyGameInstance(), seq_no=%lld, %p", (long long)GameObject::extractSequence(id),
             static_cast<void*>(instance.get()));
    if (!instance) return;
    emit(*instance, ev::beforeDestroyGameInstanceEvent);
    for (const auto& scene : instance->getGameSceneList()) {
        destroyGameScene(scene);
        removeGameObject(scene->getId());
    }
    removeConditions(instance->starEvaluations);
    removeConditions(instance->objectives);
    removeConditions(instance->milestones);
    removeConditions(instance->fails);
    instance->onClean();  // drops its scenes and lets a paused world go on
}

}  // namespace qd
