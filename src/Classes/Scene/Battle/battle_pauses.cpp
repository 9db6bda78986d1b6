// What holds the battle up: pause levels, the spotlight of a great move, cut scenes, and changes of the map.
#include <algorithm>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/CutScene/CutScene.h"
#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Object/Partner/Partner.h"
#include "Classes/Object/Shot/Bullet.h"
#include "Classes/Object/Spell/Dummy.h"
#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "Classes/Scene/Battle/Field/InfiniteParallaxNode.h"
#include "Classes/Scene/Battle/Field/Trigger.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"
#include "core/clock.h"
#include "hud/BattleUILayer.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameSpellThrowObject.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/instance/scene_messages.h"
#include "world/partner/GamePartner.h"

namespace {

// The levels add up: 1 holds the enemies, 2 the bullets as well, 3 also the avatar and the
// partners.
constexpr int enemiesPaused = 1;
constexpr int bulletsPaused = 2;
constexpr int friendsPaused = 3;
constexpr int kingSkeleton = 110008;
constexpr const char* kingAni = "KingAni";
constexpr qd::GamePosition placeOnNewMap{1000, 0, 900};

// Acts only when the fighter's state differs from the one wanted: paused equal to running means it
// must change. A null fighter, or one already as wanted, is left alone.
template <class Fighter>
void setFighterRunning(Fighter* fighter, bool running) {
    if (fighter && fighter->paused == running) running ? fighter->resume() : fighter->pause();
}

// With all that it carries: a global z is each node's own.
void setGlobalZOfAll(Node* node, float z) {
    node->setGlobalZOrder(z);
    // The rays are raised one step above the king who carries them: at z 10 the king and his other
    // children get 10, the rays and everything below them 11. A z of 0 puts all of them back to 0.
    for (const auto& child : node->getChildren())
        setGlobalZOfAll(child, z > 0 && child->getName() == kingAni ? z + 1 : z);
}

}  // namespace

// --- Pause levels ---

void BattleFieldScene::setPauseLevel(int level) {
    qd::GameInstance* instance = getGameInstance();
    // Until the last lines pauseLevel still holds the old level, and the tests here compare the
    // two. Full pause may be asked for again while it lasts; its start time and event belong to
    // the first request alone.
    if (level >= everythingPaused) {
        pause();
        // Appended, not assigned: a repeated full pause also catches actions begun since the last
        // one, and the earlier targets must stay on the list to be resumed.
        std::ranges::copy(pauseRunningActions(), std::back_inserter(pausedTargets));
        if (pauseLevel < everythingPaused) {
            pauseStart = qd::GetCurrentTime();
            if (instance) qd::emit(*instance, qd::ev::PauseTimeEvent);
        }
        handlerControlObjectPauseStatus(false);
    } else if (pauseLevel >= everythingPaused) {
        resume();
        // The list is emptied as it is handed over, so the next pause starts with a fresh one.
        resumeActions(std::exchange(pausedTargets, {}));
        if (instance) qd::emit(*instance, qd::ev::ResumeTimeEvent);
        pauseStart = 0;
        handlerControlObjectPauseStatus(true);
    }
    // holdViews compares the new level with the old one, so pauseLevel may change only after it.
    holdViews(level);
    pauseLevel = level;
    // Called with null, handlerKing adds and removes no king; it merely holds everyone but the
    // kings again, after holdViews has let them go.
    if (level == 0 && !kings.empty()) handlerKing(nullptr, true);  // the spotlight goes on holding the others
}

// From 3 to 1, friends and bullets are let go and the enemies are held again. From 0 to 0 no view
// is touched, so those held by the spotlight stay held.
void BattleFieldScene::holdViews(int level) {
    // A kind of view is held from its level on, and let go only by a level that was holding it.
    const auto changes = [&](int from) { return level >= from || pauseLevel >= from; };
    if (changes(friendsPaused)) {
        const bool held = level >= friendsPaused;
        if (avatar) held ? avatar->pauseAll() : avatar->resumeAll();
        for (const auto& view : partners)
            if (view) held ? view->pauseAll() : view->resumeAll();
        for (const auto& [id, view] : temporaryPartners) held ? view->pauseAll() : view->resumeAll();
    }
    if (changes(bulletsPaused)) {
        // Held bullets are hidden too, and shown again when they are let go.
        for (const auto& [id, view] : bullets) {
            level >= bulletsPaused ? view->pause() : view->resume();
            view->setVisible(level < bulletsPaused);
        }
    }
    if (changes(enemiesPaused))
        for (const auto& [id, view] : enemies) level >= enemiesPaused ? view->pause() : view->resume();
}

void BattleFieldScene::setGameInstancePauseLevel(int level) {
    // This level belongs to the game world, apart from the views' pauseLevel; the two can differ,
    // as they do in a cut scene. It is passed on as one byte, so it has to lie within 0 to 255.
    if (qd::GameInstance* instance = getGameInstance()) instance->setPauseLevel(static_cast<uint8_t>(level));
    if (level == 0) followKeys();  // who was made to stand still goes on
}

// A pauseStart of 0 means that no full pause is on. A pause begun at 5000 gives 2500 at 7500.
int64_t BattleFieldScene::getPauseLastTime() const { return pauseStart ? qd::GetCurrentTime() - pauseStart : 0; }

// The views always get the full pause; the caller chooses only how far the world is held.
void BattleFieldScene::pauseAll(int instanceLevel) {
    setPauseLevel(everythingPaused);
    setGameInstancePauseLevel(instanceLevel);
}

// As far as a running cut scene allows.
void BattleFieldScene::resumeAll() {
    // During a cut scene that took control away, the world stays paused while the views run at
    // level 0. If the player kept control, the world runs and the views return to the level the
    // cut scene asked for.
    setGameInstancePauseLevel(runningCutScene && !cutSceneKeepsControl ? worldPaused : 0);
    setPauseLevel(runningCutScene ? cutScenePauseLevel : 0);
    // The call inside setGameInstancePauseLevel came before the views were let go, so the keys are
    // read once more.
    followKeys();
}

// A match against another player goes on.
void BattleFieldScene::pauseIfFighting() {
    constexpr int match = 6;
    const qd::GameInstance* instance = getGameInstance();
    if (instance && instance->getInstanceLogicType() == match) return;
    // Nothing is raised unless the instance is running and neither the views nor the world are
    // already held. isFighting also guards the use of instance in the next line.
    const bool isFighting = instance && instance->getState() == qd::INSTANCE_RUNNING;
    if (isFighting && pauseLevel < everythingPaused && instance->getPauseLevel() < worldPaused) raise(ev::Pause, true);
}

// --- One kind at a time, view and fighter together ---

void BattleFieldScene::handlerAvaterPauseStatus(bool resume) {
    if (!avatar || !avatar->isActive()) return;
    resume ? avatar->resume() : avatar->pause();
    setFighterRunning(getGameAvatar(), resume);
}

// With a partner given, only that one changes; handlerKing uses this to free a king after holding
// all the others. Slots in partners may be empty.
void BattleFieldScene::handlerPartnerPauseStatus(bool resume, Partner* only) {
    const auto set = [resume](Partner* view) {
        resume ? view->resumeAll() : view->pauseAll();
        setFighterRunning(view->getGamePartner(), resume);
    };
    if (only) return set(only);
    for (const auto& view : partners)
        if (view) set(view);
    for (const auto& [id, view] : temporaryPartners) set(view);
}

void BattleFieldScene::handlerMonsterPauseStatus(bool resume) {
    for (const auto& view : allEnemies()) {
        resume ? view->resume() : view->pause();
        setFighterRunning(view->getGameMonster(), resume);
    }
}

void BattleFieldScene::handlerThrowObjectPauseStatus(bool resume) {
    if (qd::GameScene* scene = getCurrentGameScene())
        resume ? scene->resumeSpellThrowObject() : scene->pauseSpellThrowObject();
}

void BattleFieldScene::handlerControlObjectPauseStatus(bool resume) {
    // Walks over a copy, so the list itself may change while its objects are paused or resumed.
    for (Node* object : std::vector(controlObjects)) resume ? object->resume() : object->pause();
}

// --- The spotlight ---

void BattleFieldScene::handlerKing(AnimationObject* object, bool end) {
    // Erasing first keeps a king from being listed twice when he starts a second great move.
    // Ending the move of someone who isn't a king does nothing, but a null object passes on and
    // applies the present state again.
    const bool wasKing = std::erase(kings, object) > 0;
    if (end && object && !wasKing) return;
    // He is off the list by now, so raiseKings won't reach him; his z is put back here.
    if (end && wasKing) setGlobalZOfAll(object, 0);
    if (!end) kings.emplace_back(object);

    const bool isOver = kings.empty();
    // Under a full pause nobody is let go or held here; setPauseLevel(0) catches up later if kings
    // are left. Enemies go on only if the pause level doesn't hold them either: at level 1 they
    // stay held when the last king is done.
    if (pauseLevel < everythingPaused) {
        handlerMonsterPauseStatus(isOver && pauseLevel < enemiesPaused);
        handlerAvaterPauseStatus(isOver);
        handlerPartnerPauseStatus(isOver);
        handlerThrowObjectPauseStatus(isOver);
        handlerControlObjectPauseStatus(isOver);
        // Everyone was held above, kings included, so each king is now let go again.
        for (AnimationObject* king : kings) {
            if (king == avatar.get()) handlerAvaterPauseStatus(true);
            if (auto* partner = dynamic_cast<Partner*>(king)) handlerPartnerPauseStatus(true, partner);
        }
    }
    // The rays must hang on the king before raiseKings walks through his children, or they would
    // miss their z.
    if (!end) showKingAni(object);
    raiseKings(!isOver);
    kingLayer->setVisible(!isOver);
    if (isOver) followKeys();
}

void BattleFieldScene::showKingAni(AnimationObject* king) {
    // The name is what setGlobalZOfAll looks for to lift the rays above their king.
    if (Node* rays = playOnce(king, kingSkeleton, "stand", king->getBoneNodePosition("attachKingPoint")))
        rays->setName(kingAni);
}

// Over the veil, with the buttons that may answer; or back under whatever screen is about to open.
void BattleFieldScene::raiseKings(bool raised) {
    for (const auto& king : kings) setGlobalZOfAll(king, raised ? inTheSpotlight : 0);
    hud->setDownLeftAndRightUIGlobalZorder(raised && !kings.empty());
}

// --- Cut scenes ---

void BattleFieldScene::startCutScene(const qd::CutSceneMsg& message) {
    // A cut scene may begin before the fight does. The avatar's way in is then broken off, so it
    // doesn't walk on during the scene.
    if (state != SceneState::fighting) {
        if (avatar) avatar->clearTargetPosition();
        if (avatar) avatar->setVelocity({});
        state = SceneState::entered;
    }
    while (!kings.empty()) handlerKing(Ref(kings.back()), true);
    if (avatar) avatar->setVisible(!message.hideAvatar);
    cutSceneKeepsControl = message.isControl;
    // Kept for resumeAll, which returns to this level if a pause comes and goes during the cut
    // scene.
    cutScenePauseLevel = message.isControl ? message.pauseLevel : 0;
    enableControl(message.isControl);
    hud->setVisible(message.isControl);
    if (!message.isControl) standStill();
    if (message.isControl) setPauseLevel(message.pauseLevel);

    removeCutScene();
    runningCutScene = CutScene::create(message.steps, message.durationMs, false, -128);
    runningCutScene->setContentSize(sceneSize);
    runningCutScene->setAnchorPoint({0, 0});
    runningCutScene->setControlState(message.isControl);
    addChild(runningCutScene, hudZ + 1);
    // Without control the world stops, but the scene itself isn't paused, so the cut scene can
    // play.
    setGameInstancePauseLevel(message.isControl ? 0 : worldPaused);
}

// Their fighters are about to be paused; the legs would run on.
void BattleFieldScene::standStill() {
    // Relies on the order of the enumeration: the states from SLOW_WALK to RUN count as moving.
    // Without an avatar the state is NONE.
    const qd::AvatarState now = avatar ? avatar->getAvatarState() : qd::AVATARSTATE_NONE;
    if (now >= qd::AVATARSTATE_SLOW_WALK && now <= qd::AVATARSTATE_RUN) avatar->stand();
    for (const auto& view : partnersInBattle())
        if (view->getPartnerState() == qd::PARTNERSTATE_WALK) view->stand();
}

void BattleFieldScene::removeCutScene() {
    // The member is cleared before anything is torn down, while the local reference keeps the cut
    // scene alive until it has left its parent.
    const Ref<CutScene> over = std::exchange(runningCutScene, nullptr);
    if (!over) return;
    over->destroy();
    over->removeFromParent();
}

void BattleFieldScene::onStartSceneEndCutScene(int cutSceneId) {
    const auto* script = qd::getTemplate<qd::CutSceneTemplate>(static_cast<unsigned>(cutSceneId));
    qd::CutSceneMsg message;
    // Without a usable script the stage finishes at once, since no cut scene would come to an end
    // and finish it.
    if (!script || !qd::createCutSceneMsg(*script, message)) {
        logError("there is no cut scene %d; the stage ends without it", cutSceneId);
        if (qd::GameInstance* instance = getGameInstance()) instance->handleFinish();
        return;
    }
    clearAllEnemiesForEndCutScene();
    // Tells onStopCutScene that the stage is to finish after this cut scene.
    endCutSceneRuns = true;
    startCutScene(message);
}

void BattleFieldScene::onStopCutScene() {
    qd::DebugLog("stop cutscene");
    // Read before removeCutScene clears the pointer: a stop with no cut scene running must not
    // finish the stage.
    const bool wasRunning = runningCutScene;
    removeCutScene();
    conversationShown = false;
    if (avatar) avatar->setVisible(true);
    showUILayer();
    Scheduler::get().setTimeScale(1);
    // Comes after the removal, because resumeAll would otherwise go back to the cut scene's own
    // pause levels.
    resumeAll();
    enableControl(true);
    if (qd::GameScene* scene = getCurrentGameScene()) qd::emit(*scene, qd::ev::onStopCutSceneOver);
    if (qd::GameInstance* instance = getGameInstance(); instance && wasRunning && endCutSceneRuns)
        instance->handleFinish();
}

// --- Another map, behind a curtain ---

void BattleFieldScene::onSwitchMap(const SwitchMapMsg& request) {
    const auto drawCurtain = [this, request] {
        const Size window = Director::get().getWindowSize();
        SkeletonNode* curtain = createSkeleton(request.curtainId);
        const TrackEntry* playing = curtain ? curtain->setAnimation(0, request.animation, false) : nullptr;
        // If the curtain or its animation is missing, the map isn't switched either.
        if (!playing) return;
        curtain->setPosition(window.width / 2, window.height / 2);
        switchLayer->addChild(curtain);
        switchLayer->setVisible(true);
        switchMap(request.mapId);
        const auto lift = [this] { switchLayer->setVisible(false); };
        // Started after switchMap has paused the running actions, so the curtain's own isn't held.
        // An animation of 2 seconds lifts the curtain after 2.1.
        curtain->runAction(sequence(delay(playing->endTime + 0.1f), call(lift), removeSelf()));
    };
    delayDo(this, drawCurtain, 1, "20150213");
}

bool BattleFieldScene::switchMap(int id) {
    const auto map = start.stage->scenes.find(id);
    // An unknown map is refused before anything is changed.
    if (map == start.stage->scenes.end()) return false;
    mapId = id;
    useConfig(map->second, {map->second.width, map->second.height});

    for (const auto& view : allEnemies()) view->destroy();
    destroyBullets();
    if (Dummy* decoy = std::exchange(dummy, nullptr)) decoy->dispear();
    for (const auto& view : partnersInBattle()) view->clearAniEffects();
    avatar->clearAniEffects();
    clearAllTmpPartner();
    triggers.clear();
    // Avatar and partners move on to the new map, so they are taken out without cleanup before
    // removeAllChildren clears the rest.
    avatar->removeFromParentAndCleanup(false);
    for (const auto& view : partners)
        if (view) view->removeFromParentAndCleanup(false);
    logic->removeAllChildren();
    underLogic->removeAllChildren();

    enableControl(false);
    pauseAll(worldPaused);
    delayDo(
        this, [this] { finishSwitchMap(); }, 0.1f);  // begun after the pause, it isn't held by it
    return true;
}

// Second half of switchMap. The old field goes with both of its layers, hence the null pointers;
// createBattleField builds from the configuration that switchMap chose, and only then can the
// fighters be put back.
void BattleFieldScene::finishSwitchMap() {
    field->removeFromParent();
    logic = underLogic = nullptr;
    createBattleField();
    createTriggers();
    avatar->setAvatarState(qd::AVATARSTATE_MAP_SWITCH);
    avatar->setGamePosition(placeOnNewMap);
    logic->addChild(avatar);
    applySceneShader(avatar);
    avatar->resetFireWords();
    for (const auto& view : partners) {
        if (!view) continue;
        view->setGamePosition(placeOnNewMap);
        logic->addChild(view);
        applySceneShader(view);
    }
    lastAvatarPosition = avatar->getPosition();
    resumeAll();
    enableControl(true);
}

// The scenery changes around the fighters, once a battle.
void BattleFieldScene::changeScene() {
    // Raised even if the scenery then stays as it is. A mapId of -1 marks the change as done.
    raise(ev::ChangeBattleFieldScene, avatar->getGamePosition3D());
    qd::GameScene* scene = getCurrentGameScene();
    if (start.stage->switchScenes.empty() || mapId == -1 || !scene) return;
    mapId = -1;
    SceneConfig& area = start.stage->switchScenes.begin()->second;
    useConfig(area, {area.width, area.height});

    // Read before the old field goes, so the new one can be put in the same place.
    const Vec2 place = field->getPosition();
    // Unlike finishSwitchMap, this keeps both layers with the fighters in them: they are detached
    // without cleanup before the field is removed.
    logic->removeFromParentAndCleanup(false);
    underLogic->removeFromParentAndCleanup(false);
    field->removeFromParent();
    scene->switchArea();
    createBattleField();
    placeField(place);
    applySceneShader(avatar);
    for (const auto& view : partners)
        if (view) applySceneShader(view);
}
