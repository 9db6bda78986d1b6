#include "Classes/Scene/Battle/Standstill.h"

#include <algorithm>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/CutScene/CutScene.h"
#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/BattleScreens.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/GameStage.h"
#include "core/clock.h"
#include "hud/BattleUILayer.h"
#include "rules/modes/battle_course.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameSpellThrowObject.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/scene_messages.h"
#include "world/partner/GamePartner.h"

namespace {

constexpr int kingSkeleton = 110008;
constexpr const char* kingAni = "KingAni";
constexpr float inTheSpotlight = 900;  // a global z
constexpr float endingLineLasts = 4;   // seconds, for whoever watches it on automatic; nobody is in danger any more

template <class Fighter>
void setFighterRunning(Fighter* fighter, bool running) {
    if (fighter && fighter->paused == running) running ? fighter->resume() : fighter->pause();
}

// Whoever leaves during a stage's end scene has won all the same, and sees it whole next time.
std::string endSceneKey(const qd::GameInstance& won) {
    return qd::getCurrentGameAccount()->shortId + "-endOf" + std::to_string(won.getStageTemplate()->tmplId);
}

void noteEndScene(const qd::GameInstance& won, bool isRunning) {
    Settings::get().set(endSceneKey(won), isRunning);
    Settings::get().flush();
}

// With all that it carries: a global z is each node's own.
void setGlobalZOfAll(Node* node, float z) {
    node->setGlobalZOrder(z);
    for (const auto& child : node->getChildren())
        setGlobalZOfAll(child, z > 0 && child->getName() == kingAni ? z + 1 : z);
}

}  // namespace

Standstill::Standstill(BattleField& battle) : battle(battle) {}
Standstill::~Standstill() = default;

// --- Pause levels ---

void Standstill::setPauseLevel(int level) {
    Node* scene = battle.sceneNode();
    qd::GameInstance* instance = battle.getGameInstance();
    if (level >= everythingPaused) {
        scene->pause();
        std::ranges::copy(pauseRunningActions(), std::back_inserter(pausedTargets));
        if (pauseLevel < everythingPaused) {
            pauseStart = qd::GetCurrentTime();
            if (instance) qd::emit(*instance, qd::ev::PauseTimeEvent);
        }
        handlerControlObjectPauseStatus(false);
    } else if (pauseLevel >= everythingPaused) {
        scene->resume();
        releaseActions();
        if (instance) qd::emit(*instance, qd::ev::ResumeTimeEvent);
        pauseStart = 0;
        handlerControlObjectPauseStatus(true);
    }
    holdViews(level);
    pauseLevel = level;
    if (level == 0 && !kings.empty()) handlerKing(nullptr, true);  // the spotlight goes on holding the others
}

void Standstill::releaseActions() { resumeActions(std::exchange(pausedTargets, {})); }

void Standstill::holdViews(int level) {
    // A kind of view is held from its level on, and let go only by a level that was holding it.
    const auto changes = [&](int from) { return level >= from || pauseLevel >= from; };
    FieldViews& views = battle.views();
    if (changes(friendsPaused)) {
        const bool held = level >= friendsPaused;
        if (Avatar* avatar = views.avatarView()) held ? avatar->pauseAll() : avatar->resumeAll();
        for (const auto& view : views.allPartners()) held ? view->pauseAll() : view->resumeAll();
    }
    if (changes(bulletsPaused)) views.holdBullets(level >= bulletsPaused);
    if (changes(enemiesPaused))
        for (const auto& view : views.allEnemies()) level >= enemiesPaused ? view->pause() : view->resume();
}

void Standstill::setGameInstancePauseLevel(int level) {
    if (qd::GameInstance* instance = battle.getGameInstance()) instance->setPauseLevel(static_cast<uint8_t>(level));
    if (level == 0) battle.hands().followKeys();  // who was made to stand still goes on
}

int64_t Standstill::getPauseLastTime() const { return pauseStart ? qd::GetCurrentTime() - pauseStart : 0; }

void Standstill::pauseAll(int instanceLevel) {
    setPauseLevel(everythingPaused);
    setGameInstancePauseLevel(instanceLevel);
}

// As far as a running cut scene allows.
void Standstill::resumeAll() {
    setGameInstancePauseLevel(runningCutScene && !cutSceneKeepsControl ? worldPaused : 0);
    setPauseLevel(runningCutScene ? cutScenePauseLevel : 0);
    battle.hands().followKeys();
}

// Their fighters are about to be paused; the legs would run on.
void Standstill::standStill() {
    Avatar* avatar = battle.views().avatarView();
    const qd::AvatarState now = avatar ? avatar->getAvatarState() : qd::AVATARSTATE_NONE;
    if (now >= qd::AVATARSTATE_SLOW_WALK && now <= qd::AVATARSTATE_RUN) avatar->stand();
    for (const auto& view : battle.views().partnersInBattle())
        if (view->getPartnerState() == qd::PARTNERSTATE_WALK) view->stand();
}

// A match against another player goes on.
void Standstill::pauseIfFighting() {
    const qd::GameInstance* instance = battle.getGameInstance();
    if (instance && instance->getInstanceLogicType() == qd::RUN_MATCH) return;
    const bool isFighting = instance && instance->getState() == qd::INSTANCE_RUNNING;
    if (isFighting && !isEverythingHeld() && instance->getPauseLevel() < worldPaused) raise(ev::Pause, true);
}

void Standstill::onPause(bool withScreen) {
    if (battle.ending().isResultShown() || !battle.getGameInstance()) return;
    BattleUILayer& hud = *battle.getUILayer();
    if (withScreen && !hud.isVisible()) return;  // a cut scene began under the finger: nobody could resume
    Audio::get().stopMusic();
    const bool wasPaused = isEverythingHeld();
    pauseAll(worldPaused);
    raise(ev::TimePause);
    raiseKings(false);
    if (withScreen && !wasPaused && BattleScreens::pause) BattleScreens::pause(hud);  // after the pause: it moves
}

void Standstill::onResume() {
    if (battle.ending().isResultShown() || !battle.getGameInstance()) return;
    OptionManager::isBackgroundMusicEnabled() ? OptionManager::resumeBackgroundMusic(true)
                                              : OptionManager::stopBackgroundMusic(true);
    resumeAll();
    raiseKings(true);
}

// --- One kind at a time, view and fighter together ---

void Standstill::handlerAvaterPauseStatus(bool resume) {
    Avatar* avatar = battle.views().avatarView();
    if (!avatar) return;
    resume ? avatar->resume() : avatar->pause();
    setFighterRunning(battle.getGameAvatar(), resume);
}

void Standstill::handlerPartnerPauseStatus(bool resume, Partner* only) {
    const auto set = [resume](Partner* view) {
        resume ? view->resumeAll() : view->pauseAll();
        setFighterRunning(view->getGamePartner(), resume);
    };
    if (only) return set(only);
    for (const auto& view : battle.views().allPartners()) set(view);
}

void Standstill::handlerMonsterPauseStatus(bool resume) {
    for (const auto& view : battle.views().allEnemies()) {
        resume ? view->resume() : view->pause();
        setFighterRunning(view->getGameMonster(), resume);
    }
}

void Standstill::handlerThrowObjectPauseStatus(bool resume) {
    if (qd::GameScene* scene = battle.getCurrentGameScene())
        resume ? scene->resumeSpellThrowObject() : scene->pauseSpellThrowObject();
}

void Standstill::handlerControlObjectPauseStatus(bool resume) {
    for (Node* object : std::vector(controlObjects)) resume ? object->resume() : object->pause();
}

// --- The spotlight ---

bool Standstill::createKingLayer() {
    kingLayer = ColorLayer::create({0, 0, 0, 196});
    kingLayer->setVisible(false);
    battle.sceneNode()->addChild(kingLayer, BattleField::hudZ - 1);
    return true;
}

void Standstill::handlerKing(AnimationObject* object, bool end) {
    const bool wasKing = std::erase(kings, object) > 0;
    if (end && object && !wasKing) return;
    if (end && wasKing) setGlobalZOfAll(object, 0);
    if (!end) kings.emplace_back(object);

    const bool isOver = kings.empty();
    if (!isEverythingHeld()) {
        handlerMonsterPauseStatus(isOver && pauseLevel < enemiesPaused);
        handlerAvaterPauseStatus(isOver);
        handlerPartnerPauseStatus(isOver);
        handlerThrowObjectPauseStatus(isOver);
        handlerControlObjectPauseStatus(isOver);
        for (AnimationObject* king : kings) {
            if (king == battle.views().avatarView()) handlerAvaterPauseStatus(true);
            if (auto* partner = dynamic_cast<Partner*>(king)) handlerPartnerPauseStatus(true, partner);
        }
    }
    if (!end) showKingAni(object);
    raiseKings(!isOver);
    kingLayer->setVisible(!isOver);
    if (isOver) battle.hands().followKeys();
}

void Standstill::showKingAni(AnimationObject* king) {
    if (Node* rays = playOnce(king, kingSkeleton, "stand", king->getBoneNodePosition("attachKingPoint")))
        rays->setName(kingAni);
}

// Over the veil, with the buttons that may answer; or back under whatever screen is about to open.
void Standstill::raiseKings(bool raised) {
    for (const auto& king : kings) setGlobalZOfAll(king, raised ? inTheSpotlight : 0);
    battle.getUILayer()->setDownLeftAndRightUIGlobalZorder(raised && !kings.empty());
}

// --- Cut scenes ---

void Standstill::startCutScene(const qd::CutSceneMsg& message) {
    Avatar* avatar = battle.views().avatarView();
    while (!kings.empty()) handlerKing(Ref(kings.back()), true);
    if (avatar) avatar->setVisible(!message.hideAvatar);
    cutSceneKeepsControl = message.isControl;
    cutScenePauseLevel = message.isControl ? message.pauseLevel : 0;
    battle.hands().enableControl(message.isControl);
    battle.getUILayer()->setVisible(message.isControl);
    if (!message.isControl) standStill();
    if (message.isControl) setPauseLevel(message.pauseLevel);

    removeCutScene();
    runningCutScene = CutScene::create(message.steps, message.durationMs, false, -128);
    runningCutScene->setContentSize(battle.landscape().getSceneSize());
    runningCutScene->setAnchorPoint({0, 0});
    runningCutScene->setControlState(message.isControl);
    battle.sceneNode()->addChild(runningCutScene, BattleField::hudZ + 1);
    setGameInstancePauseLevel(message.isControl ? 0 : worldPaused);
}

void Standstill::removeCutScene() {
    const Ref<CutScene> over = std::exchange(runningCutScene, nullptr);
    if (!over) return;
    over->destroy();
    over->removeFromParent();
}

void Standstill::onStartSceneEndCutScene(int cutSceneId) {
    qd::GameInstance* won = battle.getGameInstance();
    const qd::GameStage* stage = won ? qd::stageOf(*won) : nullptr;
    if (stage && stage->isFinished() && !Settings::get().getBool(endSceneKey(*won)))
        cutSceneId = won->getLogicParam("NextEndCutSceneId", cutSceneId);
    if (won && cutSceneId == 0) return won->handleFinish();
    const auto* script = qd::getTemplate<qd::CutSceneTemplate>(static_cast<unsigned>(cutSceneId));
    qd::CutSceneMsg message;
    if (!script || !qd::createCutSceneMsg(*script, message)) {
        logError("there is no cut scene %d; the stage ends without it", cutSceneId);
        if (qd::GameInstance* instance = battle.getGameInstance()) instance->handleFinish();
        return;
    }
    battle.views().clearAllEnemiesForEndCutScene();
    if (qd::GameAvatar* fighter = battle.getGameAvatar()) fighter->clearNonStaticGameEffects();
    endCutSceneRuns = true;
    if (stage) noteEndScene(*won, true);
    startCutScene(message);
}

void Standstill::onStopCutScene() {
    qd::DebugLog("stop cutscene");
    const bool wasRunning = runningCutScene;
    removeCutScene();
    battle.hands().conversationShown = false;
    if (Avatar* avatar = battle.views().avatarView()) avatar->setVisible(true);
    battle.showUILayer();
    Scheduler::get().setTimeScale(1);
    resumeAll();
    battle.hands().enableControl(true);
    if (qd::GameScene* scene = battle.getCurrentGameScene()) qd::emit(*scene, qd::ev::onStopCutSceneOver);
    qd::GameInstance* instance = battle.getGameInstance();
    if (!instance || !wasRunning || !endCutSceneRuns) return;
    if (qd::stageOf(*instance)) noteEndScene(*instance, false);
    instance->handleFinish();
}

void Standstill::onShowConversation() {
    battle.hands().conversationShown = true;
    const qd::GameAvatar* fighter = battle.getGameAvatar();
    if (!runningCutScene || !fighter || !fighter->isAutoFight()) return;
    runningCutScene->autoHideConversation(endCutSceneRuns ? endingLineLasts : 1);
}
