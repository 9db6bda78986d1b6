// Every hit of a battle is one attack: who, whom, and a private record of the numbers that
// decide it. BattleActionManager runs it; each step is announced on the owner or the target.
#pragma once

#include <functional>
#include <string>

#include "core/event.h"
#include "world/combat/AttackData.h"
#include "world/types.h"

namespace qd {

class GameAction;
class GameBullet;
class GameSpell;
class GameWeapon;
class GeneralGameObject;
struct SpellTemplate;

class BattleAction {
 public:
    BattleAction(GeneralGameObject* owner, GeneralGameObject* target);
    BattleAction(const BattleAction&) = delete;
    BattleAction& operator=(const BattleAction&) = delete;
    virtual ~BattleAction();
    virtual BaseValue* get(const char* name) const = 0;
    virtual void run() = 0;

    GeneralGameObject* getOwner() const { return owner; }
    GeneralGameObject* getTarget() const { return target; }
    void setTarget(GeneralGameObject* target);

 protected:
    Ref<GeneralGameObject> owner;
    Ref<GeneralGameObject> target;
};

// Where a hit comes from. Reactions to hits skip the last three, so that they don't chain.
enum AttackPropertyType { ATTACK_ORDINARY, ATTACK_GUN, ATTACK_EXPLOSION, ATTACK_REFLECTED, ATTACK_SPLASH };

enum DamageType { DAMAGE_PHYSICAL = 1, DAMAGE_FIRE, DAMAGE_COLD, DAMAGE_LIGHTING, DAMAGE_ACID };

// How to hit: new XAttack(...), then what differs from its defaults (for one built without a
// target: setTarget and initTarget), then BattleActionManager::getInstance()->addAction(attack).
class BattleAttack : public BattleAction {
 public:
    using Handler = std::function<void(BattleAttack&)>;

    BattleAttack(GeneralGameObject* owner, GeneralGameObject* target);
    ~BattleAttack() override;

    BaseValue* get(const char* name) const override;
    void run() override;
    virtual void damageTarget();
    virtual void initOwner();
    virtual float getMomentum() const { return momentum; }
    void setMomentum(float value) { momentum = value; }
    virtual GameOrientation getOrientation() const;
    virtual int getSpellThrowObjectTemplateId() const { return 0; }
    virtual int getHitResId() const { return hitResId; }
    virtual std::string getHitActionName() const { return hitActionName; }
    void setHitEffect(int resId, const std::string& action);  // what the target's view shows
    virtual bool isPlayEffect() const { return playEffect; }
    virtual void setPlayEffect(bool on) { playEffect = on; }
    virtual float calculateHatred();

    void initTarget();
    void reset();
    void registerCompleteHandler(Handler handler) { completeHandler = std::move(handler); }
    void setDamagePropertyType(AttackPropertyType type) { damagePropertyType = type; }
    AttackPropertyType getDamagePropertyType() const { return damagePropertyType; }
    void setDamageAttrType(int type);
    int getDamageType() const;  // DamageType
    void setBreakTarget(bool on);
    bool isBreakTarget() const;
    void setEffectRatio(float ratio);
    float getEffectRatio() const;
    void cancel();  // from "AttackBegin" or "DefendBegin": no damage

    bool isDodge() const { return dodged; }
    bool isCritical() const { return critical; }
    void setCritical(bool on) { critical = on; }
    bool isBlocked() const { return blocked; }
    bool isKilled() const { return killed; }
    float getDamage() const { return damage; }
    void setDamage(float value) { damage = value; }  // between the calculation and the blow
    float getCalculatedDamage() const { return calculatedDamage; }
    float getRealDamage() const { return realDamage; }
    float getHatred() const { return hatred; }

    // The steps of the formula.
    float calculateDamageFactor();
    float calculateDamageBeAddPercent(float value) const;
    float calculateDamageResist(float value);
    float getTargetAttirbuteResistPercent() const;
    float getOwnerAttrAddPercent() const;
    float getTargetAttrAssist() const;
    float getSunderResist() const;

    AttackRecord data;  // what owner and target brought along

    // --- Kept for other callers ---
    int getDamageAttriType() const { return getDamageType(); }

 protected:
    void takeFrom(const SpellTemplate&);
    bool canBeHurt() const;
    void applyDamage();  // hp, death, threat and their announcements
    void complete();
    void tell(GeneralGameObject* fighter, Ev<BattleAttack> event);

    float calculatedDamage = 0;
    float damage = 0;
    float realDamage = 0;
    float hatred = 0;
    float momentum = 0;
    bool critical = false;
    bool blocked = false;
    bool killed = false;
    bool dodged = false;
    AttackPropertyType damagePropertyType = ATTACK_ORDINARY;
    int hitResId = 0;
    std::string hitActionName;
    bool playEffect = false;
    Handler completeHandler;
};

class SpellAttack : public BattleAttack {
 public:
    SpellAttack(GameSpell* spell, GeneralGameObject* target);
    ~SpellAttack() override;
    GameSpell* getSpell() const { return spell; }

 protected:
    Ref<GameSpell> spell;
};

// One step of a spell, with the owner's strength at the moment the step was made.
class ActionAttack : public SpellAttack {
 public:
    explicit ActionAttack(GameAction* action);
    ~ActionAttack() override;
    void initOwner() override;
    void initOwnerByAction(GameAction* action);
    int getSpellThrowObjectTemplateId() const override { return spellThrowObjectTemplateId; }
    GameAction* getAction() const { return action; }

    int spellThrowObjectTemplateId = 0;

 private:
    Ref<GameAction> action;
};

class GunAttack : public BattleAttack {
 public:
    GunAttack(GeneralGameObject* owner, GeneralGameObject* target, const GameWeapon* weapon);
};

class BulletAttack : public BattleAttack {
 public:
    BulletAttack(GameBullet* bullet, GeneralGameObject* target);
    ~BulletAttack() override;
    float getMomentum() const override;
    GameOrientation getOrientation() const override;
    GameBullet* getBullet() const { return bullet; }

 private:
    Ref<GameBullet> bullet;
};

class NoTargetAttack : public BattleAttack {
 public:
    explicit NoTargetAttack(GameSpell* spell);
    ~NoTargetAttack() override;

 private:
    Ref<GameSpell> spell;
};

// A fixed amount of damage.
class NoCalBattleAttack : public BattleAttack {
 public:
    NoCalBattleAttack(GeneralGameObject* owner, GeneralGameObject* target, float value);
    void damageTarget() override;
    int getSpellThrowObjectTemplateId() const override { return spellThrowObjectTemplateId; }

    int spellThrowObjectTemplateId = 0;
};

// Damage thrown back; the fighter that reflects is the owner.
class ReboundAttack : public BattleAttack {
 public:
    ReboundAttack(GeneralGameObject* owner, GeneralGameObject* target, float value, int damageType);
    void damageTarget() override;
};

class RecoveryHpBattleAttack : public BattleAttack {
 public:
    // ratio 0: the spell's own.
    RecoveryHpBattleAttack(GameSpell* spell, GeneralGameObject* target, float ratio);
    ~RecoveryHpBattleAttack() override;
    void initOwner() override;
    virtual void initTarget();
    virtual void calcTreatmentValue();
    void damageTarget() override;

 private:
    Ref<GameSpell> spell;
    float treatmentRatio;
};

}  // namespace qd
