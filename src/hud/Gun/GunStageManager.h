#pragma once

#include "hud/Gun/AimSightUI.h"
#include "world/battle_view.h"

enum GunStageType { gunStageDefence, gunStageIntegral };
enum GunStageAttackType { gunAttackNormal, gunAttackLaser };  // the laser hits all that the sight covers

// How the gun and its hits look.
struct SwitchGunData {
    std::string attackAnimation;
    int hitSkeletonId = 0;
    std::string enemyHitAnimation;
    std::string groundHitAnimation;
};

// Runs a stage at the fixed gun. Each cue of the gun's animation is a shot at what the sight covers. Kills score, more
// in a streak; in the score mode a row of kinds, hit in their order, brings a bonus.
class GunStageManager : public Node {
 public:
    static GunStageManager* getRuningInstance();  // made at the first call
    static void destroy();
    ~GunStageManager() override;

    bool initDataAndUI(GunStageType);  // false: the stage names no gun
    void obey(const qd::GunOrder&);    // of the stage's rules
    void setReplaying() { stopped = true; }
    GunStageType getStageType() const { return stageType; }
    int getScore() const { return score; }

    void startFire() { setFiring(true); }
    void stopFire() { setFiring(false); }
    void resetCoolingTime();
    // For so many seconds, or for good with -1. One that fires by itself takes no orders meanwhile.
    void changeAttack(GunStageAttackType, const SwitchGunData&, float seconds, bool autoFire);
    void actOn(int spellIndex);

    int getRewardIndex(int kills) const;  // of the streak's three colours
    float getRewardPer(int kills) const;
    void update(float seconds) override;

 private:
    void buildGun(Node& scene);
    void followPointer(Node& scene);
    void turn(float seconds);
    void hearBattle();
    void initAllSpell();
    void readStreakTiers();
    SwitchGunData normalLook() const;
    void playGun(Str animation, bool loop = false);

    void setFiring(bool);
    void followTrigger();
    void shoot();
    std::vector<qd::Ref<qd::GeneralGameObject>> enemiesInSight() const;
    void attackOneEnemy(qd::GeneralGameObject&);
    void playAttackEffect(const qd::GeneralGameObject* enemy);  // null: on the ground
    void proShowEffect();

    void countKill(const qd::GameMonster&);
    void addScore(int points);
    void resetCombinationInfo();
    void updateCombinationInfo(int monsterTmplId);

    static inline GunStageManager* running = nullptr;
    GunStageType stageType = gunStageDefence;
    const qd::GunInstanceConfigTemplate* config = nullptr;
    Weak<SkeletonNode> gun;
    Weak<AimSightUI> aim;
    Vec2 wayToTurn;
    Listeners listeners;

    bool firing = false;
    bool triggerHeld = false;
    bool canFire = true;
    bool specialAttack = false;
    bool stopped = false;
    bool finished = false;
    GunStageAttackType attackType = gunAttackNormal;
    SwitchGunData look;
    float attackSeconds = -1;
    float attackElapsed = 0;
    int beamSkeletonId = 0;  // shown during a special attack
    std::string beamAnimation;
    Weak<Node> beam;

    int score = 0;
    int killCount = 0;
    float streakTimer = 0;
    std::vector<std::pair<int /*kills*/, float /*bonus*/>> streakTiers;
    int combinationsStarted = 0;
    std::vector<int> combination;
    int combinationIndex = 0;
};
