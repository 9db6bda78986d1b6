#pragma once

#include <array>
#include <map>
#include <vector>

#include "engine/engine.h"
#include "world/battle_view.h"

class AnimationObject;
class Avatar;
class BaseGameObject;
class BattleField;
class Bullet;
class Dummy;
class Enemy;
class LootBag;
class Partner;
class Trigger;

namespace qd {
struct DropAt;
}

// The views of a battle, one for each object of the simulation and found by its id. Null for an unknown one.
class FieldViews {
 public:
    using Node = engine::Node;
    using Vec2 = engine::Vec2;
    template <class T>
    using Ref = engine::Ref<T>;

    explicit FieldViews(BattleField&);
    ~FieldViews();

    AnimationObject* getAnimationObjectById(qd::Id);
    qd::FighterView* view(qd::Id);

    // --- The avatar: battle_fighters.cpp ---
    Avatar* avatarView() const { return avatar; }
    void createAvatar();
    void createRacing();
    void updateAvatarSkill();
    void volley(qd::GameWeapon&, bool begin);
    void useTempWeapon(qd::GameTemporaryWeapon&);
    void onRangeHealAvatar(const qd::GamePosition&, float radius, float amount);
    void checkTouchHurt();

    // --- Its way in, with the partners ---
    void initEnteringVelocity(qd::Point2D destination);
    void startEntering();
    bool hasEntered() const;
    void stopEntering();

    // --- Partners ---
    void createPartner(float afterSeconds);
    Partner* createSinglePartner(qd::Id, int slot);
    Partner* createSinglePartner(qd::Id, const qd::GamePosition*);
    Partner* getPartner(qd::Id);
    Partner* getPartnerWithPosForUI(int slot);  // 0 … 7
    Partner* getActivePartner(int n) { return getPartnerWithPosForUI(2 * partnerGroup + n); }
    void temporaryPartner(qd::Id, bool add);
    Partner* getTmpPartner(qd::Id);
    void removeTmpPartner(qd::Id);
    void clearAllTmpPartner();
    std::vector<Ref<Partner>> ownPartners() const;
    std::vector<Ref<Partner>> allPartners() const;  // with the temporary ones
    std::vector<Ref<Partner>> partnersInBattle() const;
    int getCurrentPartnerGroup() const { return partnerGroup; }
    void cutPartnerGroup(int group);
    int getLastTimeForStatusBar() const;  // seconds until the groups may change again

    // --- Enemies: battle_enemies.cpp ---
    Enemy* createEnemy(qd::Id);  // without a parent, in no table
    Enemy* getEnemy(qd::Id);
    bool addEnemy(Enemy*);
    bool removeEnemy(qd::Id);                    // destroys its monster too
    std::vector<Ref<Enemy>> allEnemies() const;  // a copy: whatever is done to one may remove others
    std::vector<Enemy*> getEnemiesAroundAvatar(BaseGameObject* centre, float distance);
    void addEmergeEffect(Node* parent, qd::Id);
    void showSmoke(const qd::GamePosition&);
    void enemyTips();  // at the window's edges
    void fadeAway(qd::Id monster);
    void killAllEnemies();
    void clearAllEnemiesForEndCutScene();
    bool isAvatarBlock(Vec2);

    // --- Things ---
    int nextBulletId() { return ++bulletCount; }  // numbers bombs and stones too
    void createBullet(qd::GameBullet&, qd::Point2D from, float angle);
    Bullet* getBullet(int id);
    bool addBullet(int id, Bullet*);
    bool removeBullet(int id);
    void holdBullets(bool held);
    void destroyBullets();
    void onShowDropItem(const qd::DropAt&);
    void setDummy(Dummy* decoy) { dummy = decoy; }  // null: the decoy is gone
    Dummy* getDummy() { return dummy; }
    void createTriggers();
    Trigger* getTrigger(qd::Id);

    // --- Another map ---
    void leaveMap();  // only the avatar and its partners come along
    void enterMap();
    void applySceneShader();

    // --- Kept for other callers ---
    bool checkPartnerGroupStatus(int group);  // it may take over now
    BaseGameObject* getEnemyTarget();         // the decoy, else the living avatar
    bool isEnemyBlock(qd::Id, Vec2);
    LootBag* getLootBag(int id);
    bool addLootBag(LootBag*);
    bool removeLootBag(int id);
    void resetTriggers();

 private:
    void showAvatar(float x);
    void createPartnerUpdate(int slot);
    bool cutPartnerGroupStatus();
    Enemy* createOneEnemy(Node* parent, qd::Id);
    void monsterCreated(qd::Id);
    void removeTip(qd::Id);

    BattleField& battle;
    Ref<Avatar> avatar;
    Vec2 enteringVelocity;
    int64_t lastTouchHurt = 0;
    std::array<Ref<Partner>, 8> partners;
    std::map<qd::Id, Ref<Partner>> temporaryPartners;
    int partnerGroup = 0;
    int64_t lastGroupSwitch = 0;
    std::map<qd::Id, Ref<Enemy>> enemies;
    std::map<qd::Id, engine::Weak<engine::Sprite>> tips;
    std::map<int, Ref<Bullet>> bullets;
    int bulletCount = 0;
    std::map<int, Ref<LootBag>> lootBags;
    std::map<qd::Id, Ref<Trigger>> triggers;
    Dummy* dummy = nullptr;
};
