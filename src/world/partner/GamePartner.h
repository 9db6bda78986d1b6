// One companion of the player: a record of the account (level, star) and, in a battle, a
// fighter that thinks for itself beside the avatar. What it does in each state its rule says.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "account/GameCollectBridge.h"
#include "core/GameMessage.h"
#include "core/PartnerData.h"
#include "core/attribute_map.h"
#include "world/UpgradeCheck.h"
#include "world/combat/GameSpell.h"
#include "world/fighter/GeneralGameObject.h"
#include "world/fighter/HatredManager.h"
#include "world/monster/GameMonsterAttackContainer.h"
#include "world/partner/GamePartnerBridge.h"
#include "world/payloads.h"

namespace qd {

struct ExtraSkill;
class GameAccount;
class GameGene;
class GamePartnerEquip;
class GamePartnerWeapon;
class PartnerLogic;
struct PartnerTemplate;
struct SpellGroup;
struct SpellTemplate;

enum PartnerState {
    PARTNERSTATE_NONE = 10,  // out of battle
    PARTNERSTATE_STAND = 11,
    PARTNERSTATE_FOLLOW = 12,
    PARTNERSTATE_WALK = 13,
    PARTNERSTATE_DEATH = 14,  // knocked down or dead
    PARTNERSTATE_ATTACK = 15,
    PARTNERSTATE_GETUP = 16,
    PARTNERSTATE_STUN = 17,
    PARTNERSTATE_STAY = 18,
    PARTNERSTATE_VICTORY = 19,
    PARTNERSTATE_FLUNG = 20,
    PARTNERSTATE_CORRECTNESS = 21,  // casts the active skill
    PARTNERSTATE_HITANDRUN_RUN = 22,
    PARTNERSTATE_HITANDRUN_STAND = 23,
    PARTNERSTATE_EXTERNALCONTROL = 24,
};

// Only an attacking partner acts; an assisting one waits.
enum PartnerBattleState { PARTNER_BATTLESTATE_NONE, PARTNER_BATTLESTATE_ATTACK, PARTNER_BATTLESTATE_ASSIST };

// "spellType" in a partner's spell list.
enum PartnerSpellType {
    PARTNER_SPELL_FIXED = 1,
    PARTNER_SPELL_ACTIVE = 2,
    PARTNER_SPELL_GROWING = 3,
    PARTNER_SPELL_INNATE = 4
};

// On which side its last step was stopped.
enum EdgeFlag { EDGE_FREE, EDGE_LEFT, EDGE_RIGHT };

// Why it would go nearer: to find somebody, to keep up with its target, or to attack that.
enum FollowType { FOLLOW_SEARCH = 1, FOLLOW_KEEPUP = 2, FOLLOW_ATTACK = 3 };

enum FightMode { FIGHTMODE_NONE, FIGHTMODE_FIGHT, FIGHTMODE_CALM };

using MessagePartnerGetup = TimerMessage<101>;  // from itself: time to get up

class MessageChangeBattleState : public GameMessage {
 public:
    static constexpr int Type = 103;
    static Ref<MessageChangeBattleState> create(PartnerBattleState state, Id receiverId, Id senderId) {
        return Ref<MessageChangeBattleState>::adopt(new MessageChangeBattleState(state, receiverId, senderId));
    }

    PartnerBattleState state;

 private:
    MessageChangeBattleState(PartnerBattleState state, Id receiverId, Id senderId)
        : GameMessage(Type, receiverId, senderId), state(state) {}
};

class GamePartner : public GeneralGameObjectTmpl<PartnerData> {
 public:
    // Null without the record or the rule it names. Arguments of 0 leave the record's star, level 1, no experience.
    static Ref<GamePartner> create(Id id, uint32_t tmplId, int star, int level, uint64_t exp, GameAccount* account);
    ~GamePartner() override;

    void init();
    void initAI();
    void initFightData();       // before a battle
    void clearFightBaseData();  // after it
    void initHp();
    void initChipGroupEffect();  // it enters a stage
    void setScene(GameScene* scene);
    void clearScene();
    GameScene* getScene() const override { return scene; }
    void clearFromScene();
    void update(uint64_t ms);

    const PartnerTemplate* getTemplate() const { return partnerTemplate; }
    uint32_t getTmplId() const;
    const PartnerLogic* getLogic() const { return logic; }
    GameAccount* getOwner() const;
    GameAvatar* getGameAvatar() const;

    // State.
    void setPartnerState(PartnerState state);
    bool setPartnerBattleState(PartnerBattleState state);  // whether it changed
    PartnerState getPartnerState() const { return partnerState; }
    PartnerBattleState getPartnerBattleState() const { return battleState; }
    bool isActive() const override;
    void stand() override { setPartnerState(getFlag("stun") ? PARTNERSTATE_STUN : PARTNERSTATE_STAND); }
    void follow() { setPartnerState(PARTNERSTATE_FOLLOW); }
    void walk() { setPartnerState(PARTNERSTATE_WALK); }
    void die();
    void attack(Id targetId);
    void getUp() { setPartnerState(PARTNERSTATE_GETUP); }
    void stay() { setPartnerState(PARTNERSTATE_STAY); }
    void correctness() { setPartnerState(PARTNERSTATE_CORRECTNESS); }
    void hitAndRun_run() { setPartnerState(PARTNERSTATE_HITANDRUN_RUN); }
    void hitAndRun_stand() { setPartnerState(PARTNERSTATE_HITANDRUN_STAND); }
    void subvert();                // knocked down
    float getSubvertTime() const;  // how many seconds it lies there; longer with each fall
    void relive();
    void recovery();
    void setInvincible();
    void cancelGetupMessage();

    bool canBeExternalControl() const override;
    void enterExternalControl(const GeneralGameObjectControlMoveLogic* logic) override;
    void externalControlComplete() override;
    bool isBeExternalControl() const override { return partnerState == PARTNERSTATE_EXTERNALCONTROL; }

    // Attributes.
    void initBaseValues();
    void resetEffectAttributes() override;
    void calcEffectAttributes() override;
    void addAttrData(const AttributeMap& values);
    float getHp() const override { return hp; }
    void setHp(float value, bool show) override;
    float getHpPercent() const override;
    float getShield() const override { return shield; }
    void setShield(float value) override { shield = value; }
    float getMaxHp() const;
    float getSpeed() const override;
    int getLevel() const override { return level; }
    float getDefenseValue() const;
    uint32_t getFightingCapacity() const;

    // Its weapon, equipment and gene.
    void addWeapon(uint32_t tmplId, int level, int rank, int star);
    void initWeapon();     // that of its record
    void refreshWeapon();  // the weapon has grown
    GamePartnerWeapon* getWeapon() const { return weapon; }
    void initEquips();  // all of its record, at level 1
    void addEquip(uint32_t tmplId, int level, int rank, bool isNew);
    GamePartnerEquip* getEquipById(uint32_t tmplId) const;
    GamePartnerEquip* getEquipByPosition(int position) const;
    std::vector<GamePartnerEquip*> getEquips() const;
    void clearEquip();
    int getTotalEquipLv() const;
    int getTotalEquipRank() const;
    int getEquipUnlockLevelByPosition(int position) const;  // 0: never
    void checkEquipUnlock();
    GameGene* getGameGene() const { return gene; }
    void initGene();
    void setGameGene(GameGene* gene);
    int getQuality() const;  // the gene's rank
    bool isClotseCanOperation() const;
    bool isGeneCanOperation() const;

    // Its part of the collection, and what the whole collection gives it.
    void calculateCollectAttrGroups(bool apply);
    const AttributeMap& getCollectAttrs() const { return collection.getCollectAttrs(); }
    void calculatePartnerCollect();

    // Growth.
    int getMaxLevel() const;
    uint64_t getUpExp() const;
    int getLevelLimit() const;
    bool canAddExp() const;
    bool addExp(uint64_t amount);
    uint64_t getExp() const { return exp; }
    int getStar() const { return star; }
    int getMaxStar() const;
    int getUPStarItem() const;
    uint64_t getUpStarCostGold() const;
    int canUpStar() const;  // UpgradeCheck
    bool isUpStarCanOperation() const { return canUpStar() == 0; }
    void setStar(int star);
    void setPower(int power);
    int getPower() const { return power + collectPower; }
    void setCollectPower(int power);
    int getCollectPower() const { return collectPower; }
    bool canOperation() const;
    bool isSpellCanOperation() const;

    // Movement.
    void moveBy(const Point2D& delta) override;
    void updateWalk(uint64_t ms);
    void updateVelocity_walk();
    void updateVelocity_follow(const GamePosition& position);
    void updateVelocity_hitAndRun(const GamePosition& position);
    void updateFaceAvatarOrientation();
    void faceTo(const GamePosition& position);
    bool checkForWalk();
    bool checkForStand();
    bool checkForHitAndRun();
    bool checkForHitAndRun_Stand() const;
    FollowType getSearchFollowType() const;
    void initBridgeMap();
    bool setCurrentSceneRect(float x, float z, float width, float depth);
    void getPostionForCutGroup();

    // Targets and threat.
    GeneralGameObject* getCurrentTarget() const override;
    GeneralGameObject* getDefaultTarget() override;
    GeneralGameObject* getFollowTarget() const;
    GeneralGameObject* getCurrFollowTarget() const;
    GeneralGameObject* getExtraTarget();
    void setExtraTargetId(Id id) override { extraTargetId = id; }
    GeneralGameObject* getAttackTarget();
    void reCalDefaultTarget() override;
    GeneralGameObject* getEnemyByOrder(int order);
    bool isEmptyHatredList() const { return hatreds->size() == 0; }
    void checkAround();
    void setHatredDown();
    float getHateRangeSquare() const;
    void updateCutStatues();
    int getHatred(Id id) const override { return hatreds->getHatred(id); }
    int addHatred(GeneralGameObject* object, int amount) override;
    int changeHatredByScale(GeneralGameObject* object, float scale) override;
    int addHatredByScale(GeneralGameObject* object, float scale) override;
    int clearHatred(GeneralGameObject* object) override { return hatreds->clearHatred(object); }
    bool checkInHatred(GeneralGameObject* object) const override { return hatreds->checkInHatred(object); }
    int clearHatredWithGid(Id id) override { return hatreds->clearHatredWithGid(id); }
    int getHartedSize() const override { return int(hatreds->size()); }
    void clearHatreds() { hatreds->clearHatreds(); }
    int getMyFavorite() const override;
    int getFavorite(Id id) const { return favorites->getFavorite(id); }
    bool addFavorite(GeneralGameObject* object, int weight);
    bool clearFavorite(GeneralGameObject* object) { return favorites->clearFavorite(object); }
    void clearFavorites() { favorites->clearFavorites(); }
    bool addAttacker(GeneralGameObject* object) { return attackers->addAttacker(object); }
    bool removeAttacker(GeneralGameObject* object) { return attackers->clearAttacker(object); }
    void clearAttackers() { attackers->clearAttackers(); }
    Id getNearAttackerId() const { return attackers->getAttacker(gamePosition); }
    GameMonsterAttackContainer* getMonsterAttackList() const override { return monsterAttackList; }
    bool checkGameAvatar(const GeneralGameObject* other, int mask) const override;
    bool checkGameMonster(const GeneralGameObject* other, int mask) const override;
    bool checkGamePartner(const GeneralGameObject* other, int mask) const override;
    bool checkGameBullet(const GeneralGameObject* other, int mask) const override;

    // Spells and skill energy.
    Range2D getCastRange() const override { return castRange; }
    void initCastRange();
    void initPassiveSpells();
    void initActiveSpell();
    void seleteNextSpell();
    void setNextSpell(GameSpell* spell);
    void orderSpell(GameSpell* spell);  // comes before the partner's own choice
    void updateNextSpellWithTmplId(uint32_t tmplId);
    bool searchTargetCondition();
    const SpellGroup* getSelectSpellGroup(int kind) const override;
    std::vector<const SpellTemplate*> getUnlockedSpellList() const;
    std::vector<Ref<GameSpell>> getSpellList() const;
    void addSkillAnger(int amount, bool force);
    bool checkSkillAnerOverflow() const;
    bool canBeUseActiveSkill() const;
    void playActiveSpell();

    // Decisions wait for these: true when the interval has passed since the last refresh.
    void refreshTimer_Stand();
    bool isTimeOut_Stand() const;
    void refreshTimer_Attack();
    bool isTimeOut_Attack() const;
    void refreshTimer_Follow();
    bool isTimeOut_Follow() const;
    void refreshTimer_Fight();
    bool isTimeOut_Fight() const;
    void refreshTimer_HitAndRun();
    bool isTimeOut_HitAndRun() const;
    void refreshTimer_Buff() override;
    bool isTimeOut_Buff(float seconds) const override;  // the other way round: still within the time

    void watchEffectEvents();
    void unwatchEffectEvents();
    void onClean() override;
    int handleMessage(GameMessage* message) override;
    const char* getObjectTypeString() const override { return "GamePartner"; }
    int handle_PartnerGetup(GameMessage* message);
    int handle_ChangeBattleState(GameMessage* message);

    // State that the rules, the modes and the views read and write.
    bool showActive = false;
    bool deathOnSubvert = false;  // a knock-down is death
    int reviveLimit = 0;          // knock-downs before death; 0: no limit
    int subvertCount = 0;
    PartnerBattleState formationRole = PARTNER_BATTLESTATE_NONE;
    Id avatarId = 0;
    FightMode fightMode = FIGHTMODE_NONE;
    Weak<GameSpell> activeSpell;
    Weak<GameSpell> nextSpell;
    Weak<GameSpell> orderedSpell;  // by a passive skill, until it has had its turn
    Weak<GameSpell> lastSpell;
    GamePosition hitAndRunPoint = GamePartnerBridge::noPoint;
    GamePosition cutGroupPosition = GamePartnerBridge::noPoint;
    EdgeFlag edgeFlag = EDGE_FREE;
    Id currentTargetId = 0;
    Id defaultTargetId = 0;
    Id followTargetId = 0;
    Id currFollowTargetId = 0;
    Id extraTargetId = 0;
    float hatredForAvatarRange = 0;
    bool criticalHit = false;
    int skillAnger = 0;

    // --- Kept for other callers ---
    static bool isGamePartner(const GameObject* object);
    static uint8_t objectType() { return ObjectKind::Partner; }
    void setMaxHp(float value);
    int getEquipMinRank() const;
    float getAttackValue() const;
    static const AttributeMap& getCollectAttribute(int dictId, int value) { return attributesOf(dictId, value); }
    void upgradeStar();

 private:
    GamePartner(Id id, const PartnerTemplate* tmpl, const PartnerLogic* logic, GameAccount* account);
    void handleSubvert();
    void checkExtraTarget();
    void onEnterState();
    void onExecuteState();
    void onExitState();
    void on_AttackKilled();
    void on_AttackDamageCommited(BattleAttack& attack);
    void on_MonsterDie(GameMonster& monster);
    void on_RecoveryHpOver(BattleAttack& attack);
    void on_setExtarSkill(const ExtraSkill& order);
    void watchOutfit();
    void watchBattleEvents();
    void addAttrEffect(Id& effectId, const AttributeMap& attributes);
    void addBuff(uint32_t effectInfoId);
    std::vector<Id> getLivingThreats();
    void stopExternalControl();
    base::Rect visibleRect() const;
    void turnTo(GameOrientation facing);

    Weak<GameAccount> account;
    const PartnerTemplate* partnerTemplate;
    const PartnerLogic* logic;
    Weak<GameScene> scene;
    const GeneralGameObjectControlMoveLogic* externalControlMoveLogic = nullptr;
    float hp = 1;
    float shield = 0;
    int level = 1;
    uint64_t exp = 0;
    int star;
    PartnerBattleState battleState = PARTNER_BATTLESTATE_NONE;
    PartnerState partnerState = PARTNERSTATE_NONE;
    uint64_t lastExecuteTime = 0;
    float minCastDistance = 0;
    Range2D defaultCastRange;
    uint64_t getupMessageId = 0;
    Ref<HatredManager> hatreds;
    Ref<FavoriteManager> favorites;
    Ref<AttackerManager> attackers;
    Ref<GameMonsterAttackContainer> monsterAttackList;
    std::unique_ptr<GamePartnerBridge> bridge;
    uint64_t standTime = 0;
    uint64_t attackTime = 0;
    uint64_t followTime = 0;
    uint64_t fightTime = 0;
    uint64_t buffTime = 0;
    uint64_t hitAndRunTime = 0;
    int frameCounter = 0;
    static constexpr int checkAroundPeriod = 3;
    int power = 0;
    int collectPower = 0;
    std::map<uint32_t, Ref<GamePartnerEquip>> equips;  // by record
    Ref<GamePartnerWeapon> weapon;
    std::map<uint32_t, Id> attrEffects;  // carry the attributes of the equipment, by record
    Id weaponEffectId = 0;
    Ref<GameGene> gene;
    GameCollectBridge collection;
    Id collectEffectId = 0;
};

}  // namespace qd
