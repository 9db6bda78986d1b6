// What views, spell objects and the HUD may ask of the battle that is shown. `BattleFieldScene` answers; a test may
// put a stand-in here, for which most calls have a harmless default.
#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"
#include "world/types.h"

class AnimationObject;
class Avatar;
class BaseGameObject;
class BattleUILayer;
class Bullet;
class CutScene;
class Dummy;
class Enemy;
class LootBag;
class Partner;
struct SceneConfig;

namespace qd {
class GameInstance;
class GameScene;
class GameSpell;
class GeneralGameObject;
struct CutSceneMsg;
}  // namespace qd

struct BattleField {
    using Node = engine::Node;
    using Vec2 = engine::Vec2;

    static inline BattleField* running = nullptr;  // null outside a battle

    BattleField() { running = this; }
    BattleField(const BattleField&) = delete;
    virtual ~BattleField() {
        if (running == this) running = nullptr;  // a replay builds the new field first
    }

    // --- The layers ---
    virtual Node* sceneNode() = 0;                      // as large as the window; for what covers it
    virtual Node* battleField() = 0;                    // what the camera moves
    virtual Node* logicLayer() = 0;                     // fighters, bullets, managers
    virtual Node* underLogicLayer() = 0;                // what lies on the ground
    virtual Node* frontLayer() { return sceneNode(); }  // weather
    virtual void updateLayers() {}                      // after the field was moved
    virtual BattleUILayer* getUILayer() { return nullptr; }
    virtual void hideUILayer() {}
    virtual void showUILayer() {}

    // --- The simulation; null once it is gone ---
    virtual qd::GameInstance* getGameInstance() const = 0;
    virtual qd::GameScene* getCurrentGameScene() const = 0;

    // --- The views, null for an unknown id ---
    virtual Avatar* avatarView() { return nullptr; }
    virtual AnimationObject* getAnimationObjectById(qd::Id) { return nullptr; }
    virtual Enemy* getEnemy(qd::Id) { return nullptr; }
    virtual Enemy* createEnemy(qd::Id) { return nullptr; }  // without a parent, in no table
    virtual bool addEnemy(Enemy*) { return false; }
    virtual bool removeEnemy(qd::Id) { return false; }  // destroys its monster too
    virtual std::vector<Enemy*> getEnemiesAroundAvatar(BaseGameObject* /*centre*/, float /*distance*/) { return {}; }
    virtual BaseGameObject* getEnemyTarget() { return nullptr; }  // the decoy, else the living avatar
    virtual Partner* getPartner(qd::Id) { return nullptr; }
    virtual Partner* getPartnerWithPosForUI(int /*slot 0 … 7*/) { return nullptr; }
    Partner* getActivePartner(int n) { return getPartnerWithPosForUI(2 * getCurrentPartnerGroup() + n); }
    virtual Partner* createSinglePartner(qd::Id, int /*slot*/) { return nullptr; }
    virtual int nextBulletId() { return 0; }  // numbers bombs and stones too
    virtual bool addBullet(int /*id*/, Bullet*) { return false; }
    virtual bool removeBullet(int /*id*/) { return false; }
    virtual void setDummy(Dummy*) {}  // null: the decoy is gone
    virtual Dummy* getDummy() { return nullptr; }
    virtual void addControlObject(Node*) {}  // the pause levels reach these; not kept alive
    virtual void removeControlObject(Node*) {}

    // --- Places ---
    virtual const SceneConfig* getSceneConfig() const { return nullptr; }
    // How large something is shown at this depth: 0.7 at the lower ground line, down to 0.2.
    float getScaleInScene(float depth, float factor) const;
    static void zoomNode(Node*, float scale);          // each axis keeps its sign
    virtual float getSceneLeftX() const { return 0; }  // the window's edges in game space
    virtual float getSceneRightX() const { return 1920; }
    virtual Vec2 getMovableLeftDownPoint(float /*x*/) const { return {}; }
    virtual Vec2 getMovableRightUpPoint(float /*x*/) const { return {}; }  // x 0: no end
    virtual bool checkMovable(Vec2 /*ground point*/) const { return true; }
    virtual bool isAvatarBlock(Vec2) { return false; }
    virtual bool isEnemyBlock(qd::Id, Vec2) { return false; }

    // --- The camera ---
    virtual float getMinScreenScale() const { return 1; }
    virtual void resetSrcScale() {}  // pulses and shakes return to the field's present scale
    virtual void shakeScreen(const std::string& /*handleName*/) {}
    virtual void sceneHeartbeat() {}
    virtual void sceneHeartbeatOnce() {}
    virtual void sceneHeartbeatByXY(float, float) {}
    virtual void sceneHeartbeatByXYOnce(float, float) {}
    virtual void stopSceneHeartbeat() {}
    virtual void showSceneShade() {}
    virtual void hideSceneShade() {}

    // --- Pauses, the spotlight and cut scenes ---
    // 1 holds the enemies, 2 also the bullets, 3 also avatar and partners, 5 everything.
    virtual void setPauseLevel(int) {}
    virtual int getPauseLevel() const { return 0; }
    virtual void setGameInstancePauseLevel(int) {}
    virtual void standStill() {}  // who walks, stops; before a pause that leaves the views moving
    virtual int64_t getPauseLastTime() const { return 0; }  // ms since everything was held
    virtual void handlerMonsterPauseStatus(bool /*resume*/) {}
    // All else stands still under a dark veil until the move ends.
    virtual void handlerKing(AnimationObject*, bool /*end*/) {}
    virtual void startCutScene(const qd::CutSceneMsg&) {}
    virtual CutScene* cutScene() { return nullptr; }
    virtual void changeScene() {}
    virtual void showWin() {}  // reports the won stage

    // --- The player's hands ---
    virtual bool isEnableControl() { return true; }
    virtual void enableControl(bool) {}
    virtual void enableMove(bool) {}
    virtual Vec2 getVelocity() const { return {}; }  // of stick or keys
    virtual bool isFireKeyHeld() const { return false; }
    virtual void onStartShot() {}
    virtual void onCancelShot() {}
    virtual void onChangeWeapon() {}
    virtual void onCastSkill() {}
    virtual void onAvatarSkill(qd::GameSpell*) {}
    virtual void onAvatarTemporarySkill() {}
    virtual bool onPartenerSkill(int /*0 or 1 of the current group*/) { return false; }  // true: it started
    virtual bool getPartenerSkillState() const { return false; }                         // one is playing
    virtual void setPartenerSkillState(bool) {}
    virtual int getCurrentPartnerGroup() const { return 0; }
    virtual int getLastTimeForStatusBar() const { return 0; }              // seconds until the groups may change again
    virtual bool checkPartnerGroupStatus(int /*group*/) { return false; }  // it may take over now
};
