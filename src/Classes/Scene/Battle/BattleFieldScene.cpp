#include "Classes/Scene/Battle/BattleFieldScene.h"

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/CutScene/CutScene.h"
#include "Classes/Object/Shot/Bullet.h"
#include "Classes/Scene/Battle/Field/ShakeScreenTemplateManager.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Scene/LoadingSence.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/UI/Dialog/NetUI.h"
#include "Classes/Utils/UITools.h"
#include "base/frame_steps.h"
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

namespace {

constexpr float beforeWalkingIn = 0.2f;  // seconds
constexpr float usualStep = 1 / 60.0f;   // in a longer one a shot would leap over what stands in its way

}  // namespace

Scene* BattleFieldScene::createScene(const BattleStart& battle) {
    auto* scene = make<Scene>();
    scene->addChild(make<BattleFieldScene>(battle), 0, tag);
    return scene;
}

BattleFieldScene::BattleFieldScene(const BattleStart& battle) : BattleField(battle, *this) {}

BattleFieldScene::~BattleFieldScene() {
    SocketManager::getInstance()->disConnect();
    standstill().releaseActions();
    views().destroyBullets();
    cacheBullet.clean();
    for (Cache<Sprite>* pool : {&cacheBulletShell, &cacheBloodInAir, &cacheBloodOnfloor}) pool->clean();
    ending().setSpeed(1);
    if (qd::GameAvatar* fighter = getGameAvatar()) fighter->resetSpellsPower();
    GunStageManager::destroy();
}

// --- Set-up ---

bool BattleFieldScene::init() {
    initializer.addCallback([this] { return commonInit(); });
    initializer.addCallback([this] { return createController(); });
    initializer.addCallback([this] { return standstill().createKingLayer(); });
    initializer.addCallback([this] {
        const qd::GameInstance* instance = getGameInstance();
        if (instance && instance->isNetwork()) ending().startFightHeartBeat();
        return hands().listenToKeys();
    });
    return true;
}

void BattleFieldScene::onEnter() {
    qd::DebugLog("instance start");
    qd::MemoryStatus::getInstance()->dumpStatus();
    qd::GeneralMemoryChecker::getInstance()->dumpStatus();
    Layer::onEnter();
    base::FrameSteps::usual = usualStep;
    curtain = LoadingSence::createScenery(false);
    addChild(curtain, hudZ + 2);
    initializer.addCallback([this] {
        addCustomEventListeners();
        return true;
    });
    initializer.addCallback([this] { return enterInstance(); });
    initializer.addCallback([this] {  // what it shows pauses the fight
        addChild(make<NetUI>());
        return true;
    });
    scheduleUpdate();
}

void BattleFieldScene::onExit() {
    Layer::onExit();
    base::FrameSteps::usual = 0;
    unscheduleUpdate();
    listeners.clear();
    arrows.clearArrows();
}

bool BattleFieldScene::commonInit() {
    qd::GameInstance* instance = getGameInstance();
    if (!instance || !landscape().useMap(0, {instance->getSceneWidth(), instance->getSceneHeight()})) return false;
    instance->setPauseLevel(Standstill::worldPaused);
    landscape().create();
    ShakeScreenTemplateManager::getInstance()->init();
    return true;
}

bool BattleFieldScene::createController() {
    const auto* stage = qd::getTemplate<qd::StageTemplate>(start.stageTmplId);
    hud = stage ? BattleUILayer::createWithLayout() : nullptr;
    if (!hud) return false;
    hud->setScale(2);
    addChild(hud, hudZ);
    hands().enableControl(true);
    return true;
}

bool BattleFieldScene::enterInstance() {
    qd::GameInstance* instance = getGameInstance();
    qd::GameAvatar* fighter = getGameAvatar();
    if (!instance || !fighter) return false;
    if (instance->getCountdownRemaining() > 0)
        raise(qd::ev::BossBattleStart, static_cast<int>(instance->getCountdownRemaining() / 1000));
    instance->enterInstance(fighter);

    qd::GameWorld& world = *qd::GameWorld::getInstance();
    if (std::exchange(world.reportOnEnter, false)) {
        net().sendBugReport(BugReportStep::firstBattle);
        world.enteredGame = true;
    }
    instance->setPauseLevel(0);
    raise(ev::InstanceOnEnter, static_cast<int>(instance->getTemplate()->tmplId));
    if (curtain) curtain->removeFromParent();
    return views().avatarView() != nullptr;
}

// --- Each frame ---

void BattleFieldScene::update(float dt) {
    if (!initializer.finished()) {
        initializer.next();
        if (!initializer.error()) return;
        logError("stage %u can't be set up: its map, its HUD or its hero is missing", start.stageTmplId);
        unscheduleUpdate();
        const LeaveRequest givenUp{.cancelled = true};
        return ending().onExitInstance(&givenUp);
    }
    followState(dt);
    landscape().rememberAvatarPosition();
    views().avatarView()->updateTempWeaponTime();
    views().avatarView()->followTrigger();
}

void BattleFieldScene::followState(float dt) {
    switch (state) {
        case SceneState::waiting:
            if (!std::exchange(waitingBegun, true)) delayDo(this, [this] { enterSceneEvent(); }, beforeWalkingIn);
            return;
        case SceneState::entering:
            if (!views().hasEntered()) return;
            views().stopEntering();
            return endEntering(SceneState::entered);
        case SceneState::entered:
            landscape().resetSrcScale();
            endEntering(SceneState::fighting);
            hands().followKeys();
            if (const auto act = std::exchange(onceInside, nullptr)) act();
            return;
        case SceneState::fighting:
            if (qd::GameInstance* instance = getGameInstance()) instance->onMoveCamera(dt);
            views().checkTouchHurt();
            views().enemyTips();
            if (const Ref<CutScene> playing = standstill().cutScene()) playing->update(dt);
            return;
    }
}

void BattleFieldScene::enterSceneEvent() {
    if (state != SceneState::waiting) return;  // at the fixed gun nobody walks in
    views().startEntering();
    state = SceneState::entering;
}

void BattleFieldScene::endEntering(SceneState next) {
    state = next;
    hud->getSystemFunctionUI()->decideAutoFightVisible();
    raise(ev::enteringEnd, getGameInstance());
}
