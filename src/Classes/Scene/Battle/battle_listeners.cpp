// Everything that the scene hears, and who answers it.
#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "Classes/Scene/Battle/BattleScreens.h"
#include "Classes/Scene/Battle/Field/Trigger.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/UI/MainSceneUIManager.h"
#include "Classes/Utils/OptionManager.h"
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
#include "world/instance/GameTrigger.h"
#include "world/instance/scene_messages.h"
#include "world/monster/GameMonster.h"

void BattleFieldScene::addCustomEventListeners() {
    listenToPauses();
    listenToField();
    listenToEnd();
    const auto on = [this](auto event, auto act) { listen(listeners, event, act); };

    // The player's hands.
    on(ev::UpdateVelocity, [this](Vec2& velocity) { hands().onUpdateVelocity(velocity); });
    on(ev::SetAutoFight, [this](bool& automatic) {
        if (qd::GameAvatar* fighter = getGameAvatar(); fighter && isFighting()) fighter->setAutoFight(automatic);
    });
    on(ev::SetAvatarUnderHandle, [this] {
        if (qd::GameAvatar* fighter = getGameAvatar()) fighter->setUnderPlayerHandle(true);
    });
    on(ev::SwitchPartnerGroup, [this] {
        const int next = 1 - views().getCurrentPartnerGroup();
        views().cutPartnerGroup(next);
        hud->setCurrentPartnerGroup(next, true);
    });
    on(qd::ev::addPartnerSkillAnger, [this](qd::IdInt& anger) { hands().setPartnerSkillAnger(anger.id, anger.value); });

    // Sound.
    on(ev::voiceSetChanged, [this] { onVoiceSetChanged(); });
    on(qd::ev::PlayEffectAudio, [](std::string& file) {
        if (!file.empty()) OptionManager::playEffect(file.c_str());
    });
    onVoiceSetChanged();

    on(qd::ev::initialPower, [] { net().initialPower(); });
}

void BattleFieldScene::listenToPauses() {
    const auto on = [this](auto event, auto act) { listen(listeners, event, act); };
    listeners.add(ev::Pause, [this](Event& event) {
        const bool* withScreen = event.as<bool>();
        standstill().onPause(withScreen && *withScreen);
    });
    const auto pause = [this] { standstill().pauseIfFighting(); };
    on(ev::keyBackEvent, pause);
    on(qd::ev::HasSlept, pause);
    on(qd::ev::ShowNoNetwork, pause);  // each has a dialog, behind which nobody fights
    on(qd::ev::ShowTimeOut, pause);
    on(qd::ev::ShowNotSaved, pause);
    on(ev::Resume, [this] { standstill().onResume(); });
    on(ev::Relive, [this] { ending().onRelive(); });
    on(ev::onChangePlaySpeed, [](float& speed) { Scheduler::get().setTimeScale(speed); });

    on(qd::ev::StartCutScene, [this](qd::CutSceneMsg& message) {
        onceInside = [this, message] { standstill().startCutScene(message); };
        if (isFighting()) std::exchange(onceInside, nullptr)();
    });
    on(qd::ev::StartSceneEndCutScene, [this](int& id) { standstill().onStartSceneEndCutScene(id); });
    on(qd::ev::StopCutScene, [this] { standstill().onStopCutScene(); });
    on(ev::showConversation, [this] { standstill().onShowConversation(); });
    on(ev::hideConversation, [this] { hands().conversationShown = false; });
    on(ev::onSwitchMap, [this](SwitchMapMsg& request) { landscape().onSwitchMap(request); });
}

void BattleFieldScene::listenToField() {
    const auto on = [this](auto event, auto act) { listen(listeners, event, act); };
    on(qd::ev::MonsterCreated,
       [this](qd::MonsterMade& made) { views().addEmergeEffect(landscape().logicLayer(), made.monsterId); });
    on(qd::ev::MonsterDieBegin, [this](qd::GameMonster& monster) { ending().onMonsterDieBegin(monster); });
    on(qd::ev::ShowDropItem, [this](qd::DropAt& drop) { views().onShowDropItem(drop); });
    on(qd::ev::getCurrentScreenRect,
       [this](qd::GameInstance& run) { run.screenRect = landscape().getCurrentRect(start.avatarId); });
    on(qd::ev::TriggerEnabled, [this](qd::GameTrigger& trigger) {
        if (Trigger* view = views().getTrigger(trigger.getId())) view->onEnable();
    });
    on(qd::ev::TriggerDisabled, [this](qd::GameTrigger& trigger) {
        if (Trigger* view = views().getTrigger(trigger.getId())) view->onDisable();
    });
    on(ev::OpenAddDynamicArrow, [this](Rect& goal) {
        if (const qd::GameAvatar* fighter = getGameAvatar()) arrows.lead(*fighter, goal);
    });
    on(qd::ev::InstanceObjectiveActived, [this](qd::GameInstanceObjective& objective) {
        const auto& goal = *objective.getObjectiveTemplate();
        if (goal.logicType != "EnterTriggerInstanceObjectiveLogic") return;
        const qd::GameTrigger* place = getCurrentGameScene()->getGameTriggerByTmplId(uint16_t(goal.param1));
        if (place && getGameAvatar()) arrows.lead(*getGameAvatar(), place->getGround());
    });
    on(qd::ev::endWarningEvent, [this](int& area) { landscape().flashWarningArea(area); });
    on(ev::onSectionAttack, [this](SectionAttackMsg& attack) { effects.onSectionAttack(attack); });
    on(qd::ev::CreateSpine, [this](qd::CreateSpineMsg& request) { effects.onCreateSpine(request); });
    on(qd::ev::ShowSpineInWindow, [this](qd::ShowSpineInWindowMsg& request) { effects.onShowSpineInWindow(request); });
    on(qd::ev::HideSpineInWindow, [this](qd::HideSpineInWindowMsg& request) {
        if (Node* shown = hud->getChildByTag(request.tag)) shown->removeFromParent();
    });
}

void BattleFieldScene::listenToEnd() {
    const auto on = [this](auto event, auto act) { listen(listeners, event, act); };
    on(qd::ev::LocalHeartbeat, [this] { ending().countHeartbeat(); });
    on(ev::AvatarDie, [this] { ending().onAvatarDie(); });
    on(qd::ev::InstanceDecided, [this](qd::GameInstance& instance) { ending().onInstanceDecided(instance); });
    on(qd::ev::InstanceFinished, [this](qd::GameInstance& instance) { ending().onInstanceFinished(instance); });
    on(qd::ev::onWinHandleEvent, [this] { ending().onWinHandleEvent(); });
    on(qd::ev::onFailHandleEvent, [this](qd::GameInstance& instance) { ending().onFailHandleEvent(instance); });
    on(qd::ev::GuideInstanceEnd, [this] { ending().onGuideInstanceEnd(); });
    on(qd::ev::OnOpenDropBox, [this] { ending().openDropBox(); });
    on(ev::EventBattleLost, [this] { ending().onBattleLost(); });
    for (const char* name : {"stageEnd", "adventureEnd"})
        on(qd::Ev<qd::StageEndMsg>{name}, [this](qd::StageEndMsg* result) {
            ending().onStageEnd(result, Standstill::instancePaused, BattleScreens::stageResult);
        });
    on(qd::ev::climbStageEnd, [this](qd::StageEndMsg* result) {
        ending().onStageEnd(result, Standstill::worldPaused, BattleScreens::climbResult);
    });
    on(qd::ev::GuildStageEnd, [this](const qd::MessageEndGuildStage& result) {
        if (!ending().stopForResult(Standstill::worldPaused)) return;
        BattleScreens::raidResult ? BattleScreens::raidResult(*hud, result) : raise(qd::ev::ExitInstance);
    });

    on(qd::ev::ExitInstance, [this](LeaveRequest* request) { ending().onExitInstance(request); });
    on(ev::Replay, [this](LeaveRequest* request) { ending().onReplay(request); });
    const auto refused = [this] { ending().onMessageError(); };  // a lost answer may still come
    on(qd::ev::ShowSysMsg, refused);
    on(qd::ev::CheckChipCapacity, refused);
    on(qd::ev::EnterInstance, [this](qd::Id& id) {
        if (ending().onEnterInstance(id)) listeners.clear();
    });
    on(ev::SocketDisConnectPassiveHandlerEvent, [this] { ending().onSocketLost(); });
    on(qd::ev::NewDay, [] {  // the town hears of it once it stands again
        MainSceneUIManager::getInstance()->addNeedEmitEvents(qd::ev::NewDay.name);
    });
    on(qd::ev::survivalGameInstanceEndEvent, [this] { ending().stopForResult(Standstill::instancePaused); });
}

void BattleFieldScene::onVoiceSetChanged() {
    if (!OptionManager::isBackgroundMusicEnabled()) return;
    Audio& audio = Audio::get();
    const std::string& music = start.stage->music;
    if (audio.isMusicPlaying()) {
        if (music.empty()) audio.stopMusic();
        return;
    }
    if (!music.empty()) audio.playMusic(music);
    audio.setMusicVolume(0.9f);
}
