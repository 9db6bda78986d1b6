// Everything that the scene hears, and who answers it.
#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/CutScene/CutScene.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Object/View/Box.h"
#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "Classes/Scene/Battle/BattleScreens.h"
#include "Classes/Scene/Battle/Field/InfiniteParallaxNode.h"
#include "Classes/Scene/Battle/Field/Trigger.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "account/StageEndMsg.h"
#include "account/events.h"
#include "account/raids/events.h"
#include "account/tower/events.h"
#include "hud/BattleUILayer.h"
#include "net/NetHandler.h"
#include "net/events.h"
#include "proto/raid_messages.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/scene_messages.h"
#include "world/monster/GameMonster.h"

void BattleFieldScene::addCustomEventListeners() {
    listenToPauses();
    listenToField();
    listenToEnd();
    const auto on = [this](auto event, auto act) { listen(listeners, event, act); };

    // The player's hands.
    on(ev::UpdateVelocity, [this](Vec2& velocity) { onUpdateVelocity(velocity); });
    on(ev::SetAutoFight, [this](bool& automatic) {
        if (qd::GameAvatar* fighter = getGameAvatar()) fighter->setAutoFight(automatic);
    });
    on(ev::SetAvatarUnderHandle, [this] {
        if (qd::GameAvatar* fighter = getGameAvatar()) fighter->setUnderPlayerHandle(true);
    });
    on(ev::SwitchPartnerGroup, [this] {
        cutPartnerGroup(1 - partnerGroup);
        hud->setCurrentPartnerGroup(partnerGroup, true);
    });
    on(qd::ev::addPartnerSkillAnger, [this](qd::IdInt& anger) { setPartnerSkillAnger(anger.id, anger.value); });

    // Sound.
    on(ev::voiceSetChanged, [this] { onVoiceSetChanged(); });
    on(qd::ev::PlayEffectAudio, [](std::string& file) {
        if (!file.empty()) OptionManager::playEffect(file.c_str());
    });
    if (OptionManager::isBackgroundMusicEnabled()) onVoiceSetChanged();

    // What a level that is gained in here opens.
    on(qd::ev::AvatarClothesUnlock, [](qd::IdInt& at) { net().avatarClothesUnlock(at.id, at.value); });
    on(qd::ev::PartnerEquipUnlock, [](qd::IdInt& at) { net().partnerEquipUnlock(at.id, at.value); });
    on(qd::ev::initialPower, [] { net().initialPower(); });
}

void BattleFieldScene::listenToPauses() {
    const auto on = [this](auto event, auto act) { listen(listeners, event, act); };
    listeners.add(ev::Pause, [this](Event& event) {
        const bool* withScreen = event.as<bool>();
        onPause(withScreen && *withScreen);
    });
    on(ev::keyBackEvent, [this] { pauseIfFighting(); });
    for (const auto dialog : {qd::ev::ShowNoNetwork, qd::ev::ShowTimeOut})  // nobody fights behind it
        on(dialog, [this] { pauseIfFighting(); });
    on(ev::Resume, [this] { onResume(); });
    on(ev::Relive, [this] { onRelive(); });
    on(ev::onChangePlaySpeed, [](float& speed) { Scheduler::get().setTimeScale(speed); });

    on(qd::ev::StartCutScene, [this](qd::CutSceneMsg& message) {
        qd::DebugLog("start cutscene");
        startCutScene(message);
    });
    on(qd::ev::StartSceneEndCutScene, [this](int& id) { onStartSceneEndCutScene(id); });
    on(qd::ev::StopCutScene, [this] { onStopCutScene(); });
    on(ev::showConversation, [this] {
        conversationShown = true;
        const qd::GameAvatar* fighter = getGameAvatar();
        if (runningCutScene && fighter && fighter->isAutoFight()) runningCutScene->autoHideConversation();
    });
    on(ev::hideConversation, [this] { conversationShown = false; });
    on(ev::onSwitchMap, [this](SwitchMapMsg& request) { onSwitchMap(request); });
}

void BattleFieldScene::listenToField() {
    const auto on = [this](auto event, auto act) { listen(listeners, event, act); };
    on(qd::ev::MonsterCreated, [this](qd::MonsterMade& made) { addEmergeEffect(logic, made.monsterId); });
    on(qd::ev::MonsterDieBegin, [this](qd::GameMonster& monster) {
        const qd::GameInstance* instance = getGameInstance();
        if (instance && instance->getState() != qd::INSTANCE_WON) lastKillPosition = monster.getGamePosition();
    });
    on(qd::ev::ShowDropItem, [this](qd::DropAt& drop) { onShowDropItem(drop); });
    on(qd::ev::getCurrentScreenRect,
       [this](qd::GameInstance& run) { run.screenRect = getCurrentRect(start.avatarId); });
    on(qd::ev::TriggerEnabled, [this](qd::GameTrigger& trigger) {
        if (Trigger* view = getTrigger(trigger.getId())) view->onEnable();
    });
    on(qd::ev::TriggerDisabled, [this](qd::GameTrigger& trigger) {
        if (Trigger* view = getTrigger(trigger.getId())) view->onDisable();
    });
    on(ev::OpenAddDynamicArrow, [this](Rect& goal) {
        if (const qd::GameAvatar* fighter = getGameAvatar()) arrows.lead(*fighter, goal);
    });
    on(qd::ev::endWarningEvent, [this](int& area) { flashWarningArea(area); });
    on(ev::onSectionAttack, [this](SectionAttackMsg& attack) { onSectionAttack(attack); });
    on(qd::ev::CreateSpine, [this](qd::CreateSpineMsg& request) { onCreateSpine(request); });
    on(qd::ev::ShowSpineInWindow, [this](qd::ShowSpineInWindowMsg& request) { onShowSpineInWindow(request); });
    on(qd::ev::HideSpineInWindow, [this](qd::HideSpineInWindowMsg& request) {
        if (Node* shown = hud->getChildByTag(request.tag)) shown->removeFromParent();
    });
}

void BattleFieldScene::listenToEnd() {
    const auto on = [this](auto event, auto act) { listen(listeners, event, act); };
    on(qd::ev::LocalHeartbeat, [this] { ++heartbeatCount; });
    on(ev::AvatarDie, [this] {
        Scheduler::get().setTimeScale(slowMotionFactor);
        enableControl(false);
    });
    on(qd::ev::InstanceFinished, [this](qd::GameInstance& instance) { onInstanceFinished(instance); });
    on(qd::ev::onWinHandleEvent, [this](qd::GameInstance& instance) { onWinHandleEvent(instance); });
    on(qd::ev::onFailHandleEvent, [this](qd::GameInstance& instance) { onFailHandleEvent(instance); });
    on(qd::ev::GuideInstanceEnd, [this] { onGuideInstanceEnd(); });
    on(qd::ev::OnOpenDropBox, [this] {
        if (dropBox) dropBox->open();
    });
    on(ev::EventBattleLost, [this] { onBattleLost(); });
    for (const char* name : {"stageEnd", "adventureEnd"})
        on(qd::Ev<qd::StageEndMsg>{name},
           [this](qd::StageEndMsg* result) { onStageEnd(result, instancePaused, BattleScreens::stageResult); });
    on(qd::ev::climbStageEnd,
       [this](qd::StageEndMsg* result) { onStageEnd(result, worldPaused, BattleScreens::climbResult); });
    on(qd::ev::GuildStageEnd, [this](const qd::MessageEndGuildStage& result) {
        if (!stopForResult(worldPaused)) return;
        BattleScreens::raidResult ? BattleScreens::raidResult(*hud, result) : raise(qd::ev::ExitInstance);
    });

    on(qd::ev::ExitInstance, [this](LeaveRequest* request) { onExitInstance(request); });
    on(ev::Replay, [this](LeaveRequest* request) { onReplay(request); });
    on(qd::ev::EnterInstance, [this](qd::Id& id) { onEnterInstance(id); });
    on(ev::SocketDisConnectPassiveHandlerEvent, [this] { onSocketLost(); });
}

void BattleFieldScene::onVoiceSetChanged() {
    Audio& audio = Audio::get();
    const std::string& music = start.stage->music;
    if (audio.isMusicPlaying()) {
        if (music.empty()) audio.stopMusic();
        return;
    }
    if (!music.empty()) audio.playMusic(music);
    audio.setMusicVolume(0.9f);
}

void BattleFieldScene::onPause(bool withScreen) {
    if (resultShown || !getGameInstance()) return;
    if (withScreen && !hud->isVisible()) return;  // a cut scene began under the finger: nobody could resume
    Audio::get().stopMusic();
    const bool wasPaused = pauseLevel >= everythingPaused;
    pauseAll(worldPaused);
    raise(ev::TimePause);
    raiseKings(false);
    if (withScreen && !wasPaused && BattleScreens::pause) BattleScreens::pause(*hud);  // after the pause: it moves
}

void BattleFieldScene::onResume() {
    if (resultShown || !getGameInstance()) return;
    OptionManager::isBackgroundMusicEnabled() ? OptionManager::resumeBackgroundMusic(true)
                                              : OptionManager::stopBackgroundMusic(true);
    resumeAll();
    raiseKings(true);
}

void BattleFieldScene::onRelive() {
    qd::GameScene* scene = getCurrentGameScene();
    if (!scene || !avatar) return;
    Audio::get().stopMusic();
    resultShown = false;
    setSpeed(1);
    scene->resumeSections();
    hud->hideAlert();
    avatar->relive();
    for (const auto& partner : partnersInBattle()) partner->getGamePartner()->relive();
    enableControl(true);
    raise(ev::Resume);
}

// It walks to and fro on a layer of the field.
void BattleFieldScene::onCreateSpine(const qd::CreateSpineMsg& request) {
    Node* layer = field->getChildByTag(request.layerTag);
    SkeletonNode* walker = layer ? createSkeleton(request.resourceId) : nullptr;
    if (!walker) return;
    walker->setPosition(request.left, request.y);
    walker->setAnimation(0, request.animation, true);
    walker->setScale(-request.scale, request.scale);
    layer->addChild(walker, static_cast<int>(request.zIndex), request.spineTag);
    const auto walkTo = [&](float x) {
        const auto turn = [walker] { walker->setScaleX(-walker->getScaleX()); };
        return sequence(moveTo(request.duration, {x, request.y}), call(turn));
    };
    if (request.duration > 0) walker->runAction(repeatForever(sequence(walkTo(request.right), walkTo(request.left))));
}

void BattleFieldScene::onShowSpineInWindow(const qd::ShowSpineInWindowMsg& request) {
    SkeletonNode* shown = createSkeleton(request.resourceId);
    if (!shown) return;
    const Size window = Director::get().getWindowSize();
    shown->setAnimation(0, request.animation, request.repeat);
    shown->setName("spineInWindow");
    shown->setScale(0.5f);
    shown->setPosition(hud->toLocal({window.width * request.x, window.height * request.y}));
    hud->addChild(shown, 0, request.tag);
}
