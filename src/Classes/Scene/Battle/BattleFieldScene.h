// The drawn side of one battle. The simulation decides; the scene keeps a view for each of its objects, scrolls the
// field, hands the player's input on, and runs pauses, cut scenes and the end of the stage.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <unordered_map>

#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/Field/DynamicArrows.h"
#include "Classes/Scene/Battle/Field/IncrementalInitializer.h"
#include "Classes/Scene/Battle/Field/StageEffects.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Scene/NextScene.h"
#include "world/battle_stage.h"

class Box;
class EnvironParticle;
class GroundEnvironEffect;
class InfiniteParallaxNode;
class Trigger;

namespace qd {
class GameSection;
struct StageEndMsg;
}  // namespace qd

class BattleFieldScene final : public Layer, public qd::BattleStage, public BattleField {
 public:
    using Node = engine::Node;
    using Vec2 = engine::Vec2;
    enum class SceneState { waiting, entering, entered, fighting };
    static constexpr int tag = 1;  // in the running scene

    static Scene* createScene(const BattleStart&);
    static BattleFieldScene* getRuningInstance() { return dynamic_cast<BattleFieldScene*>(BattleField::running); }

    explicit BattleFieldScene(const BattleStart&);
    ~BattleFieldScene() override;
    bool init() override;
    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

    const StageInfo& getStageinfo() const { return *start.stage; }
    SceneState getSceneState() const { return state; }
    qd::GameInstance* getGameInstance() const override;
    qd::GameScene* getCurrentGameScene() const override;
    qd::GameAvatar* getGameAvatar() const;
    BattleUILayer* getUILayer() override { return hud; }
    void hideUILayer() override;
    void showUILayer() override;

    // --- The field and its camera: battle_camera.cpp ---
    Node* sceneNode() override { return this; }
    Node* battleField() override;
    Node* logicLayer() override { return logic; }
    Node* underLogicLayer() override { return underLogic; }
    Node* frontLayer() override { return front; }
    void updateLayers() override;
    const SceneConfig* getSceneConfig() const override { return config; }
    qd::CameraView camera() override;
    qd::CameraMove moveCamera(qd::Point2D delta) override;
    void zoomCamera(float change);
    Vec2 getStandardPosition() const;  // where the hero belongs, in the field's space
    Vec2 getHeroOffset() const;        // from where it is, on the screen
    Vec2 getEnteringOffset() const;
    Vec2 getMovableLeftDownPoint(float x) const override;
    Vec2 getMovableRightUpPoint(float x) const override;
    float getSceneLeftX() const override;
    float getSceneRightX() const override;
    qd::Range2D visibleX() override { return {getSceneLeftX(), getSceneRightX()}; }
    qd::GameRect getCurrentRect(qd::Id avatarId) const;
    bool unboundedRight() override { return config && config->infinite; }
    bool checkMovable(Vec2) const override;
    static bool checkBlock(Vec2 p1, Size s1, Vec2 p2, Size s2);
    bool isAvatarBlock(Vec2) override;
    bool isEnemyBlock(qd::Id, Vec2) override;
    float getMinScreenScale() const override;
    void resetSrcScale() override;
    void shakeScreen(const std::string& handleName) override;
    void sceneHeartbeat() override;
    void sceneHeartbeatOnce() override;
    void sceneHeartbeatByXY(float x, float y) override;
    void sceneHeartbeatByXYOnce(float, float) override;
    void stopSceneHeartbeat() override;
    void showSceneShade() override;
    void hideSceneShade() override;
    void createOverBrand(float x, float y, const std::string& picture) override;

    // --- The fighters' views: battle_fighters.cpp ---
    void createAvatar() override;
    void createRacing() override;
    void updateAvatarSkill() override;
    void initEnteringVelocity(qd::Point2D destination) override;
    Avatar* avatarView() override { return avatar; }
    AnimationObject* getAnimationObjectById(qd::Id) override;
    qd::FighterView* view(qd::Id) override;
    void volley(qd::GameWeapon&, bool begin) override;
    void useTempWeapon(qd::GameTemporaryWeapon&) override;
    void onRangeHealAvatar(const qd::GamePosition&, float radius, float amount);

    void createPartner(float afterSeconds) override;
    Partner* createSinglePartner(qd::Id, int slot) override;
    Partner* createSinglePartner(qd::Id, const qd::GamePosition*);
    void temporaryPartner(qd::Id, bool add) override;
    Partner* getPartner(qd::Id) override;
    Partner* getPartnerWithPosForUI(int slot) override;
    Partner* getTmpPartner(qd::Id);
    void removeTmpPartner(qd::Id);
    void clearAllTmpPartner();
    int getCurrentPartnerGroup() const override { return partnerGroup; }
    void cutPartnerGroup(int group);
    int getLastTimeForStatusBar() const override;
    bool checkPartnerGroupStatus(int group) override;

    // --- Enemies and things: battle_enemies.cpp ---
    Enemy* createEnemy(qd::Id) override;
    Enemy* getEnemy(qd::Id) override;
    bool addEnemy(Enemy*) override;
    bool removeEnemy(qd::Id) override;
    std::vector<Enemy*> getEnemiesAroundAvatar(BaseGameObject* centre, float distance) override;
    BaseGameObject* getEnemyTarget() override;
    void fadeAway(qd::Id monster) override;
    void showSmoke(const qd::GamePosition&) override;
    void killAllEnemies();

    void createBullet(qd::GameBullet&, qd::GameWeapon&, qd::Point2D from, float angle) override;
    int nextBulletId() override { return ++bulletCount; }
    Bullet* getBullet(int id);
    bool addBullet(int id, Bullet*) override;
    bool removeBullet(int id) override;
    LootBag* getLootBag(int id);
    bool addLootBag(LootBag*);
    bool removeLootBag(int id);
    void setDummy(Dummy* decoy) override { dummy = decoy; }
    Dummy* getDummy() override { return dummy; }
    void createTriggers() override;
    void resetTriggers();
    void showEffect(const qd::EffectShow& show) override { effects.show(show); }
    void endEffect(qd::Id on, const std::string& name) override { effects.end(on, name); }
    void throwSpellObject(const qd::SpellObjectShow&) override;

    // --- Pauses, the spotlight, cut scenes, changes of the map: battle_pauses.cpp ---
    void setPauseLevel(int) override;
    int getPauseLevel() const override { return pauseLevel; }
    void setGameInstancePauseLevel(int) override;
    void standStill() override;
    int64_t getPauseLastTime() const override;
    void addControlObject(Node* node) override { controlObjects.push_back(node); }
    void removeControlObject(Node* node) override { std::erase(controlObjects, node); }
    void handlerAvaterPauseStatus(bool resume);
    void handlerPartnerPauseStatus(bool resume, Partner* only = nullptr);
    void handlerMonsterPauseStatus(bool resume) override;
    void handlerThrowObjectPauseStatus(bool resume);
    void handlerControlObjectPauseStatus(bool resume);
    void handlerKing(AnimationObject*, bool end) override;
    void startCutScene(const qd::CutSceneMsg&) override;
    CutScene* cutScene() override { return runningCutScene; }
    bool switchMap(int mapId);
    void changeScene() override;
    void pauseIfFighting();  // with the pause screen: the back key, a hidden window, a lost server

    // --- The end: battle_end.cpp ---
    void showWin() override;
    void sendNetStageEnd(bool won, int score, bool cancelled);  // once a run
    bool isDropBoxWaiting() const;

    // --- The player's hands: battle_controls.cpp ---
    bool isEnableControl() override { return controlEnabled; }
    void enableControl(bool) override;
    void enableMove(bool) override;
    Vec2 getVelocity() const override;
    void setTargetVelocity(Vec2);
    bool isFireKeyHeld() const override { return fireKeyHeld; }
    void onKeyPressed(int key);
    void onKeyReleased(int key);
    void onStartShot() override;
    void onCancelShot() override;
    void onChangeWeapon() override;
    void onCastSkill() override;
    void onAvatarSkill(qd::GameSpell*) override;
    void onAvatarTemporarySkill() override;
    bool onPartenerSkill(int which) override;
    bool getPartenerSkillState() const override { return partnerSkillPlays; }
    void setPartenerSkillState(bool on) override { partnerSkillPlays = on; }

    // --- What the game modes ask for: battle_modes.cpp ---
    void initNormal() override;
    void initClimb() override;
    void initDefence() override;
    void initSurvival(int baseMonsterTmplId) override;
    void initMonsterKillView(const std::string&) override;
    void initRacingScene(float distance) override;
    int getRacingPoint() override;
    void runRacingEndAction() override;
    void initChaseScene(float speed, float time, int position) override;
    void chaseBoss(int skeletonId, qd::Id target, float bossScale, float shadowScale) override;
    void initMachineGunInstance(qd::Point2D) override;
    void initMGIntegralInstance(int seconds, qd::Point2D) override;
    void gun(const qd::GunOrder&) override;
    void initEndAniEffect() override;

 private:
    static constexpr int everythingPaused = 5;  // of the scene's levels
    static constexpr int instancePaused = 6;    // of the instance's: the server's replies still arrive
    static constexpr int worldPaused = 7;       // they wait
    static constexpr int hudZ = 10000;
    static constexpr float inTheSpotlight = 900;  // a global z

    // BattleFieldScene.cpp
    bool commonInit();
    bool createController();
    bool createKingLayer();
    bool enterInstance();
    void followState(float dt);
    void enterSceneEvent();
    void endEntering(SceneState next);
    void returnToTown();
    static void sendFightHeartBeat(float);
    void stopBattleSendMessage();

    // battle_listeners.cpp
    void addCustomEventListeners();
    void listenToPauses();
    void listenToField();
    void listenToEnd();
    void onVoiceSetChanged();
    void onPause(bool withScreen);
    void onResume();
    void onRelive();
    void onCreateSpine(const qd::CreateSpineMsg&);
    void onShowSpineInWindow(const qd::ShowSpineInWindowMsg&);

    // battle_camera.cpp
    void useConfig(SceneConfig&, Size);
    void createBattleField();
    Node* createLayer(const SceneLayer&);
    void createSwitchLayer();
    void createFrontLayer();
    void createEffectAnimation();
    void initEnvironEffect();
    void placeField(Vec2);
    bool beginPulse(Action);
    void applySceneShader(Node* view);

    // battle_fighters.cpp
    void showAvatar(float x);
    void createPartnerUpdate(int slot);
    bool cutPartnerGroupStatus();
    std::vector<Ref<Partner>> partnersInBattle() const;

    // battle_enemies.cpp
    std::vector<Ref<Enemy>> allEnemies() const;  // a copy: whatever is done to one may remove others
    Enemy* createOneEnemy(Node* parent, qd::Id);
    void addEmergeEffect(Node* parent, qd::Id);
    void monsterCreated(qd::Id);
    void enemyTips();
    void removeTip(qd::Id);
    void checkTouchHurt();
    void clearAllEnemiesForEndCutScene();
    void destroyBullets();
    void onShowDropItem(const qd::DropAt&);
    Trigger* getTrigger(qd::Id);

    // battle_pauses.cpp
    void pauseAll(int instanceLevel);
    void resumeAll();
    void holdViews(int level);
    void showKingAni(AnimationObject*);
    void raiseKings(bool raised);
    void onStartSceneEndCutScene(int cutSceneId);
    void onStopCutScene();
    void removeCutScene();
    void onSwitchMap(const SwitchMapMsg&);
    void finishSwitchMap();

    // battle_end.cpp
    void onInstanceFinished(qd::GameInstance&);
    void onWinHandleEvent(qd::GameInstance&);
    void onFailHandleEvent(qd::GameInstance&);
    void showLightInSection();
    void stageFinished(bool won);
    void stopSections();
    void setSpeed(float factor);
    void onShowDropBox();
    void onOpenDropBox();
    void celebrate();
    void noNetworkWin();
    void onGuideInstanceEnd();
    void onBattleLost();
    bool stopForResult(int instanceLevel);  // false when the battle is gone
    void onStageEnd(const qd::StageEndMsg*, int instanceLevel, const Fn<Node&, const qd::StageEndMsg&>& screen);
    void onExitInstance(const LeaveRequest*);
    void onReplay(const LeaveRequest*);
    void onEnterInstance(qd::Id);
    void onSocketLost();
    void closeRun(const LeaveRequest*);

    // battle_controls.cpp
    bool listenToKeys();
    bool takesInput() const;
    void followKeys();
    void onUpdateVelocity(Vec2);
    void setPartnerSkillAnger(qd::Id partnerId, int anger);

    // battle_modes.cpp
    void enterGunStage(qd::Point2D place);
    void aimGunStage(qd::Point2D place, bool integral);
    void flashWarningArea(int id);
    void onSectionAttack(const SectionAttackMsg&);
    void runSectionAttack(const SectionAttackMsg&);
    SkeletonNode* warningNodeOf(const SectionAttackMsg&);

    const BattleStart start;
    IncrementalInitializer initializer;
    SceneState state = SceneState::waiting;
    bool waitingBegun = false;
    Vec2 enteringVelocity;
    Listeners listeners;

    // The field.
    int mapId = 0;  // -1 after a change of the area
    const SceneConfig* config = nullptr;
    Size sceneSize;
    Node* rig = nullptr;  // carries the field and takes its shakes, so that the camera goes on meanwhile
    Ref<InfiniteParallaxNode> field;
    Ref<Node> logic;
    Ref<Node> underLogic;
    Node* front = nullptr;
    Node* switchLayer = nullptr;
    Node* kingLayer = nullptr;
    BattleUILayer* hud = nullptr;
    Weak<Node> shade;
    Weak<EnvironParticle> environParticle;
    Weak<GroundEnvironEffect> groundEffect;
    std::map<int, Weak<Node>> warningAreas;
    float baseScale = 1;
    bool pulsing = false;
    Vec2 lastAvatarPosition;

    // The views.
    Weak<Node> curtain;  // until field, HUD and mode are ready
    Ref<Avatar> avatar;
    std::array<Ref<Partner>, 8> partners;
    std::map<qd::Id, Ref<Partner>> temporaryPartners;
    int partnerGroup = 0;
    int64_t lastGroupSwitch = 0;
    std::map<qd::Id, Ref<Enemy>> enemies;
    std::map<qd::Id, Weak<Sprite>> tips;
    std::map<int, Ref<Bullet>> bullets;
    int bulletCount = 0;
    std::map<int, Ref<LootBag>> lootBags;
    std::map<qd::Id, Ref<Trigger>> triggers;
    Dummy* dummy = nullptr;
    std::vector<Node*> controlObjects;
    StageEffects effects{*this};
    DynamicArrows arrows{*this};
    int64_t lastTouchHurt = 0;

    // Pauses.
    int pauseLevel = 0;
    int64_t pauseStart = 0;
    std::vector<Ref<Node>> pausedTargets;
    std::vector<Ref<AnimationObject>> kings;
    CutScene* runningCutScene = nullptr;
    int cutScenePauseLevel = 0;
    bool cutSceneKeepsControl = false;
    bool endCutSceneRuns = false;

    // The player's hands.
    bool controlEnabled = false;
    bool moveEnabled = true;
    bool fireKeyHeld = false;
    bool conversationShown = false;
    bool partnerSkillPlays = false;
    Vec2 aimVelocity;

    // The end.
    float slowMotionFactor = 0.2f;
    float slowMotionSeconds = 5;  // by the wall clock
    bool noDropBox = false;
    bool endLightAtAvatar = false;
    qd::GamePosition lastKillPosition;
    Weak<Box> dropBox;
    bool dropBoxOpened = false;
    int heartbeatCount = 0;
    bool reported = false;
    bool resultShown = false;
    bool leaving = false;
};
