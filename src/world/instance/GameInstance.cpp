#include "world/instance/GameInstance.h"

#include <algorithm>

#include "Classes/Template/InstanceTemplate.h"
#include "account/GameAccount.h"
#include "core/Platform.h"
#include "core/clock.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameBullet.h"
#include "world/combat/GameSpellThrowObject.h"
#include "world/events.h"
#include "world/instance/GameScene.h"
#include "world/monster/BeTree.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"
#include "world/strategies.h"

namespace qd {

namespace {

constexpr int playerCamp = 1;
constexpr int64_t localHeartbeatInterval = 5000;  // ms

constexpr int pausesInstance = 6;
constexpr int pausesMessages = 7;

// The groups of a scene, each standing still above a pause level.
struct PauseGroup {
    int above;
    void (GameScene::*pause)();
    void (GameScene::*resume)();
};

constexpr PauseGroup pauseGroups[] = {
    {4, &GameScene::pauseSections, &GameScene::resumeSections},
    {3, &GameScene::pauseAvatar, &GameScene::resumeAvatar},
    {2, &GameScene::pausePartner, &GameScene::resumePartner},
    {1, &GameScene::pauseSpellThrowObject, &GameScene::resumeSpellThrowObject},
    {1, &GameScene::pauseBullet, &GameScene::resumeBullet},
    {0, &GameScene::pauseMonster, &GameScene::resumeMonster},
};

}  // namespace

Ref<GameInstance> GameInstance::create(Id id, uint32_t instanceTmplId, uint32_t stageTmplId, GameAvatar* avatar) {
    const auto* stage = qd::getTemplate<StageTemplate>(stageTmplId);
    const auto* tmpl = qd::getTemplate<InstanceTemplate>(instanceTmplId);
    if (!avatar || !stage || !tmpl) {
        ErrorLog("stage %u can't start: %s", stageTmplId, !avatar ? "no avatar" : !stage ? "no stage" : "no instance");
        return nullptr;
    }
    const auto* logic = getStrategy<InstanceLogic>(tmpl->logicType);
    if (!logic) {
        ErrorLog("template/tpl_instance/%u.json: no mode is named \"%s\"; stage %u is refused", instanceTmplId,
                 tmpl->logicType.c_str(), stageTmplId);
        return nullptr;
    }
    auto instance = Ref<GameInstance>::adopt(new GameInstance(id, tmpl, stage, logic, avatar));
    instance->setEventContainer(Platform::getInstance()->createEventContainer());
    return instance;
}

GameInstance::GameInstance(Id id, const InstanceTemplate* tmpl, const StageTemplate* stage, const InstanceLogic* logic,
                           GameAvatar* avatar)
    : GameObject(id), tmpl(tmpl), stageTemplate(stage), logic(logic), avatar(avatar) {
    avatar->setCurrentWeapon(avatar->getPrivateWeapon(), true, true);
}

GameInstance::~GameInstance() { onClean(); }

void GameInstance::onClean() {
    if (std::exchange(messagesPaused, false)) GameWorld::getInstance()->resumeMessage();
    unwatchAll();
    currentScene = nullptr;
    avatar = nullptr;
    clearGameScenes();
    clearGameInstanceObjectives();
    clearGameInstanceMileStones();
    clearGameInstanceFails();
    clearGameInstanceStarEvaluations();
    clearGameAvatars();
    clearGamePartners();
    fleeList.clear();
}

// Life.

void GameInstance::init() {
    for (const auto& scene : getGameSceneList()) {
        if (scene->getSceneTemplateId() != tmpl->startSceneId) continue;
        currentScene = scene;
        break;
    }
    if (!currentScene) ErrorLog("can not found game scene %d", tmpl->startSceneId);
    watchEvents();
    logic->onInit(avatar, this);
}

void GameInstance::watchEvents() {
    watchTarget(this, ev::ObjectiveFinished, [this](GameInstanceObjective& o) { onInstanceObjectiveFinished(o); });
    watchTarget(this, ev::UpdateGeneralGameObjectPosition, [this](IdPosition& moved) {
        if (this->avatar && moved.id == this->avatar->getId()) logic->updateAtatarPoition(this->avatar, this);
    });
    watchTarget(this, ev::UpdateAvatarForPartnerFollowPosition,
                [this](GameAvatar& avatar) { logic->onAvatarForPartnerFollowPos(&avatar, this); });
    watchTarget(this, ev::spawnMonster, [this](GameMonster& monster) {
        if (!isOver()) logic->onSpawnMonster(this, &monster);
    });
    watchTarget(this, ev::MileStoneFinished, [this](GameInstanceMileStone& m) { onInstanceMileStoneFinished(m); });
    watchTarget(this, ev::ResultFail, [this](GameInstanceFail& fail) { onResultFail(fail); });
    watchTarget(this, ev::MonsterCreated, [this](MonsterMade& made) { onMonsterCreated(made.monsterId); });
    watchTarget(this, ev::MonsterDie, [this](GameMonster& monster) { onMonsterDie(monster); });
}

void GameInstance::enterInstance(GameAvatar* avatar) {
    Ref<GameInstance> keep(this);
    for (const auto& milestone : getGameInstanceMileStoneList()) milestone->init();
    for (const auto& star : getGameInstanceStarEvaluationList()) star->init();
    for (const auto& fail : getGameInstanceFailList()) fail->init();
    state = INSTANCE_RUNNING;
    addGameAvatar(avatar);
    avatar->camp = playerCamp;
    if (currentScene) {
        avatar->setGamePosition({0, 0, float(tmpl->startY)});
        currentScene->enterScene(avatar);
    }
    enterPartners(avatar);
    emit(*this, ev::enterInstancePartnerInfoEvent);
    onEnter(avatar);
}

void GameInstance::enterPartners(GameAvatar* avatar) {
    auto* account = avatar->getOwner();
    if (!account) return;
    const auto chosen = account->getSelectedPartners();
    std::vector<Ref<GamePartner>> partners(chosen.begin(), chosen.end());
    for (const auto& partner : account->getTemporaryPartners()) partners.push_back(partner);

    for (const auto& partner : partners) {
        if (partner->formationRole == PARTNER_BATTLESTATE_NONE) continue;
        addGamePartner(partner);
        partner->camp = playerCamp;
        partner->addFavorite(avatar, avatar->getMyFavorite());
        avatar->addFavorite(partner, partner->getMyFavorite());
        for (const auto& other : partners)
            if (other != partner) partner->addFavorite(other, other->getMyFavorite());
        if (currentScene) currentScene->enterScene(partner);
        onEnter(partner);
    }
}

bool GameInstance::exitInstance(GameAvatar* avatar) {
    Ref<GameInstance> keep(this);
    if (!onExit(avatar)) return true;
    if (currentScene) {
        currentScene->exitSceneGameBullet();
        currentScene->exitScene(avatar);
    }
    removeGameAvatar(avatar->getId());
    avatar->clearNonStaticGameEffects();

    bool allLeft = true;
    for (const auto& partner : getGamePartnerList()) {
        if (onExit(partner)) {
            if (currentScene) currentScene->exitScene(partner);
            removeGamePartner(partner->getId());
        } else {
            allLeft = false;
        }
        partner->clearNonStaticGameEffects();
    }
    if (allLeft) onDestroy();
    return allLeft;
}

void GameInstance::update(uint64_t ms) {
    if (paused) return;
    Ref<GameInstance> keep(this);
    if (state == INSTANCE_RUNNING) passTime += ms;
    updateFleeTimer();
    updateCountdown(ms);
    if (state != INSTANCE_CREATED && currentScene) {
        bt::increaseGameTime(float(ms) / 1000);
        currentScene->update(ms);
    }
    const int64_t now = GetCurrentTime();
    if (now - lastLocalHeartbeat > localHeartbeatInterval) {
        lastLocalHeartbeat = now;
        emit(*this, ev::LocalHeartbeat);
    }
    if (!isOver()) emit(*this, ev::getCurrentScreenRect, *this);
}

void GameInstance::startSurvivleInstance(int64_t seconds) {
    countdown = Countdown::SURVIVAL;
    countdownRemaining = seconds * 1000;
    countdownRunning = false;
}

void GameInstance::startTimeLimitInstance(int64_t seconds) {
    countdown = Countdown::TIME_LIMIT;
    countdownRemaining = seconds * 1000;
    countdownRunning = false;
}

void GameInstance::stopCountdown() {
    countdown = Countdown::NONE;
    countdownRunning = false;
    countdownRemaining = 0;
}

void GameInstance::updateCountdown(uint64_t ms) {
    if (countdown == Countdown::NONE || !countdownRunning || isOver()) return;
    countdownRemaining -= int64_t(ms);
    if (countdownRemaining > 0) return;
    if (countdown == Countdown::SURVIVAL) return void(finish(INSTANCE_WON));
    emit(*this, ev::InstanceTimeOverFailEvent);
    finish(INSTANCE_LOST);
}

bool GameInstance::finish(InstanceState result) {
    if (state != INSTANCE_RUNNING) return false;
    Ref<GameInstance> keep(this);
    state = result;
    if (result == INSTANCE_WON && avatar) avatar->autoCollectInstanceAllDropItem();  // the report tells of it
    emit(*this, ev::InstanceDecided, *this);
    const bool showing = result == INSTANCE_WON    ? runSceneEndCutScene()
                         : result == INSTANCE_LOST ? logic->showFailedAnimation(this)
                                                   : false;
    if (!showing) handleFinish();
    return true;
}

bool GameInstance::runSceneEndCutScene() {
    const AnyValue& cutScene = getLogicParam("SceneEndCutSceneId");
    if (cutScene.valueType() != value_t::Int) return false;
    emit(*this, ev::StartSceneEndCutScene, cutScene.getIntValue());
    return true;
}

void GameInstance::handleFinish() {
    Ref<GameInstance> keep(this);
    onFinished();
    emit(*this, ev::InstanceFinished, *this);
}

void GameInstance::setPauseLevel(int level) {
    auto* world = GameWorld::getInstance();
    if (level >= pausesMessages && !messagesPaused) world->pauseMessage();
    if (level < pausesMessages && messagesPaused) world->resumeMessage();
    messagesPaused = level >= pausesMessages;
    paused = level >= pausesInstance;
    pause(level);
    resume(level);
    pauseLevel = level;
}

void GameInstance::pause(int level) {
    for (const auto& scene : getGameSceneList())
        for (const PauseGroup& group : pauseGroups)
            if (level > group.above) (*scene.*group.pause)();
}

void GameInstance::resume(int level) {
    for (const auto& scene : getGameSceneList())
        for (const PauseGroup& group : pauseGroups)
            if (level <= group.above && pauseLevel > group.above) (*scene.*group.resume)();
}

float GameInstance::getSceneWidth() const { return currentScene ? currentScene->getWidth() : 0; }
float GameInstance::getSceneHeight() const { return currentScene ? currentScene->getHeight() : 0; }

const AnyValue& GameInstance::getLogicParam(const std::string& name) const { return paramOf(tmpl->params, name); }

int GameInstance::getLogicParam(const char* name, int otherwise) const {
    const AnyValue& value = getLogicParam(name);
    return value.isNull() ? otherwise : value.getIntValue();
}

const AnyValue& GameInstance::getLogicCacheParam(const std::string& name) const {
    const auto found = logicCache.find(name);
    return found == logicCache.end() ? AnyValue::Null : found->second;
}

// Passed on to the game mode.

void GameInstance::onEnter(GameAvatar* avatar) {
    avatar->initFightData();
    logic->onAvatarEnter(avatar, this);
}

bool GameInstance::onExit(GameAvatar* avatar) {
    avatar->clearNonStaticGameEffects();
    avatar->clearFightBaseData();
    return logic->onAvatarExit(avatar, this);
}

void GameInstance::onEnter(GamePartner* partner) {
    partner->initChipGroupEffect();
    logic->onPartnerEnter(partner, this);
}

bool GameInstance::onExit(GamePartner* partner) {
    partner->clearFightBaseData();
    return logic->onPartnerExit(partner, this);
}

void GameInstance::onFinished() { logic->onFinished(avatar, this); }
void GameInstance::onDestroy() { logic->onDestroy(avatar, this); }
void GameInstance::onStartShot() { logic->onStartShot(this); }
void GameInstance::onCancelShot() { logic->onCancelShot(this); }
void GameInstance::onMoveCamera(float seconds) { logic->onMoveCamera(this, seconds); }
void GameInstance::onWinHandle() { logic->onWinHandle(this); }
void GameInstance::onFailHandle() { logic->onFailHandle(this); }
void GameInstance::cleared() { logic->onCleared(this); }
void GameInstance::timeEnd() { logic->onInstanceTimeEnd(this); }
void GameInstance::avatarDie() { logic->onAvatarDie(avatar, this); }
void GameInstance::avatarRevive() { logic->onAvatarRevive(avatar, this); }
bool GameInstance::canRevive() { return logic->canRevive(avatar, this); }
bool GameInstance::sectionFinished(uint16_t sectionId) { return logic->onSectionFinished(sectionId, this); }
int GameInstance::getInstanceLogicType() const { return logic->getInstanceLogicType(); }

// Conditions.

void GameInstance::activeInstanceObjective(int step) {
    auto* objective = findGameInstanceObjective(step);
    if (!objective || !objective->init()) return;
    DebugLog("send InstanceObjectiveActived event %llu", (unsigned long long)objective->getId());
    emit(*this, ev::InstanceObjectiveActived, *objective);
}

void GameInstance::onInstanceObjectiveFinished(GameInstanceObjective& objective) {
    if (objective.getOwnerInstance() != this || !objective.isActive()) return;
    DebugLog("send InstanceObjectiveFinished event %llu", (unsigned long long)objective.getId());
    emit(*this, ev::InstanceObjectiveFinished, objective);
}

void GameInstance::onInstanceMileStoneFinished(GameInstanceMileStone& milestone) {
    if (milestone.getOwnerInstance() == this) checkMilestoneFinish();
}

void GameInstance::checkMilestoneFinish() {
    const auto isOpen = [](GameInstanceMileStone* milestone) { return !milestone->isFinished(); };
    if (getGameInstanceMileStoneList(isOpen).empty()) logic->onMilestoneEnd(this);
}

void GameInstance::onResultFail(GameInstanceFail& fail) {
    if (fail.getOwnerInstance() == this) checkResultFail(&fail);
}

void GameInstance::checkResultFail(GameInstanceFail* fail) {
    const auto isOpenInGroup = [fail](GameInstanceFail* other) {
        return !other->isFinished() && other->getGroupId() == fail->getGroupId();
    };
    if (getGameInstanceFailList(isOpenInGroup).empty()) logic->onInstanceFail(this);
}

int GameInstance::getStarEvaluationFinishCount() const {
    int count = 0;
    forEachGameInstanceStarEvaluation([&](GameInstanceStarEvaluation* star) { count += star->isFinished(); });
    return count;
}

}  // namespace qd
