// From the last blow to the town: slow motion, the chest, the report to the server, the result, leaving and replaying.
#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Object/View/Box.h"
#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "Classes/Scene/Battle/BattleScreens.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/UI/MainSceneUIManager.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "hud/BattleUILayer.h"
#include "hud/Gun/GunStageManager.h"
#include "net/events.h"
#include "rules/modes/battle_course.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/strategies.h"

namespace {

constexpr int endLightSkeleton = 110005;
constexpr int chestSkeleton = 109802;
constexpr float lootLiesFor = 2;  // seconds
constexpr float lootFliesFor = 2;
constexpr float longestCelebration = 6;
constexpr int noScore = -1;

bool isMode(const qd::GameInstance& instance, std::string_view mode) {
    return instance.getTemplate()->logicType == mode;
}

bool isTrial(const qd::GameInstance& instance) {
    return isMode(instance, "ProbationAvatarLogic") || isMode(instance, "ProbationWeaponLogic");
}

// Of the activities only the common ones of the first kind leave a chest.
bool leavesChest(const qd::GameInstance& instance) {
    const qd::GameStage* stage = qd::stageOf(instance);
    const auto* activity = stage && stage->actId ? qd::getTemplate<qd::ActivityTemplate>(stage->actId) : nullptr;
    return !isTrial(instance) && (!activity || (activity->type == 0 && activity->subType == 1));
}

}  // namespace

// --- Won or lost ---

void BattleFieldScene::onInstanceFinished(qd::GameInstance& instance) {
    if (avatar) {
        avatar->tempWeaponOver();
        avatar->cancelWeaponAutoShoot();
    }
    if (qd::isGuildRaid()) return sendNetStageEnd(instance.getState() == qd::INSTANCE_WON, noScore, false);
    qd::concludeStage(instance);
}

void BattleFieldScene::onWinHandleEvent(qd::GameInstance& instance) {
    if (isMode(instance, "GuideInstanceLogic")) return;
    showLightInSection();
    stageFinished(true);
}

void BattleFieldScene::onFailHandleEvent(qd::GameInstance& instance) {
    std::vector<qd::GameInstanceFail*> reasons;
    for (const auto& fail : instance.getGameInstanceFailList())
        if (fail->isFinished()) reasons.push_back(fail);
    setSpeed(1);
    enableControl(false);
    raise(ev::FailStrEvent, reasons);
    if (reasons.empty()) return raise(ev::EventBattleLost);
    handlerControlObjectPauseStatus(false);
}

void BattleFieldScene::showLightInSection() {
    const qd::GamePosition at = endLightAtAvatar && avatar ? avatar->getGamePosition3D() : lastKillPosition;
    if (!playOnce(logic, endLightSkeleton, "finalLines", ConvertFromGameSpaceToWorldSpace(at), 1000))
        logError("create light fail!");
}

void BattleFieldScene::stageFinished(bool won) {
    stopSections();
    if (!won) return sendNetStageEnd(false, noScore, false);
    killAllEnemies();
    setSpeed(slowMotionFactor);
    const auto goOn = [this] {
        setSpeed(1);
        const qd::GameInstance* instance = getGameInstance();
        if (!instance) return;
        if (isTrial(*instance)) return celebrate();
        if (!noDropBox) onShowDropBox();
    };
    delayDo(this, goOn, slowMotionSeconds * slowMotionFactor);
}

void BattleFieldScene::stopSections() {
    if (qd::GameScene* scene = getCurrentGameScene()) scene->pauseSections();
}

void BattleFieldScene::setSpeed(float factor) {
    Scheduler::get().setTimeScale(factor);
    if (qd::GameAvatar* fighter = getGameAvatar()) fighter->moveFactor = factor;
}

// --- The chest ---

void BattleFieldScene::onShowDropBox() {
    for (const int button : {1, 2, 3, 4}) hud->getSkillButton(button)->setCanCast(false);
    Box* chest = leavesChest(*getGameInstance()) ? Box::create(chestSkeleton, logic) : nullptr;
    if (!chest) return celebrate();
    raise(ev::ChangeFireButtonIcon);
    onCancelShot();
    const float depth = lastKillPosition.z != 0 ? lastKillPosition.z : logic->getContentSize().height / 2;
    chest->setGamePosition({(getSceneLeftX() + getSceneRightX()) / 2, 0, depth});
    chest->openCallback = [this](Box*) { onOpenDropBox(); };
    chest->show();
    zoomNode(chest, getScaleInScene(depth, 0.1f) * config->scale);
    dropBox = chest;
}

bool BattleFieldScene::isDropBoxWaiting() const { return dropBox; }

void BattleFieldScene::onOpenDropBox() {
    qd::GameInstance* instance = getGameInstance();
    if (!instance || !dropBox || std::exchange(dropBoxOpened, true)) return;
    instance->createDropBoxItems(dropBox->getGamePosition3D());
    const auto collect = [this] {
        if (qd::GameAvatar* fighter = getGameAvatar(); fighter && getGameInstance())
            fighter->autoCollectInstanceAllDropItem();
    };
    delayDo(this, collect, lootLiesFor);
    delayDo(
        this, [this] { celebrate(); }, lootLiesFor + lootFliesFor);
}

// The end of the avatar's "victory" shows the win; should another move cut that short, the clock does.
void BattleFieldScene::celebrate() {
    enableControl(false);
    if (qd::GameAvatar* fighter = getGameAvatar()) fighter->setAutoFight(false);
    avatar->setVelocity({});
    avatar->stand();
    avatar->showPrivateWeapon();
    avatar->clearExtraTracks();
    avatar->play("emCool");
    avatar->play("victory");
    delayDo(
        this, [this] { showWin(); }, longestCelebration);
}

// --- The report ---

void BattleFieldScene::showWin() {
    const qd::GameInstance* instance = getGameInstance();
    if (!instance || instance->getState() != qd::INSTANCE_WON || reported) return;
    if (isMode(*instance, "GuideInstanceLogic")) return noNetworkWin();
    const GunStageManager& gun = *GunStageManager::getRuningInstance();
    sendNetStageEnd(true, gun.getStageType() == gunStageIntegral ? gun.getScore() : noScore, false);
    if (!qd::getStrategy<qd::BattleEntranceLogic>(start.entranceLogic))
        raise(qd::ev::ExitInstance);  // nobody will answer
}

void BattleFieldScene::sendNetStageEnd(bool won, int score, bool cancelled) {
    if (std::exchange(reported, true)) return;
    stopBattleSendMessage();
    qd::BattleEntranceData end;
    end.stageId = start.stageTmplId;
    end.instanceId = start.gameInstanceId;
    end.isWin = end.isEnd = won;
    end.cancel = cancelled;
    end.score = score;
    end.localCount = heartbeatCount;
    for (const auto& view : partners)
        if (view) end.partnerIds.push_back(view->getPartnerId());
    qd::reportStageEnd(start.entranceLogic, end);
}

void BattleFieldScene::onGuideInstanceEnd() {
    unscheduleUpdate();
    stopSections();
    killAllEnemies();
    noNetworkWin();
}

void BattleFieldScene::noNetworkWin() {
    if (std::exchange(reported, true)) return;
    Node* white = ColorLayer::create({255, 255, 255, 0});
    getParent()->addChild(white);
    const auto leave = [] {
        raise(qd::ev::ExitInstance);
        raise(ev::hideAllInMainSceneUI);
    };
    white->runAction(sequence(fadeIn(1.5f), call(leave), removeSelf()));
}

// --- The result ---

void BattleFieldScene::onBattleLost() {
    if (std::exchange(resultShown, true)) return;
    setSpeed(1);
    pauseAll(worldPaused);
    raiseKings(false);
    showUILayer();
    BattleScreens::lost ? BattleScreens::lost(*hud) : raise(qd::ev::ExitInstance, LeaveRequest{});
}

bool BattleFieldScene::stopForResult(int instanceLevel) {
    if (!getGameInstance()) return false;  // it was the run before a replay
    resultShown = true;
    Audio::get().stopMusic();
    setSpeed(1);
    pauseAll(instanceLevel);
    raise(ev::TimePause);
    raiseKings(false);
    return true;
}

void BattleFieldScene::onStageEnd(const qd::StageEndMsg* result, int instanceLevel,
                                  const Fn<Node&, const qd::StageEndMsg&>& screen) {
    if (stopForResult(instanceLevel) && result) screen ? screen(*hud, *result) : raise(qd::ev::ExitInstance);
}

// --- Leaving ---

// A stage that is won stays won, however soon the player goes.
void BattleFieldScene::closeRun(const LeaveRequest* request) {
    const Ref<qd::GameInstance> instance = getGameInstance();
    if (!instance) return;
    removeCutScene();
    setPauseLevel(everythingPaused);  // the views stay as they are, without their fighters
    const bool won = instance->getState() == qd::INSTANCE_WON;
    if (request && !request->ended) sendNetStageEnd(won, noScore, request->cancelled && !won);
    destroyBullets();
    if (avatar) avatar->unsubscribeEvents();
    for (const auto& view : partners)
        if (view) view->unsubscribeEvents();
    qd::leaveStage(*instance);
}

void BattleFieldScene::onExitInstance(const LeaveRequest* request) {
    if (leaving) return;
    closeRun(request);
    returnToTown();
}

void BattleFieldScene::onReplay(const LeaveRequest* request) {
    const qd::GameInstance* instance = getGameInstance();
    if (leaving || !instance) return;
    GunStageManager::getRuningInstance()->setReplaying();
    closeRun(isTrial(*instance) ? nullptr : request);
    const auto* entrance = qd::getStrategy<qd::BattleEntranceLogic>(start.entranceLogic);
    if (!entrance) return returnToTown();
    // Refused, perhaps for want of energy: the reason stands there for a moment, then the town follows.
    listen(listeners, qd::ev::MessageError, [this] {
        delayDo(
            this, [this] { onExitInstance(nullptr); }, 2);
    });
    entrance->enterInstance(qd::BattleEntranceData(qd::GameWorld::getInstance()->getBattleEntranceData()));
}

void BattleFieldScene::onEnterInstance(qd::Id id) {
    const auto instance = qd::findObject<qd::GameInstance>(id);
    if (!instance || id == start.gameInstanceId) return;
    qd::GameWorld& world = *qd::GameWorld::getInstance();
    qd::BattleEntranceData entrance = world.getBattleEntranceData();
    entrance.avatarId = instance->getAvatar()->getId();
    entrance.instanceId = id;
    world.setBattleEntranceData(entrance);

    const BattleStart next{std::make_shared<StageInfo>(*start.stage), id, entrance.avatarId,
                           instance->getStageTemplate()->tmplId, start.entranceLogic};
    leaving = true;
    listeners.clear();
    Director::get().replaceScene(createScene(next));
}

void BattleFieldScene::onSocketLost() {
    const auto leave = [this] {
        raise(qd::ev::survivalGameInstanceEndEvent, false);
        MainSceneUIManager::getInstance()->insertRecoveryNode("SurvivalChallengeMainUI");
        setPauseLevel(everythingPaused);
        raise(qd::ev::ExitInstance);
    };
    delayDo(this, leave, 0.5f);
}
