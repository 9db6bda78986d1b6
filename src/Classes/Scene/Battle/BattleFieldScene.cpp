// The life of the scene: its set-up over seven frames, the avatar's walk in, and what is done each frame.
#include "Classes/Scene/Battle/BattleFieldScene.h"

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/CutScene/CutScene.h"
#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Object/Enemy/LootBag.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Object/Shot/Bullet.h"
#include "Classes/Scene/Battle/Field/InfiniteParallaxNode.h"
#include "Classes/Scene/Battle/Field/ShakeScreenTemplateManager.h"
#include "Classes/Scene/Battle/Field/Trigger.h"
#include "Classes/Scene/LoadingSence.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/UI/Dialog/NetUI.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "core/memory_status.h"
#include "hud/BattleUILayer.h"
#include "hud/Gun/GunStageManager.h"
#include "net/NetHandler.h"
#include "net/SocketManager.h"
#include "rules/modes/battle_course.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr float beforeWalkingIn = 0.2f;  // seconds
constexpr const char* fightHeartBeat = "sendFightHeartBeat";
constexpr float fightHeartBeatSeconds = 60;

}  // namespace

Scene* BattleFieldScene::createScene(const BattleStart& battle) {
    auto* scene = make<Scene>();
    scene->addChild(make<BattleFieldScene>(battle), 0, tag);
    return scene;
}

BattleFieldScene::BattleFieldScene(const BattleStart& battle) : start(battle) {}

BattleFieldScene::~BattleFieldScene() {
    SocketManager::getInstance()->disConnect();
    resumeActions(pausedTargets);
    destroyBullets();
    cacheBullet.clean();
    for (Cache<Sprite>* pool : {&cacheBulletShell, &cacheBloodInAir, &cacheBloodOnfloor}) pool->clean();
    setSpeed(1);
    if (qd::GameAvatar* fighter = getGameAvatar()) fighter->resetSpellsPower();
    GunStageManager::destroy();
    if (BattleField::running == this) BattleField::running = nullptr;  // views that go now find no scene
}

qd::GameInstance* BattleFieldScene::getGameInstance() const {
    return qd::findObject<qd::GameInstance>(start.gameInstanceId);
}

qd::GameScene* BattleFieldScene::getCurrentGameScene() const {
    const qd::GameInstance* instance = getGameInstance();
    return instance ? instance->getCurrentScene() : nullptr;
}

qd::GameAvatar* BattleFieldScene::getGameAvatar() const { return qd::findObject<qd::GameAvatar>(start.avatarId); }

void BattleFieldScene::hideUILayer() {
    if (hud) hud->setVisible(false);
}

void BattleFieldScene::showUILayer() {
    if (hud) hud->setVisible(true);
}

// --- Set-up ---

bool BattleFieldScene::init() {
    initializer.addCallback([this] { return commonInit(); });
    initializer.addCallback([this] { return createController(); });
    initializer.addCallback([this] { return createKingLayer(); });
    initializer.addCallback([this] {
        const qd::GameInstance* instance = getGameInstance();
        if (instance && instance->isNetwork()) schedule(fightHeartBeat, sendFightHeartBeat, {fightHeartBeatSeconds});
        return listenToKeys();
    });
    return true;
}

void BattleFieldScene::onEnter() {
    qd::DebugLog("instance start");
    qd::MemoryStatus::getInstance()->dumpStatus();
    qd::GeneralMemoryChecker::getInstance()->dumpStatus();
    Layer::onEnter();
    curtain = LoadingSence::createScenery(false);
    addChild(curtain, hudZ + 2);
    initializer.addCallback([this] {
        addChild(make<NetUI>());
        return true;
    });
    initializer.addCallback([this] {
        addCustomEventListeners();
        return true;
    });
    initializer.addCallback([this] { return enterInstance(); });
    scheduleUpdate();
}

void BattleFieldScene::onExit() {
    Layer::onExit();
    unscheduleUpdate();
    listeners.clear();
    arrows.clearArrows();
}

bool BattleFieldScene::commonInit() {
    const auto map = start.stage->scenes.find(mapId);
    qd::GameInstance* instance = getGameInstance();
    if (map == start.stage->scenes.end() || !instance) return false;
    instance->setPauseLevel(worldPaused);
    useConfig(map->second, {instance->getSceneWidth(), instance->getSceneHeight()});
    createBattleField();
    createSwitchLayer();
    createFrontLayer();
    createEffectAnimation();
    initEnvironEffect();
    ShakeScreenTemplateManager::getInstance()->init();
    return true;
}

bool BattleFieldScene::createController() {
    const auto* stage = qd::getTemplate<qd::StageTemplate>(start.stageTmplId);
    hud = stage ? BattleUILayer::createWithLayout() : nullptr;
    if (!hud) return false;
    hud->setScale(2);
    addChild(hud, hudZ);
    enableControl(true);
    return true;
}

bool BattleFieldScene::createKingLayer() {
    kingLayer = ColorLayer::create({0, 0, 0, 196});
    kingLayer->setVisible(false);
    addChild(kingLayer, hudZ - 1);
    return true;
}

bool BattleFieldScene::enterInstance() {
    qd::GameInstance* instance = getGameInstance();
    qd::GameAvatar* fighter = getGameAvatar();
    if (!instance || !fighter) return false;
    if (qd::isGuildRaid() && instance->getCountdownRemaining() > 0)
        raise(qd::ev::BossBattleStart, static_cast<int>(instance->getCountdownRemaining() / 1000));
    instance->enterInstance(fighter);

    qd::GameWorld& world = *qd::GameWorld::getInstance();
    if (std::exchange(world.reportOnEnter, false)) {
        net().sendBugReport(BugReportStep{27});
        world.enteredGame = true;
    }
    if (!runningCutScene) instance->setPauseLevel(0);
    raise(ev::InstanceOnEnter, static_cast<int>(instance->getTemplate()->tmplId));
    if (curtain) curtain->removeFromParent();
    return avatar != nullptr;
}

void BattleFieldScene::sendFightHeartBeat(float) { net().sendFightHeartBeat(); }
void BattleFieldScene::stopBattleSendMessage() { unschedule(fightHeartBeat); }

// --- Each frame ---

void BattleFieldScene::update(float dt) {
    if (!initializer.finished()) {
        initializer.next();
        if (!initializer.error()) return;
        logError("stage %u can't be set up: its map, its HUD or its hero is missing", start.stageTmplId);
        unscheduleUpdate();
        const LeaveRequest givenUp{.cancelled = true};
        return onExitInstance(&givenUp);
    }
    followState(dt);
    lastAvatarPosition = avatar->getPosition();
    avatar->updateTempWeaponTime();
}

void BattleFieldScene::followState(float dt) {
    switch (state) {
        case SceneState::waiting:
            if (!std::exchange(waitingBegun, true))
                delayDo(
                    this, [this] { enterSceneEvent(); }, beforeWalkingIn);
            return;
        case SceneState::entering:
            if ((avatar->getGamePosition3D().x - avatar->getTargetPosition().x) * enteringVelocity.x <= 0) return;
            avatar->clearTargetPosition();
            avatar->setVelocity({});
            for (const auto& partner : partnersInBattle()) partner->setVelocity({});
            return endEntering(SceneState::entered);
        case SceneState::entered:
            resetSrcScale();
            endEntering(SceneState::fighting);
            return followKeys();
        case SceneState::fighting:
            if (qd::GameInstance* instance = getGameInstance()) instance->onMoveCamera(dt);
            checkTouchHurt();
            enemyTips();
            if (const Ref<CutScene> playing = runningCutScene) playing->update(dt);
            return;
    }
}

void BattleFieldScene::enterSceneEvent() {
    if (state != SceneState::waiting) return;  // a cut scene has cut the entry short
    if (qd::GameAvatar* fighter = getGameAvatar()) fighter->setVelocity({enteringVelocity.x, enteringVelocity.y});
    state = SceneState::entering;
}

void BattleFieldScene::endEntering(SceneState next) {
    state = next;
    hud->getSystemFunctionUI()->decideAutoFightVisible();
    raise(ev::enteringEnd, getGameInstance());
}

void BattleFieldScene::returnToTown() {
    leaving = true;
    LoadingSence::enterMainScene(qd::GameWorld::getInstance()->accountId);
}
