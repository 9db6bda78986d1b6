// An enemy of the player. It keeps its threat list, chooses targets from it, moves, casts
// and drops items; what it does next its rule decides, at each change of state and once in
// every action interval.
#pragma once

#include <string>
#include <vector>

#include "core/MonsterData.h"
#include "core/event.h"
#include "world/combat/GameSpell.h"
#include "world/events.h"
#include "world/fighter/GeneralGameObject.h"
#include "world/fighter/HatredManager.h"
#include "world/monster/GameMonsterAttackContainer.h"

namespace qd {

class MonsterLogic;
struct MonsterDictContent;
struct MonsterTemplate;
struct RandomEffectTemplate;

enum MonsterState {
    MONSTERSTATE_NONE = 0,  // not started; inactive
    MONSTERSTATE_ATTACK = 1,
    MONSTERSTATE_DEATH = 2,
    MONSTERSTATE_IDLE = 3,
    MONSTERSTATE_STAND = 5,
    MONSTERSTATE_FOLLOW = 6,
    MONSTERSTATE_ROAM = 7,
    MONSTERSTATE_EVADE = 8,
    MONSTERSTATE_RETURN = 9,
    MONSTERSTATE_FOLLOW_LOCK_SPELL = 10,
    MONSTERSTATE_STUN = 11,
    MONSTERSTATE_SWITCHPHASE = 12,
    MONSTERSTATE_EXTERNALCONTROL = 13,
    MONSTERSTATE_RUNAWAY = 14,
    MONSTERSTATE_SLUGGISH = 15,
    MONSTERSTATE_FLEE = 16,
};

// What a monster is made from, beside its scene and id.
struct MonsterRequest {
    uint32_t templateId = 0;
    int level = 1;
    int dictLevel = 1;      // row of its level table
    std::string logicName;  // empty: the record's
    float hpAddRatio = 0;
    float strengthRatio = 1;
    unsigned hpMultiple = 1;
};

class GameMonster : public GeneralGameObjectTmpl<MonsterData> {
 public:
    // Null when the record, its level row or its rule is missing.
    static Ref<GameMonster> create(GameScene* scene, Id id, const MonsterRequest& request);
    ~GameMonster() override;
    static bool isGameMonster(const GameObject* object);

    virtual void init();
    virtual void onLoaded();  // its spells are there
    void initAI();            // its view is there: the rule chooses the first state
    void update(uint64_t ms);
    void setScene(GameScene* scene);
    GameScene* getScene() const override { return scene; }
    void clearFromScene();

    // State.
    void setMonsterState(MonsterState state);
    MonsterState getMonsterState() const { return state; }
    void idle() { setMonsterState(MONSTERSTATE_IDLE); }
    void stand() override { setMonsterState(getFlag("stun") ? MONSTERSTATE_STUN : MONSTERSTATE_STAND); }
    void follow() { setMonsterState(MONSTERSTATE_FOLLOW); }
    void roam() override { setMonsterState(MONSTERSTATE_ROAM); }
    void followLockSpell() { setMonsterState(MONSTERSTATE_FOLLOW_LOCK_SPELL); }
    void runAway() { setMonsterState(MONSTERSTATE_RUNAWAY); }
    void sluggish() { setMonsterState(MONSTERSTATE_SLUGGISH); }
    void flee() { setMonsterState(MONSTERSTATE_FLEE); }
    void attack(Id targetId);
    bool isActive() const override { return state != MONSTERSTATE_NONE && state != MONSTERSTATE_DEATH; }
    bool isLive() const { return state != MONSTERSTATE_DEATH; }
    void timingSetMonsterDeath(int64_t delayMs);
    void cancelMonsterTimingDeathMsg();

    bool canBeExternalControl() const override;
    void enterExternalControl(const GeneralGameObjectControlMoveLogic* logic) override;
    void externalControlComplete() override;
    bool isBeExternalControl() const override { return state == MONSTERSTATE_EXTERNALCONTROL; }

    // Attributes.
    void resetEffectAttributes() override;
    void calcEffectAttributes() override;
    void initBaseValues();
    float getHp() const override { return hp; }
    void setHp(float value, bool showEffect) override;
    float getHpPercent() const override;
    float getMaxHp() const;
    float getShield() const override { return shield; }
    void setShield(float value) override { shield = value; }
    float getSpeed() const override;
    void setSpeed(float speed);
    int getLevel() const override { return level; }
    int getMonsterType() const override;
    bool takesEffects() const override;
    bool isStandWounded() const;
    bool isSevereWounded() const;

    const MonsterTemplate* getTemplate() const { return tmpl; }
    uint32_t getTmplId() const;
    const AnyValue& getParam(const std::string& name) const;
    const MonsterLogic* getLogic() const { return logic; }

    // Threat and targets.
    int getHatred(Id id) const override;
    int addHatred(GeneralGameObject* object, int amount) override;
    int addHatredByScale(GeneralGameObject* object, float scale) override;
    int changeHatredByScale(GeneralGameObject* object, float scale) override;
    int clearHatred(GeneralGameObject* object) override;
    bool checkInHatred(GeneralGameObject* object) const override;
    int clearHatredWithGid(Id id) override;
    int getHartedSize() const override;
    void setHatredManager(HatredManager* manager);
    int getMyFavorite() const override;
    bool addFavorite(GeneralGameObject* object, int weight);
    int getFavorite(Id id) const;
    bool clearFavorite(GeneralGameObject* object);
    void clearFavorites();
    GeneralGameObject* getCurrentTarget() const override;
    GeneralGameObject* getDefaultTarget() override;
    GeneralGameObject* getCurrentMoveTarget() { return getDefaultTarget(); }
    Id getDefaultTargetId() const { return extraTargetId ? extraTargetId : defaultTargetId; }
    void setExtraTargetId(Id id) override { extraTargetId = id; }
    void initDefaultTarget();
    void reCalDefaultTarget() override;
    GeneralGameObject* getTopEnemy() const;
    GeneralGameObject* getEnemyByOrder(int order) const;  // from 1
    float getHateRangeSquare() const;
    void broadcastHatred();
    void checkAround();
    bool isJoinHateList() const override;
    bool checkGameAvatar(const GeneralGameObject* other, int mask) const override;
    bool checkGameMonster(const GeneralGameObject* other, int mask) const override;
    bool checkGamePartner(const GeneralGameObject* other, int mask) const override;
    bool checkGameBullet(const GeneralGameObject* other, int mask) const override;

    // Places round the target.
    GameMonsterAttackContainer* getMonsterAttackList() const override { return monsterAttackList; }
    void addAttackAiList(Id targetId);
    void changeAttackAiList(Id newTargetId, Id oldTargetId);
    void onMonsterDie(GameMonster* dying);

    // Movement.
    void updateVelocity(const GamePosition& destination, float approachDistance, const Range2D& range);
    void updateWalk(uint64_t ms);
    void updateRoam(uint64_t ms);
    using GeneralGameObject::moveBy;
    void moveBy(const Point2D& step, const GamePosition& destination);
    void moveByNoTarget(const Point2D& step);
    void initEndPos();
    void walkToEnd();

    // Spells and timers.
    Range2D getCastRange() const override { return castRange; }
    void setCastRange(const Range2D& range) override { castRange = range; }
    virtual bool checkSpellsCD();  // some spell is ready
    void initCastRange();
    virtual void refreshCastRange();
    void loadPassiveSpells();
    void setNextSpell(GameSpell* spell) { nextSpell = spell; }
    uint64_t getLastCastTime() const { return lastCastTime; }  // ms of battle time
    void refreshLastCastTime();
    void refreshRunAwayTime();
    bool isRunAwayTime() const;
    void refreshPrepRunAwayTime();
    bool isPrepRunAwayTime() const;
    void setHoldSpellTime0() { holdSpellTime = 0; }
    bool isAiActionInterval() const;
    void refreshAiActionInterval();
    virtual void cancelSwitchSpellMessage() {}
    virtual void delaySwitchSpellMessage(int64_t /*delayMs*/) {}

    // Drops and buffs.
    struct Drop {
        uint32_t tmplId = 0;
        uint16_t count = 0;
    };
    void setDropItems(const std::vector<Id>& ids);
    void setDropList(std::vector<Drop> list) { dropList = std::move(list); }
    void createDropItems(GameScene* scene);
    virtual void loadBuff(const RandomEffectTemplate* tmpl);

    void setExternGrooveType(int type) { externGrooveType = type; }
    int getExternGrooveType() const { return externGrooveType; }
    void setExternGroovePercent(float percent) { externGroovePercent = percent; }
    float getExternGroovePercent() const { return externGroovePercent; }
    void setEmergeMode(const std::string& mode) { emergeMode = mode; }
    const std::string& getEmergerMode() const { return emergeMode; }
    void setCastBeforeTime(float time) { castBeforeTime = time; }
    float getCastBeforeTime() const { return castBeforeTime; }
    void setDeathType(int type) { deathType = type; }
    int getDeathType() const { return deathType; }

    void onAttackBegin(BattleAttack& attack) override;
    void onDefendBegin(BattleAttack& attack) override;
    void onDamageCommited(BattleAttack& attack) override;
    void onEffectsChanged() override { calcEffectAttributes(); }
    void onClean() override;
    int handleMessage(GameMessage* message) override;
    const char* getObjectTypeString() const override { return "GameMonster"; }
    int handle_TimingDeath(GameMessage* message);
    int handle_ChangeState(GameMessage* message);
    virtual int handle_RefreshSpell(GameMessage* message);
    virtual int handle_SwitchSpell(GameMessage*) { return -1; }

    // State that the rules read and write.
    Weak<GameSpell> castingSpell;
    Weak<GameSpell> nextSpell;
    Id currentTargetId = 0;
    GamePosition roamPosition;
    Range2D defaultCastRange;
    float castRangeScale = 1;
    AttackRole attackSlotStatus = ROLE_NONE;
    bool followMoveTarget = true;
    bool endReached = true;  // cleared when it escapes at the end of the road
    bool dropEnabled = true;
    int endPositionId = -1;
    float standWoundedRatio = -1;  // never
    bool playWounded = false;      // its view shows each wound
    bool constDeathType = false;   // however it is killed
    int hatredGroup = 0;           // monsters of one group tell each other whom they hate
    Id sectionId = 0;              // who spawned it
    int sequenceIndex = 0;
    std::vector<uint32_t> buffTmplIds;  // given by loadBuff

    // --- Kept for other callers ---
    static uint8_t objectType() { return ObjectKind::Monster; }
    void evade() { setMonsterState(MONSTERSTATE_EVADE); }
    void setExternalControlMoveLogic(const GeneralGameObjectControlMoveLogic* logic) {
        externalControlMoveLogic = logic;
    }
    void resetSpeed();
    void initFavoriteManager();
    void checkAvatarDistance();
    void switchToFitSpell(GeneralGameObject* target);
    void clearRunAwayTime() { runAwayStartTime = 0; }
    void clearPrepRunAwayTime() { prepRunAwayStartTime = 0; }
    bool isHoldLongTime() const { return holdSpellTime >= holdSpellLimit; }
    void setDropGolds(const std::vector<Id>& ids) { setDropItems(ids); }

 protected:
    // What a request names; without a rule when one of them is missing.
    struct Records {
        const MonsterTemplate* tmpl = nullptr;
        const MonsterDictContent* row = nullptr;
        const MonsterLogic* logic = nullptr;
    };
    static Records findRecords(const MonsterRequest& request);
    GameMonster(GameScene* scene, Id id, const Records& records, const MonsterRequest& request);

    void onEnterState();
    void onExitState();
    void onExecuteState();
    virtual void onEnter_MONSTERSTATE_ATTACK();
    virtual void onEnter_MONSTERSTATE_DEATH();
    virtual void onEnter_MONSTERSTATE_SWITCHPHASE();
    virtual void onExit_MONSTERSTATE_SWITCHPHASE();
    void cancelExternalControl();

    Weak<GameScene> scene;
    const MonsterTemplate* tmpl;
    const MonsterDictContent* row;
    const MonsterLogic* logic;
    const GeneralGameObjectControlMoveLogic* externalControlMoveLogic = nullptr;
    int level;
    float hp = 0;
    float shield = 0;
    MonsterState state = MONSTERSTATE_NONE;
    float hpAddRatio;
    float strengthRatio;
    unsigned hpMultiple;
    int deathType = 0;
    uint64_t timingDeathMessageId = 0;
    uint64_t lastCastTime = 0;
    uint64_t lastActionTime = 0;
    Id defaultTargetId = 0;
    Id extraTargetId = 0;

 private:
    void watchEvents();
    void on_TriggerSpell(IdInt& order);
    Point2D stepOf(uint64_t ms) const;
    void moveTo(GamePosition place);
    float insideRoom(float x, float half) const;
    void turnTo(GameOrientation facing);
    void fall(uint64_t ms);
    bool isBetterTarget(GeneralGameObject* other, int threat, int currentThreat) const;
    void dropCollectItem();
    void announceDrop(GameScene* scene, Id itemId);

    uint64_t holdSpellTime = 0;  // ms
    static constexpr uint64_t holdSpellLimit = 5000;
    static constexpr uint64_t castInterval = 500;
    uint64_t aiActionTime = 0;
    uint64_t runAwayStartTime = 0;
    uint64_t prepRunAwayStartTime = 0;
    std::string emergeMode;
    float castBeforeTime = 0;
    Ref<HatredManager> hatredManager;
    Ref<FavoriteManager> favoriteManager;
    Ref<GameMonsterAttackContainer> monsterAttackList;
    std::vector<Id> dropItemIds;
    std::vector<Drop> dropList;
    int externGrooveType = 0;
    float externGroovePercent = 0;
};

}  // namespace qd
