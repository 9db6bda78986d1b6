// The player's fighter: a record of the account (level, star, weapons) and, while a stage
// runs, the one who walks, fires, picks up and dies. It moves under the player's hand or,
// with automatic fighting on, by its two behaviour trees.
#pragma once

#include <map>
#include <memory>
#include <vector>

#include "account/GameCollectBridge.h"
#include "core/AvatarData.h"
#include "core/attribute_map.h"
#include "world/UpgradeCheck.h"
#include "world/avatar/GameWeapon.h"
#include "world/combat/GameSpell.h"
#include "world/fighter/GeneralGameObject.h"
#include "world/fighter/HatredManager.h"
#include "world/monster/GameMonsterAttackContainer.h"
#include "world/payloads.h"

namespace qd {

// Names are enough here because the header only points or refers to these types. The unique_ptr
// trees need BeTree whole when they are destroyed, so the destructor has to stay in
// GameAvatar.cpp.
class BeTree;
class GameAccount;
class GameClothes;
class GameDropItem;
class GameEffect;
class GameEquip;
class GameGene;
class GameItem;
struct AvatarTemplate;
struct SpellTemplate;
namespace bt {
class BlackBoard;
}

// The order is part of the logic: isActive compares with AVATARSTATE_DEATH, so a new state counts
// as active when its number is above 1.
enum AvatarState {
    AVATARSTATE_NONE = 0,
    AVATARSTATE_DEATH = 1,
    AVATARSTATE_STUN = 2,
    AVATARSTATE_STAND = 3,
    AVATARSTATE_SLOW_WALK = 4,
    AVATARSTATE_BACK_WALK = 5,
    AVATARSTATE_WALK = 6,
    AVATARSTATE_RUN = 7,
    AVATARSTATE_WEAPON_PREPARE = 8,
    AVATARSTATE_PROTECTED = 9,  // or lifted into the air
    AVATARSTATE_EXTERNAL_CONTROL = 10,
    AVATARSTATE_MAP_SWITCH = 11,
};

enum ReloadState { RELOAD_NONE, RELOAD_TOPPING_UP, RELOAD_EMPTY };

// Gives an avatar the two trees by which it fights on its own.
class AvatarBehaviorLogic {
 public:
    virtual ~AvatarBehaviorLogic() = default;
    virtual void init(GameAvatar* avatar) = 0;
};

// Only create can make one, since the constructor is private and takes the record for granted.
// Change the state through setAvatarState and the position through moveBy: going round the first
// skips the events and the reload check, going round the second skips the walls and triggers.
class GameAvatar : public GeneralGameObjectTmpl<AvatarData>, public GameWeaponContainer {
 public:
    static constexpr GamePosition noPosition{-999, -999, -999};

    // Null without an account or the record.
    static Ref<GameAvatar> create(Id id, uint32_t avatarTmplId, GameAccount* account);
    ~GameAvatar() override;
    static bool isGameAvatar(const GameObject* object);

    void watchEvents();
    void watchEffectEvents();
    void unwatchEffectEvents();
    void watchBattleEvents();

    const AvatarTemplate* getTemplate() const { return tmpl; }
    uint32_t getTmplId() const;
    GameAccount* getOwner() const;
    void setScene(GameScene* scene);
    void clearScene();
    GameScene* getScene() const override { return scene; }
    void setAvatarBehaviorLogic(AvatarBehaviorLogic* logic) { logic->init(this); }
    void initFightData();       // a stage is entered
    void clearFightBaseData();  // it is left

    // State.
    void setAvatarState(AvatarState state);
    AvatarState getAvatarState() const { return state; }
    // Picks the stunned state by itself, so callers need not ask. It has no effect while a control
    // logic is set.
    void stand() override { setAvatarState(isStun() ? AVATARSTATE_STUN : AVATARSTATE_STAND); }
    void backwalk() { setAvatarState(AVATARSTATE_BACK_WALK); }
    void walk() { setAvatarState(AVATARSTATE_WALK); }
    void accelerate() { setAvatarState(AVATARSTATE_RUN); }
    // Stun is read from the attribute and not from the state, so it counts even while the state
    // still says something else.
    bool canBeUseActiveSkill() const;  // fire, aim, use skills
    bool isActive() const override { return state > AVATARSTATE_DEATH; }
    bool isStun() const;
    bool canBeExternalControl() const override;
    // Ask canBeExternalControl first: for an avatar already held, setAvatarState returns at once
    // and onStart is not reached. The logic is stored before the state changes, because
    // onEnterState starts the one it finds.
    void enterExternalControl(const GeneralGameObjectControlMoveLogic* logic) override;
    void externalControlComplete() override;
    bool isBeExternalControl() const override { return state == AVATARSTATE_EXTERNAL_CONTROL; }

    // Movement.
    void update(uint64_t ms);
    // delta.y runs into depth and is added to z; the height in gamePosition.y stays as it is.
    void moveBy(const Point2D& delta) override;
    void moveToDest(const Point2D& destination, float seconds);
    // Sets velocity and facing but takes no step. Beyond twice the cast range it closes in along x
    // alone; nearer, it also lines up in depth. With a range of 300 in x, a target 700 away gives
    // a velocity of 1 along x; at 350 only the last 50 count.
    void updateVelocity(const GamePosition& target) override;
    // A base of 200 with a percentage of 0.1 gives 220, and 176 when walking backwards.
    float getSpeed() const override;
    Point2D getVelocity() const;            // with a race's factors
    Range2D getCastRange() const override;  // the weapon's
    void emitUpdateAvatarPosition() { announcePosition(); }
    void setTargetPosition(const Point2D& position) { targetPosition = position; }
    const Point2D& getTargetPosition() const { return targetPosition; }
    void clearTargetPosition() { targetPosition = {}; }
    bool getTurnable() const { return turnable; }
    void setTurnable(bool on) { turnable = on; }

    void setAutoFight(bool on);
    bool isAutoFight() const { return autoFight; }
    // Each call with true starts the one-second count again, even when the hand already has
    // control, so repeated calls hold the trees off.
    void setUnderPlayerHandle(bool on);
    bool isUnderPlayerHandle() const { return underPlayerHandle; }

    // Hit points and shield.
    float getHp() const override { return hp; }
    // Reaching 0 does not change the state: die follows from on_AttackKilled or from the end of an
    // external control.
    void setHp(float value, bool showEffect) override;
    float getHpPercent() const override;
    float getMaxHp() const;
    // Fills to the maximum of the moment, so the attributes have to be computed first.
    void resetHp(bool showEffect) { setHp(getMaxHp(), showEffect); }
    float getShield() const override { return shield; }
    // Has no upper bound, unlike the hit points; values below 0 become 0.
    void setShield(float value) override;
    // Cancels a pending tick first, as two in the queue would heal twice per interval. The first
    // recovery comes five seconds after the call.
    void startHpRecoveryAuto();
    void cancelHpRecoveryAuto();

    // Friend or foe.
    bool checkGameAvatar(const GeneralGameObject* other, int mask) const override;
    bool checkGameMonster(const GeneralGameObject* other, int mask) const override;
    bool checkGamePartner(const GeneralGameObject* other, int mask) const override;
    bool checkGameBullet(const GeneralGameObject* other, int mask) const override;
    int getMyFavorite() const override;
    int getFavorite(Id id) const;
    bool addFavorite(GeneralGameObject* target, int weight);
    bool clearFavorite(GeneralGameObject* target);
    void clearFavorites();
    GameMonsterAttackContainer* getMonsterAttackList() const override { return monsterAttackList; }

    // Attributes.
    void initBaseValues();
    void addAttrData(const AttributeMap& values);
    void resetEffectAttributes() override;
    void calcEffectAttributes() override;
    void initChipEffect();
    void clearChipEffect();
    void initChipGroupEffect();
    float getAttackSpeedPercent() const;
    float getReloadTimePercent() const;

    // Summaries for the screens; with a chip, what they would be if it were fitted.
    float getDefenseValue() const;
    float getDefenseValueByNewEquip(const GameEquip* chip) const;  // 0 without one
    uint32_t getFightingCapacity(const GameEquip* chip = nullptr) const;

    // The weapon in hand.
    GameWeapon* getCurrentWeapon() const { return currentWeapon; }
    void setCurrentWeapon(GameWeapon* weapon, bool animate, bool reload);
    void startFire();
    void realStartFire(bool checkBusy);
    void stopFire();
    bool isCancelShooting() const;
    void setCancelShooting(bool on) { cancelShooting = on; }
    void initWeaponReload();
    void cancelWeaponReload();
    void updateWeaponReload();
    ReloadState getWeaponReloadState() const { return reloadState; }
    int getAmmunitionCap(int capacity, int weaponType) const;
    void recoverBullectCount(float ratio);
    void refreshWeapons();
    GameWeapon* getPrivateWeapon() const;
    GameWeapon* getGeneralWeapon() const;
    void setGeneralWeapon(Id weaponId);
    void removeGeneralWeapon(Id weaponId);

    // Spells.
    void initPassiveSpells();
    void resetSpellsPower();
    // Makes the spell on the first call and returns the same one later; null when no template
    // number has been set.
    GameSpell* getTemporarySpell();
    void setTemporaryTmpId(uint32_t tmplId);
    void destroyTemporarySpell();
    GameSpell* getTempSkillFirst();
    void setTempSkillFirstTmpId(uint32_t tmplId);
    GameSpell* getTempSkillSecond();
    void setTempSkillSecondTmpId(uint32_t tmplId);
    // clearFightBaseData destroys the temporary spell but not these two, so ending them takes a
    // call of its own.
    void destroyTempSkills();
    GameSpell* getCurGameSpell() const { return curGameSpell; }
    void setCurGameSpell(GameSpell* spell) { curGameSpell = spell; }
    // While this is on, update goes through walking even in automatic fighting, and the trees
    // rest.
    void setIsPlayingSpell(bool on) { playingSpell = on; }
    bool isPlayingSpell() const { return playingSpell; }
    std::vector<Ref<GameSpell>> getSpellList() const { return getGameSpellList(); }
    // Collects the record's spells that findGameSpell does not find on the avatar; ids without a
    // spell template are passed over.
    std::vector<const SpellTemplate*> getUnlockedSpellList() const;
    void addBuff(uint32_t effectTmplId);

    // Places beside the avatar for its partners, handed out within one frame.
    GamePosition getPartnerNearPos();
    GamePosition getNextPartnerPos();
    void updatePartnerPos();
    void checkPartnerPosList();
    void updatePartnerPosForMachine(const std::vector<GamePosition>& positions);
    // update does this at the end of a frame, but not while paused or under external control.
    void clearPartnerPosList() { partnerPositions.clear(); }

    // Picking up what monsters drop.
    void checkCollectDropItem();
    void autoCollectInstanceDropItem(Id dropItemId);
    void autoCollectSceneAllDropItem(GameScene* scene);
    void autoCollectInstanceAllDropItem();

    // Clothes, one a position, and the gene.
    void addGameClothes(GameClothes* clothes);
    GameClothes* getGameClothes(uint32_t clothesTmplId) const;
    Id getGameClothesByPosition(int position) const;
    std::vector<GameClothes*> getClothesList() const;
    void clearClothes();
    int getTotalEquipLv() const;
    int getTotalEquipRank() const;
    int getClothesUnlocklevelByPosition(int position) const;  // 0: never
    void checkClothesUnlock();
    GameGene* getGameGene() const { return gene; }
    void setGameGene(GameGene* gene);
    int getQuality() const;  // the gene's rank
    static int getMaxQuality();
    int canUpQuality() const;  // UpgradeCheck

    // Its part of the collection, and what the whole collection gives it.
    void calculateCollectAttrGroups(bool apply);
    const AttributeMap& getCollectAttrs() const { return collection.getCollectAttrs(); }
    void calculateAvatarCollect();

    // Growth.
    int getLevel() const override { return level; }
    void setLevel(int value) { level = value; }
    uint64_t getExp() const { return exp; }
    void setExp(uint64_t value) { exp = value; }
    uint64_t getUpgradeExp() const;
    uint64_t getPreviousUpgradeExp() const;
    int getLevelLimit() const;
    bool canAddExp() const;
    bool addExp(uint64_t amount);
    int getStar() const { return star; }
    void setStar(int value) { star = value; }
    int getMaxStar() const;
    int getUPStarItem() const;
    uint64_t getUpStarCostGold() const;
    int canUpStar() const;  // UpgradeCheck
    void upStar();
    int getPower() const { return power + collectPower; }
    void setPower(int value);
    int getCollectPower() const { return collectPower; }
    void setCollectPower(int value);
    bool canOperation() const;
    bool isClotseCanOperation() const;
    bool isSpellCanOperation() const;
    bool isGeneCanOperation() const;

    uint32_t getAppearanceId() const { return appearanceId; }
    void setAppearanceId(uint32_t id) { appearanceId = id; }
    bool isLock() const { return lock; }
    void setLock(bool on) { lock = on; }
    bool isBuy() const { return buy; }
    void setBuy(bool on) { buy = on; }
    void setIsTemporary(bool on) { temporary = on; }
    bool isTemporary() const { return temporary; }

    void onClean() override;
    int handleMessage(GameMessage* message) override;
    const char* getObjectTypeString() const override { return "GameAvatar"; }
    int handle_weaponReloadStart(GameMessage* message);
    int handle_weaponReloadEnd(GameMessage* message);
    int handle_hpRocoveryAuto(GameMessage* message);

    // State that the modes, the trees and the views read and write.
    std::unique_ptr<bt::BlackBoard> blackBoard;  // outlives the trees that share it
    // Has to stay below blackBoard: members are destroyed in reverse order of declaration, so the
    // trees go first. Either tree may be null, which update and resetTrees test.
    std::unique_ptr<BeTree> decisionTree;
    std::unique_ptr<BeTree> executeTree;
    // When false, a step against the facing counts as plain walking, without the slower backward
    // speed.
    bool canBackWalk = true;
    bool holdAutoShoot = false;
    bool preparingWeapon = false;  // a change of weapon is being played
    // The left border and the limits in depth still hold.
    bool unboundedRight = false;   // the scene's right border does not stop it
    float moveFactor = 1;
    float comboDamage = 0;  // what a run of hits adds, as a share
    Point2D racingVelocity;
    float racingDistance = 0;
    float racingSpeed = 0;
    // A factor on the walking direction, so 1 is neutral and clearFightBaseData restores 1, not 0;
    // racing movement is not scaled by it.
    float velocityFactorX = 1;
    float velocityFactorZ = 1;
    Id weaponEffectId = 0;     // carries the weapon's attributes
    bool inFormation = false;  // the one that goes into battle

    // --- Kept for other callers ---
    static uint8_t objectType() { return ObjectKind::Avatar; }
    void unwatchEvents();
    void unwatchBattleEvents();
    // Swaps the pointer alone, with no onStart, onCancel or state change. As long as it is not
    // null, setAvatarState refuses standing and stun.
    void setExternalControlMoveLogic(const GeneralGameObjectControlMoveLogic* logic) { controlMoveLogic = logic; }
    const Point2D& getRacingVelocity() const { return racingVelocity; }
    float getRacingSpeed() const { return racingSpeed; }
    void initFavoriteManager();
    void upQuality();
    float getAttackValue() const;
    float getAttackValueByNewEquip(const GameEquip* chip) const;
    static const AttributeMap& getCollectAttribute(int dictId, int value) { return attributesOf(dictId, value); }

 private:
    // A spell for this battle only, made when it is first asked for.
    struct LentSpell {
        uint32_t tmplId = 0;
        // A link only; the spell itself is in the avatar's spell list, and takeBack uses this to
        // know which one to remove.
        Weak<GameSpell> spell;
    };
    struct Worn {
        Id clothesId = 0;
        Id effectId = 0;
    };

    GameAvatar(Id id, const AvatarTemplate* tmpl, GameAccount* account);
    void updateWalk(uint64_t ms);
    void faceTo(float dx);
    void resetTrees();
    void die();
    void _startAim();
    void _stopAim();
    void _stopFire();
    // couldAct has to be taken before the change that might alter it. One who could act and still
    // can, as from standing to walking, keeps the running reload.
    void recheckReload(bool couldAct);
    void queueReloadStart(int64_t delayMs);
    void queueReloadEnd(int64_t delayMs);
    GameSpell* grant(LentSpell& slot);
    // The same number keeps the spell already made. A new one is stored after takeBack, because
    // that empties the slot; a number of 0 thus just takes the spell away.
    void lend(LentSpell& slot, uint32_t tmplId);
    void takeBack(LentSpell& slot);
    void take(GameDropItem& drop, GameItem& item);
    void onEffectEvent(GameEffect& effect, Ev<GameEffect> announcement);
    void on_ClothesUpgrade(Id clothesId);
    void onEnterState();
    void onExitState();
    void on_AttackBegin(BattleAttack& attack);
    void on_DefendBegin(BattleAttack& attack);
    void on_AttackKilled();

    Weak<GameAccount> owner;
    // Not null, as create turns down a missing record; the methods read it untested.
    const AvatarTemplate* tmpl;
    // Not owned, so it has to live until it is cancelled or replaced. Null means that no logic
    // holds the avatar.
    const GeneralGameObjectControlMoveLogic* controlMoveLogic = nullptr;
    int level = 1;
    uint64_t exp = 0;
    int star = 0;
    float hp = 1;
    float shield = 0;
    // NONE counts as inactive, so the avatar does not walk until a first state is set.
    AvatarState state = AVATARSTATE_NONE;
    bool autoFight = false;
    bool underPlayerHandle = true;
    // Runs only while automatic fighting is on and the hand has control; more than 1 hands the
    // avatar to the trees.
    float playerHandleTime = 0;  // seconds
    Weak<GameScene> scene;
    Point2D targetPosition;
    bool turnable = true;
    uint32_t appearanceId;
    bool lock = false;
    bool buy = false;
    Weak<GameWeapon> currentWeapon;
    bool cancelShooting = false;
    uint64_t reloadStartMessageId = 0;
    uint64_t reloadEndMessageId = 0;
    // 0 means that no tick is queued.
    uint64_t hpRecoveryMessageId = 0;
    ReloadState reloadState = RELOAD_NONE;
    uint64_t reloadStartTime = 0;
    int64_t reloadTime = 0;
    std::vector<GamePosition> partnerPositions;
    LentSpell temporarySpell;
    LentSpell tempSkillFirst;
    LentSpell tempSkillSecond;
    bool playingSpell = false;
    Weak<GameSpell> curGameSpell;
    // Set in the constructor, as is monsterAttackList, and used without a null test, so a
    // replacement must not be null.
    Ref<FavoriteManager> favoriteManager;
    Ref<GameMonsterAttackContainer> monsterAttackList;
    int power = 0;
    int collectPower = 0;
    bool temporary = false;
    std::map<uint8_t, Worn> clothes;  // by position
    Ref<GameGene> gene;
    GameCollectBridge collection;
    Id collectEffectId = 0;
    Id chipEffectId = 0;
};

}  // namespace qd
