// What the battle's rules ask of the scene that shows it. Every default is the answer
// of a battle that nobody watches, so rules may call it at any time while one runs.
#pragma once

#include <functional>
#include <string>

#include "world/types.h"

namespace qd {

class GameBullet;
class GameTemporaryWeapon;
class GameWeapon;

// A fighter on the screen. Asked for at each use, never kept.
struct FighterView {
    virtual ~FighterView() = default;
    virtual bool play(const std::string& group, bool loop = false, int track = 0) = 0;  // false: no such group
    virtual void queue(const std::string& animation) = 0;  // once, after the one that plays
    virtual void setVisible(bool visible) = 0;             // body, hp bar, icons
    virtual void setUpdating(bool updating) = 0;
    virtual Point2D bone(const std::string& name) = 0;  // offset from the feet
};

struct CameraView {
    Point2D avatarDelta, mapScale{1, 1}, heroOffset, aimVelocity;
    float joystickRadius = 0, joystickNow = 0;
    bool steerable = true;
};

struct CameraMove {
    Point2D moved;
    Point2D aim;  // for "SetAimPosEvent"
};

struct GunOrder {
    enum What { startFire, stopFire, resetCoolingTime, changeAttack } what = startFire;
    int attackType = 0, effectResId = 0, laserResId = 0;
    std::string attack, hitEnemy, hitGround, laser;
    float seconds = -1;
    bool announce = false;
};

// A skeleton that a rule shows. Without a loop it is gone after its start.
struct EffectShow {
    int resId = 0;
    std::string start, loop, end;
    Id on = 0;               // the fighter it stands on, or 0 and a place
    std::string name, bone;  // the name is for endEffect
    GamePosition at;
    Point2D offset;
    int order = 0;  // before or behind what stands at the same depth
    float scale = 1, timeScale = 1, delay = 0;
    bool under = false, mirrored = false, whileSteering = false;
    bool inPerspective = false;        // smaller with the depth, as fighters are
    std::function<void()> onEvent;     // the skeleton's own event
    std::function<void()> onComplete;  // end of the start or of each loop
};

struct SpellObjectShow {
    enum What { fireRain, floatBomb, toadExplosion, gourd, randomStone } what = fireRain;
    int resId = 0, warningResId = 0;
    Id actionId = 0, targetId = 0;
    GamePosition at;
    std::string enter, loop, end, warning;
    float radius = 0, scale = 1, height = 0, angle = 0, speed = 0, seconds = 0, warningScale = 1;
};

class BattleView {
    static inline BattleView* current = nullptr;

 public:
    static BattleView* running() { return current; }

    BattleView() { current = this; }
    BattleView(const BattleView&) = delete;
    virtual ~BattleView() {
        if (current == this) current = nullptr;  // a replay builds the new one first
    }

    // Set-up, called by the game modes.
    virtual void createTriggers() {}
    virtual void createAvatar() {}
    virtual void createRacing() {}
    virtual void updateAvatarSkill() {}
    virtual void createPartner(float /*after seconds; below 0 cancels*/) {}
    virtual void initEnteringVelocity(Point2D) {}
    virtual void initNormal() {}
    virtual void initClimb() {}
    virtual void initDefence() {}
    virtual void initEndAniEffect() {}
    virtual void initSurvival(int /*baseMonsterTmplId*/) {}
    virtual void initMonsterKillView(const std::string&) {}
    virtual void initRacingScene(float /*distance*/) {}
    virtual void initChaseScene(float /*speed*/, float /*time*/, int /*position*/) {}
    virtual void initMachineGunInstance(Point2D) {}
    virtual void initMGIntegralInstance(int /*seconds*/, Point2D) {}
    virtual void createOverBrand(float, float, const std::string&) {}

    // Play.
    virtual FighterView* view(Id) { return nullptr; }
    virtual Range2D visibleX() { return {}; }  // {0, 0}: take the whole scene
    virtual CameraView camera() { return {}; }
    virtual CameraMove moveCamera(Point2D) { return {}; }
    virtual bool isEnableControl() { return true; }
    virtual void enableControl(bool) {}
    virtual void createBullet(GameBullet&, GameWeapon&, Point2D /*from*/, float /*angle*/) {}  // sets it active
    virtual void volley(GameWeapon&, bool /*begin: fire words; end: field pulse*/) {}
    virtual void useTempWeapon(GameTemporaryWeapon&) {}
    virtual void gun(const GunOrder&) {}
    virtual void showEffect(const EffectShow&) {}
    virtual void endEffect(Id /*on*/, const std::string& /*name*/) {}
    virtual void showSmoke(const GamePosition&) {}  // the puff in which monsters emerge
    virtual void fadeAway(Id /*monster*/) {}        // in place of its death: still for a second, gone in another
    virtual void throwSpellObject(const SpellObjectShow&) {}
    virtual void temporaryPartner(Id, bool /*add or remove*/) {}

    // The end of a run.
    virtual void chaseBoss(int, Id /*target*/, float /*bossScale*/, float /*shadowScale*/) {
    }  // ends with "chaseHandleFinish"
    virtual bool unboundedRight() { return false; }
    virtual int getRacingPoint() { return 0; }
    virtual void runRacingEndAction() {}
    virtual void showWin() {}
};

}  // namespace qd
