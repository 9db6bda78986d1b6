#include "Classes/Scene/Battle/BattleEnd.h"

#include <optional>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Object/View/Box.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/BattleScreens.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Scene/LoadingSence.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/UI/MainSceneUIManager.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/StageEndMsg.h"
#include "account/events.h"
#include "hud/BattleUILayer.h"
#include "hud/Gun/GunStageManager.h"
#include "net/NetHandler.h"
#include "net/events.h"
#include "rules/modes/battle_course.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

namespace {

constexpr int endLightSkeleton = 110005;
constexpr int chestSkeleton = 109802;
constexpr float chestLandsIn = 1;  // seconds
constexpr float lootLiesFor = 2;
constexpr float lootFliesFor = 2;
constexpr float longestCelebration = 6;
constexpr int noScore = -1;
constexpr const char* fightHeartBeat = "sendFightHeartBeat";
constexpr float fightHeartBeatSeconds = 60;

}  // namespace

BattleEnd::BattleEnd(BattleField& battle) : battle(battle) {}
BattleEnd::~BattleEnd() = default;

// --- Won or lost ---

void BattleEnd::onMonsterDieBegin(qd::GameMonster& monster) {
    const qd::GameInstance* instance = battle.getGameInstance();
    if (instance && instance->getState() != qd::INSTANCE_WON) lastKillPosition = monster.getGamePosition();
}

void BattleEnd::onAvatarDie() {
    Scheduler::get().setTimeScale(finale.slowMotionFactor);
    battle.hands().enableControl(false);
}

void BattleEnd::onRelive() {
    qd::GameScene* scene = battle.getCurrentGameScene();
    Avatar* avatar = battle.views().avatarView();
    if (!scene || !avatar) return;
    Audio::get().stopMusic();
    resultShown = false;
    setSpeed(1);
    scene->resumeSections();
    battle.getUILayer()->hideAlert();
    avatar->relive();
    for (const auto& partner : battle.views().partnersInBattle()) partner->getGamePartner()->relive();
    battle.hands().enableControl(true);
    raise(ev::Resume);
}

// The server hears of a win at once, as end scene and chest wait for the player, who may leave: in the next frame, when
// all who count have heard of the last blow. A match is settled by the server itself, and a raid's result comes at
// once.
void BattleEnd::onInstanceDecided(const qd::GameInstance& instance) {
    const bool isWon = instance.getState() == qd::INSTANCE_WON;
    if (!isWon || instance.getInstanceLogicType() == qd::RUN_MATCH || qd::kindOfBattle().endsWithReport()) return;
    isEndSeen = false;
    const auto report = [this] {
        const GunStageManager& gun = *GunStageManager::getRuningInstance();
        sendNetStageEnd(true, gun.getStageType() == gunStageIntegral ? gun.getScore() : noScore, false);
        raise(qd::ev::HideNetWait);  // there is something to see meanwhile
    };
    delayDo(battle.sceneNode(), report, 0);
}

void BattleEnd::onInstanceFinished(qd::GameInstance& instance) {
    if (Avatar* avatar = battle.views().avatarView()) {
        avatar->tempWeaponOver();
        avatar->cancelWeaponAutoShoot();
    }
    if (qd::kindOfBattle().endsWithReport())
        return sendNetStageEnd(instance.getState() == qd::INSTANCE_WON, noScore, false);
    qd::concludeStage(instance);
}

void BattleEnd::onWinHandleEvent() {
    showLightInSection();
    stageFinished();
}

void BattleEnd::onFailHandleEvent(qd::GameInstance& instance) {
    std::vector<qd::GameInstanceFail*> reasons;
    for (const auto& fail : instance.getGameInstanceFailList())
        if (fail->isFinished()) reasons.push_back(fail);
    setSpeed(1);
    battle.hands().enableControl(false);
    battle.standstill().removeCutScene();  // the card lies on the HUD, which it may have hidden
    battle.showUILayer();
    if (!reasons.empty()) battle.standstill().pauseAll(Standstill::worldPaused);  // nobody fights on behind the card
    raise(ev::FailStrEvent, reasons);
    if (reasons.empty()) raise(ev::EventBattleLost);
}

void BattleEnd::showLightInSection() {
    const Avatar* avatar = battle.views().avatarView();
    const qd::GamePosition at = finale.isLightAtAvatar && avatar ? avatar->getGamePosition3D() : lastKillPosition;
    Node* layer = battle.landscape().logicLayer();
    if (!playOnce(layer, endLightSkeleton, "finalLines", ConvertFromGameSpaceToWorldSpace(at), 1000))
        logError("create light fail!");
}

void BattleEnd::stageFinished() {
    stopSections();
    battle.views().killAllEnemies();
    setSpeed(finale.slowMotionFactor);
    const auto goOn = [this] {
        setSpeed(1);
        if (finale.hasDropBox && battle.getGameInstance()) onShowDropBox();
    };
    delayDo(battle.sceneNode(), goOn, finale.slowMotionSeconds * finale.slowMotionFactor);
}

void BattleEnd::stopSections() {
    if (qd::GameScene* scene = battle.getCurrentGameScene()) scene->pauseSections();
}

void BattleEnd::setSpeed(float factor) {
    Scheduler::get().setTimeScale(factor);
    if (qd::GameAvatar* fighter = battle.getGameAvatar()) fighter->moveFactor = factor;
}

// --- The chest ---

void BattleEnd::onShowDropBox() {
    Landscape& land = battle.landscape();
    for (const int button : {1, 2, 3, 4}) battle.getUILayer()->getSkillButton(button)->setCanCast(false);
    const qd::GameStage* stage = qd::stageOf(*battle.getGameInstance());
    const bool hasChest = !stage || qd::kindOfBattle().leavesChest(*stage);
    Box* chest = hasChest ? Box::create(chestSkeleton, land.logicLayer()) : nullptr;
    if (!chest) return celebrate();
    raise(ev::ChangeFireButtonIcon);
    battle.hands().onCancelShot();
    const float middle = land.logicLayer()->getContentSize().height / 2;
    const float depth = lastKillPosition.z != 0 ? lastKillPosition.z : middle;
    chest->setGamePosition({(land.getSceneLeftX() + land.getSceneRightX()) / 2, 0, depth});
    chest->openCallback = [this](Box*) { onOpenDropBox(); };
    chest->show();
    Landscape::zoomNode(chest, land.getScaleInScene(depth, 0.1f) * land.getSceneConfig()->scale);
    dropBox = chest;
    // It opens by itself when her partners have won without her.
    const auto openOrWait = [this] {
        const qd::GameAvatar* fighter = battle.getGameAvatar();
        if (fighter && !fighter->isActive()) return openDropBox();
        if (dropBox) dropBox->beckon();
    };
    delayDo(battle.sceneNode(), openOrWait, chestLandsIn);
}

bool BattleEnd::isDropBoxWaiting() const { return dropBox; }

void BattleEnd::openDropBox() {
    if (dropBox) dropBox->open();
}

void BattleEnd::onOpenDropBox() {
    qd::GameInstance* instance = battle.getGameInstance();
    if (!instance || !dropBox || std::exchange(dropBoxOpened, true)) return;
    instance->createDropBoxItems(dropBox->getGamePosition3D());
    const auto collect = [this] {
        if (qd::GameAvatar* fighter = battle.getGameAvatar(); fighter && battle.getGameInstance())
            fighter->autoCollectInstanceAllDropItem();
    };
    delayDo(battle.sceneNode(), collect, lootLiesFor);
    delayDo(battle.sceneNode(), [this] { celebrate(); }, lootLiesFor + lootFliesFor);
}

// The end of the avatar's "victory" shows the win; should another move cut that short, the clock does.
void BattleEnd::celebrate() {
    battle.hands().enableControl(false);
    battle.getUILayer()->clearWindow();
    if (qd::GameAvatar* fighter = battle.getGameAvatar()) fighter->setAutoFight(false);
    Avatar& avatar = *battle.views().avatarView();
    avatar.setVelocity({});
    avatar.stand();
    avatar.showPrivateWeapon();
    avatar.clearExtraTracks();
    avatar.play("emCool");
    avatar.play("victory");
    delayDo(battle.sceneNode(), [this] { showWin(); }, longestCelebration);
}

// --- The report ---

void BattleEnd::startFightHeartBeat() {
    battle.sceneNode()->schedule(fightHeartBeat, [](float) { net().sendFightHeartBeat(); }, {fightHeartBeatSeconds});
}

void BattleEnd::stopBattleSendMessage() { battle.sceneNode()->unschedule(fightHeartBeat); }

void BattleEnd::showWin() {
    const qd::GameInstance* instance = battle.getGameInstance();
    if (!instance || std::exchange(isEndSeen, true)) return;
    if (!qd::getStrategy<qd::BattleEntranceLogic>(battle.start.entranceLogic)) return noNetworkWin();
    whatFollows ? std::exchange(whatFollows, nullptr)() : raise(qd::ev::ShowNetWait);
}

void BattleEnd::onceSeen(Fn<> next) { isEndSeen ? next() : void(whatFollows = std::move(next)); }

void BattleEnd::sendNetStageEnd(bool won, int score, bool cancelled) {
    if (std::exchange(reported, true)) return;
    stopBattleSendMessage();
    qd::BattleEntranceData end;
    end.stageId = battle.start.stageTmplId;
    end.instanceId = battle.start.gameInstanceId;
    end.isWin = end.isEnd = won;
    end.cancel = cancelled;
    end.score = score;
    end.localCount = heartbeatCount;
    if (const qd::GameInstance* instance = battle.getGameInstance()) end.fightTime = uint32_t(instance->getPassTime());
    for (const auto& view : battle.views().ownPartners()) end.partnerIds.push_back(view->getPartnerId());
    const qd::GameAccount* account = qd::getCurrentGameAccount();
    if (end.partnerIds.empty() && account)  // she races alone, but they sail with her
        for (const qd::GamePartner* partner : account->getSelectedPartners())
            end.partnerIds.push_back(partner->getId());
    qd::reportStageEnd(battle.start.entranceLogic, end);
}

void BattleEnd::onGuideInstanceEnd() {
    battle.sceneNode()->unscheduleUpdate();
    stopSections();
    battle.views().killAllEnemies();
    showLightInSection();
    celebrate();
}

void BattleEnd::noNetworkWin() {
    Node* white = ColorLayer::create({255, 255, 255, 0});
    battle.sceneNode()->getParent()->addChild(white);
    const auto leave = [] {
        raise(qd::ev::ExitInstance);
        raise(ev::hideAllInMainSceneUI);
    };
    white->runAction(sequence(fadeIn(1.5f), call(leave), removeSelf()));
}

// --- The result ---

void BattleEnd::onBattleLost() {
    if (std::exchange(resultShown, true)) return;
    setSpeed(1);
    battle.standstill().pauseAll(Standstill::worldPaused);
    battle.standstill().raiseKings(false);
    battle.showUILayer();
    BattleScreens::lost ? BattleScreens::lost(*battle.getUILayer()) : raise(qd::ev::ExitInstance, LeaveRequest{});
}

bool BattleEnd::stopForResult(int instanceLevel) {
    if (!battle.getGameInstance()) return false;  // it was the run before a replay
    resultShown = true;
    Audio::get().stopMusic();
    setSpeed(1);
    battle.standstill().pauseAll(instanceLevel);
    raise(ev::TimePause);
    battle.standstill().raiseKings(false);
    return true;
}

void BattleEnd::onStageEnd(const qd::StageEndMsg* result, int instanceLevel,
                           const Fn<Node&, const qd::StageEndMsg&>& screen) {
    onceSeen([=, this, told = result ? std::optional(*result) : std::nullopt] {
        if (stopForResult(instanceLevel) && told)
            screen ? screen(*battle.getUILayer(), *told) : raise(qd::ev::ExitInstance);
    });
}

// --- Leaving ---

// A stage that is won stays won, however soon the player goes.
void BattleEnd::closeRun(const LeaveRequest* request) {
    isEndSeen = true;
    const Ref<qd::GameInstance> instance = battle.getGameInstance();
    if (!instance) return;
    battle.standstill().removeCutScene();
    battle.standstill().setPauseLevel(
        Standstill::everythingPaused);  // the views stay as they are, without their fighters
    const bool won = instance->getState() == qd::INSTANCE_WON;
    if (request && !request->ended) sendNetStageEnd(won, noScore, request->cancelled && !won);
    battle.views().destroyBullets();
    if (Avatar* avatar = battle.views().avatarView()) avatar->unsubscribeEvents();
    for (const auto& view : battle.views().ownPartners()) view->unsubscribeEvents();
    qd::leaveStage(*instance);
}

void BattleEnd::onExitInstance(const LeaveRequest* request) {
    if (replayAsked && !request) return;  // the last run was refused, but the next may be on its way
    const auto leave = [=, this] {
        if (leaving) return;
        closeRun(request);
        returnToTown();
    };
    request ? leave() : onceSeen(leave);
}

void BattleEnd::onReplay(const LeaveRequest* request) {
    const qd::GameInstance* instance = battle.getGameInstance();
    if (leaving || !instance) return;
    GunStageManager::getRuningInstance()->setReplaying();
    closeRun(request);
    const auto* entrance = qd::getStrategy<qd::BattleEntranceLogic>(battle.start.entranceLogic);
    if (!entrance) return returnToTown();
    replayAsked = true;
    entrance->enterInstance(qd::BattleEntranceData(qd::GameWorld::getInstance()->getBattleEntranceData()));
}

// Refused, perhaps for want of energy: the reason stands there for a moment, then the town follows.
void BattleEnd::onMessageError() {
    if (!std::exchange(replayAsked, false)) return;
    delayDo(battle.sceneNode(), [this] { onExitInstance(nullptr); }, 2);
}

bool BattleEnd::onEnterInstance(qd::Id id) {
    const auto instance = qd::findObject<qd::GameInstance>(id);
    if (!instance || id == battle.start.gameInstanceId) return false;
    qd::GameWorld& world = *qd::GameWorld::getInstance();
    qd::BattleEntranceData entrance = world.getBattleEntranceData();
    entrance.avatarId = instance->getAvatar()->getId();
    entrance.instanceId = id;
    world.setBattleEntranceData(entrance);

    const BattleStart next{std::make_shared<StageInfo>(*battle.start.stage), id, entrance.avatarId,
                           instance->getStageTemplate()->tmplId, battle.start.entranceLogic};
    leaving = true;
    Director::get().replaceScene(NextScene::battle(next));
    return true;
}

void BattleEnd::onSocketLost() {
    const auto leave = [this] {
        raise(qd::ev::survivalGameInstanceEndEvent, false);
        MainSceneUIManager::getInstance()->insertRecoveryNode("SurvivalChallengeMainUI");
        battle.standstill().setPauseLevel(Standstill::everythingPaused);
        raise(qd::ev::ExitInstance);
    };
    delayDo(battle.sceneNode(), leave, 0.5f);
}

void BattleEnd::returnToTown() {
    leaving = true;
    LoadingSence::enterMainScene(qd::GameWorld::getInstance()->accountId);
}
