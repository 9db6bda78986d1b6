// One gun: a record of the player's account (rank, level, star) and what the avatar holds
// and fires. A shot is asked for by the view, or its stand-in, when the animation fires.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "account/GameCollectBridge.h"
#include "core/WeaponData.h"
#include "core/attribute_map.h"
#include "core/event.h"
#include "world/fighter/GeneralGameObject.h"

namespace qd {

struct WeaponStep;
class GameAccount;
class GameAvatar;
struct ShootSection;
struct WeaponRankInfo;
struct WeaponRankTemplate;
struct WeaponTemplate;
struct WeaponTypeTemplate;

// All but the last also name the animations.
enum WeaponState {
    WEAPON_ATTACK = 0,
    WEAPON_CLOSE = 1,
    WEAPON_PREPARE = 2,
    WEAPON_RELOAD = 3,
    WEAPON_STAND = 4,
    WEAPON_WOUND = 5,
    WEAPON_AIM = 6,
    WEAPON_NONE = 7,
};

enum WeaponType {
    WEAPON_PISTOL = 1,
    WEAPON_MINI_SMG,
    WEAPON_SHOTGUN,
    WEAPON_ASSAULT_RIFLE,
    WEAPON_SNIPER_RIFLE,
    WEAPON_TWO_GUNS,
    WEAPON_MACHINE_GUN = 8,
    WEAPON_ROCKET_LAUNCHER,
    WEAPON_BOW,
};

constexpr int SHOOT_TYPE_SINGLE = 1;  // one shot a press
constexpr int SHOOT_TYPE_AIM = 3;     // held to aim, fires when released

// Phase of the announcements round a step of firing, and a result that is not 0.
constexpr int STEP_BEFORE = 0;
constexpr int STEP_AFTER = 2;
constexpr int RESULT_NO_BULLETS = 12;

struct WeaponInfo {
    int rank = 0;
    int level = 0;
    int star = 0;
};

// Why a weapon can't be upgraded.
struct WeaponError {
    enum Code : uint8_t {
        possible = 0,
        rankAtMaximum = 1,
        levelAtMaximum = 2,
        starAtMaximum = 3,
        levelReachedAvatar = 4,
        rankHeldByAvatar = 5,
        noNextRank = 6,
        itemsShort = 7,
        itemsComposable = 8,  // counts as possible
        goldShort = 9,
        superMoneyShort = 10,
        notOpen = 13,
        noTemplate = 14,
        notComposable = 15,
    };
    struct Item {
        uint32_t itemId = 0;
        uint32_t num = 0;
    };

    uint8_t code = possible;
    uint64_t gold = 0;
    std::vector<Item> items;
};

class GameWeapon : public GeneralGameObjectTmpl<WeaponData> {
 public:
    // Null without an account or the record. A general weapon has no private owner.
    static Ref<GameWeapon> create(Id id, uint32_t weaponTmplId, GameAccount* account, GameAvatar* privateOwner);
    ~GameWeapon() override;
    bool initWithWeaponInfo(const WeaponInfo& info);

    const WeaponTemplate* getTemplate() const { return tmpl; }
    uint32_t getTmplId() const;
    GameAccount* getAccount() const { return account; }
    GameAvatar* getPrivateOwner() const { return privateOwner; }
    void setPrivateOwner(GameAvatar* avatar);
    GameAvatar* getHolder() const { return holder; }
    void setHolder(GameAvatar* avatar);

    // Battle.
    virtual void startFire();
    virtual bool fire();  // one shot; false when there was none
    virtual void stopFire();
    virtual void startAim();
    virtual void stopAim();
    void afterAim();
    void setState(WeaponState state);
    WeaponState getState() const { return state; }
    void reset() { setState(WEAPON_STAND); }
    void setRunning(bool on);
    bool isRunning() const { return running; }
    bool isBusy() const { return state == WEAPON_ATTACK || state == WEAPON_AIM; }
    virtual void setFireBulletCount(int count) { fireBulletCount = count; }
    virtual int getFireBulletCount() const { return fireBulletCount; }

    int getBulletCount() const { return bulletCount; }  // -1: endless
    void setBulletCount(int count);
    int getAmmunitionCap() const;
    int getReloadTime() const;  // ms
    int getBallNumber() const;
    float getBallNumberSqrt() const;
    float getBulletSpeed() const;
    float getBulletRange() const;
    float getCriticalRatio() const;
    float getCriticalMultiply() const;
    float getMinDamage() const;
    float getMaxDamage() const;
    const Range2D& getAttackRange() const { return attackRange; }

    float getScatteringAngle() const { return scatteringAngle; }  // degrees
    void setScatteringAngle(float angle) { scatteringAngle = angle; }
    float getDefaultScatteringAngle() const;
    float getDeltaScatteringAngle() const;
    float getSpeedRatio() const;  // of the holder's walk

    int getShootMode() const;
    const ShootSection* getCurrentSection(int index) const;  // by how long it was aimed; may be null
    std::string getAnimationName(int kind) const;
    void resetAttackList(bool immediately);

    const WeaponRankInfo* getRankInfo(int rank) const;
    const WeaponRankTemplate* getRankTmpl(int rank) const;
    Point2D getGunPoint() const;
    std::string getSkinId() const;
    bool isTemporaryWeapon() const;

    bool addAvatarId(Id id);
    bool removeAvatarId(Id id);
    int getAvatarCount() const { return int(avatarIds.size()); }

    // Attributes by level, rank and star.
    void resetEffectAttributes() override;
    void calcEffectAttributes() override;
    virtual void initTmpl();
    virtual void initBaseValues();
    void calAttr(const AttributeMap& values);
    static void mergeAttr(const AttributeMap& from, AttributeMap& into);
    static void getWeaponNextAttr(AttributeMap& out, const WeaponTemplate* tmpl, int rank, int level, int star);
    std::shared_ptr<const AttributeMap> getAttributes() const { return attributes; }
    void setAttributes(AttributeMap values) { attributes = std::make_shared<AttributeMap>(std::move(values)); }

    int getRank() const { return rank; }
    int getMaxRank() const { return maxRank; }
    int getStar() const { return star; }
    void setRank(int rank);
    void setLevel(int level);
    int getRankMaxLevel(int rank) const;
    int getMaxLevel() const;
    int getStarMax() const;
    void doRankChange();
    void loadFeatures();
    void cleanFeatureEffect();
    void addFeatureEffectId(Id effectId) { featureEffectIds.push_back(effectId); }

    // Upgrades: may it, what does it cost, and carrying out what the server has granted.
    void checkLevelUp(WeaponError& error) const;
    void checkRankUp(WeaponError& error) const;
    void checkStarUp(WeaponError& error) const;
    bool canOperation() const;
    static int isCanCompose(uint32_t weaponTmplId);
    uint64_t getLevelConsume() const;
    uint64_t getStarConsumeGold() const;
    int getStarConsumeItemCount() const;
    int getMaxAvartarLevel() const;
    void upRank();
    void upLevel();
    void upStar();

    void calculateCollectAttrGroups(bool apply);  // its part of the collection
    const AttributeMap& getCollectAttrs() const { return collection.getCollectAttrs(); }

    virtual void watchEffectEvents();
    virtual void unwatchEffectEvents();
    void onClean() override;
    int handleMessage(GameMessage* message) override;
    const char* getObjectTypeString() const override { return "GameWeapon"; }
    float getHp() const override { return 0; }
    void setHp(float, bool) override {}
    int getLevel() const override { return level; }
    bool isActive() const override { return active; }
    int handle_resetAttackList(GameMessage* message);

    void setIsTemporary(bool on) { temporary = on; }
    bool isTemporary() const { return temporary; }

    bool active = false;
    bool autoShoot = false;  // fires without the player; its shooting is never reported as over
    int shotCounter = 0;     // of a machine gun: its bullets leave in three lanes
    Id attrEffectId = 0;     // the effect it puts on itself

    // --- Kept for other callers ---
    static bool isGameWeapon(const GameObject* object);
    static uint8_t objectType() { return ObjectKind::Weapon; }
    int getMagazineCap() const;
    float getBulletRecover() const;
    uint64_t getAimTime() const { return aimTime; }
    void getWeaponAttriList(AttributeMap& out) const;
    void doLevelChange();
    void doStarChange();
    static const AttributeMap& getCollectAttribute(int dictId, int value) { return attributesOf(dictId, value); }

 protected:
    GameWeapon(Id id, const WeaponTemplate* tmpl, GameAccount* account, GameAvatar* privateOwner);
    void announce(Ev<WeaponStep> event, int phase, int result = 0);
    bool refuseShot();
    bool takeBullets();
    int shoot();  // spread, count and bullets of a shot; the bullet makers' result

    const WeaponTemplate* tmpl;
    const WeaponTypeTemplate* typeTemplate = nullptr;
    Weak<GameAccount> account;
    Weak<GameAvatar> holder;
    Weak<GameAvatar> privateOwner;
    int rank = 0;
    int maxRank = 0;
    int level = 0;
    int star = 0;
    WeaponState state = WEAPON_NONE;
    bool running = false;
    int firedCount = 0;
    int bulletCount = 0;
    Range2D attackRange;
    float scatteringAngle = 0;
    uint64_t aimStartTime = 0;
    uint64_t aimTime = 0;
    std::vector<Id> avatarIds;
    std::vector<Id> featureEffectIds;
    std::vector<std::string> attackList;
    int attackIndex = 0;
    uint64_t resetAttackListMessageId = 0;
    std::shared_ptr<const AttributeMap> attributes = std::make_shared<AttributeMap>();
    int fireBulletCount = 0;
    bool temporary = false;
    GameCollectBridge collection;

 private:
    void changed(Ev<GameWeapon> event);
    void grow(int& measure, Ev<GameWeapon> event);  // rank, level or star, by one
};

// The weapons somebody carries or owns. An avatar that owns the container recomputes its
// attributes when one of them grows.
class GameWeaponContainer {
 public:
    explicit GameWeaponContainer(GeneralGameObject* owner = nullptr) : owner(owner) {}
    ~GameWeaponContainer() { clearGameWeapons(); }

    bool addGameWeapon(GameWeapon* weapon);
    bool removeGameWeapon(Id weaponId);
    void clearGameWeapons();
    GameWeapon* getGameWeaponByGid(Id id) const { return weapons.get(id); }
    GameWeapon* getGameWeaponByTmplId(uint32_t tmplId) const;
    std::vector<Ref<GameWeapon>> getGameWeaponList() const { return weapons.list(); }
    std::vector<Ref<GameWeapon>> getGameWeaponList(auto keep) const { return weapons.list(keep); }
    void forEachGameWeapon(auto each) const { weapons.forEach(each); }

 private:
    void onWeaponRankUp(GameWeapon& weapon);

    IdContainer<GameWeapon, true> weapons;
    GeneralGameObject* owner;
};

}  // namespace qd
