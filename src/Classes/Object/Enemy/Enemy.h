// A monster on the screen. The simulation owns the fight; the view follows its events by id, plays what suits the
// monster's state, shows its wounds and its death, and then removes itself. Its attacks happen in the handlers of its
// animations (Handler/Enemy).
#pragma once

#include "Classes/Object/View/AnimationObject.h"
#include "Classes/Object/View/FighterFeedback.h"
#include "world/monster/GameMonster.h"

class BossHp2;
class EffectIconUI;

class Enemy : public AnimationObject {
 public:
    static Enemy* create(qd::Id monsterId, int skeletonId);  // null without the monster
    Enemy(qd::GameMonster&, int skeletonId);
    ~Enemy() override;

    // --- Its monster. Once that is gone, questions answer null or 0 and orders do nothing ---
    qd::Id getMonsterId() const { return monsterId; }
    qd::GameMonster* getGameMonster() const;
    qd::MonsterState getEnemyState() const;
    int getEnemyType() const;
    bool isActive() const;
    float getSpeed() const;
    void setSpeed(float);
    float getMomentum() const { return getMass() * getSpeed() * getOrientation(); }

    void changeState(qd::MonsterState);  // the dead stay dead
    void stand();
    void walk() { changeState(qd::MONSTERSTATE_FOLLOW); }
    void stun() { changeState(qd::MONSTERSTATE_STUN); }
    void attack(qd::Id targetId);

    // --- Spells ---
    qd::GameSpell* getCurrentSpell();
    void setCurrentSpell(qd::GameSpell*);
    qd::GameSpell* getNextSpell() const;
    void setNextSpell(qd::GameSpell*);
    qd::GameSpell* findSpell(uint32_t tmplId) const;
    uint64_t getLastCastTime() const;
    qd::Range2D getAttackRange() const;
    void updateAttackRange();
    void commitAttack();      // the current spell acts on the current target, if that is still in reach
    void commitBiteAttack();  // on the default target, wherever it is

    // --- Place ---
    void setGamePosition(const qd::GamePosition&);  // of view and monster, unless that is fixed in place
    void moveTo(const qd::GamePosition& place) { setGamePosition(place); }
    void face(float x);  // turns the monster to it; right there, it stays as it is
    // Out of reach, until the move puts it back or, should that be cut short, until the monster next stands.
    void takeOff();
    using AnimationObject::setPosition;
    void setPosition(const Vec2&) override;

    qd::GameOrientation getOriginalOrientation() const override;
    void setOriginalOrientation(qd::GameOrientation) override;
    qd::GameOrientation getOrientation() const override;
    void setOrientation(qd::GameOrientation) override;  // shows the monster's facing, whatever is asked
    qd::GamePosition getGamePosition3D() const override;
    void setGamePosition3D(const qd::GamePosition&) override;  // only the height above the ground
    bool getCollisionState() const override;
    void setCollisionState(bool) override;
    qd::GamePosition getGameBoxWorldPosition() override;
    float getMass() const override;

    // --- Animations ---
    bool playAnimation(const std::string& group) { return play(group, 1, nullptr); }
    bool findAnimation(const std::string& name) { return hasAnimation(name); }
    virtual void standAnimation();
    virtual void walkAnimation();
    virtual void woundAnimation();
    virtual void stunAnimation();
    void standWounded() { playAnimation("standWounded"); }
    void initAnimationHandlers() override;
    // Told how the animation of its entrance has ended.
    void registerSpecialEnterCompeteEvent(Fn<int> callback) { specialEnterCallback = std::move(callback); }
    void specialEnterCompeteCallBack(int reason);

    // --- What it carries ---
    void setShadow(Node* shadow) { feedback.setShadow(shadow); }
    Node* getShadow() const { return feedback.getShadow(); }
    void updateShadowPosition() { feedback.updateShadowPosition(getGamePosition3D().y); }
    void removeShadow() { setShadow(nullptr); }
    void addAniEffect(int skeletonId, const std::string& animation) { feedback.addAniEffect(skeletonId, animation); }
    void clearAniEffects() { feedback.clearAniEffects(); }
    void hideExternGroove();
    void updateExternGroove(float percent);
    void hideMonsterHP() { hideExternGroove(); }
    void addMonsterEffectIcon(int effectInfoId);

    // --- Its end ---
    void setDeathType(int);
    void die(int deathType);  // 0: the type that it has
    void dieInMove();         // the running animation plays on as its death
    void fadeAway();          // another takes its place: still for a second, gone in the next
    void destroy();           // leaves the scene and takes its monster along
    void update(float dt) override;

    void setPhoto(const std::string& picture) { photo = picture; }
    bool isBlockEnable() const { return blockEnable; }

    bool killOnEmerge = false;  // the field was cleared while it came in
    // What its moves, and the objects they launch, remember between two animations.
    bool isControlledMove = false;
    bool isJumping = false;
    bool isLamppostRequested = false;
    bool isOnLamppost = false;
    bool isScallionFlying = false;

    // --- Kept for other callers ---
    float getHP() const;
    void setHP(float);
    float getMaxHP() const;
    void setDeathSpell(qd::GameSpell* spell) { deathSpell = spell; }
    bool checkSpellCooldown() const;
    qd::Range2D getMinimalCastRange() const;
    void setAttackRange(const qd::Range2D&);
    void creepAnimation() { playAnimation("creep"); }
    void flungAnimation() { playAnimation("flung"); }
    void fleeLoop() { playAnimation("fleeLoop"); }
    void showExternGroove();
    void removeMonsterEffectIcon(int effectInfoId);
    int getResourceId() const { return resourceId; }
    unsigned getDroplistId() const { return dropListId; }
    const std::string& getPhoto() const { return photo; }
    void setBlockEnable(bool on) { blockEnable = on; }

 protected:
    void prepare(const AnimationGroups& groups);
    virtual void onSwitchPhase() {}
    virtual std::string deathName() const { return "deathFly"; }
    bool isControlled() const;
    bool playIfKnown(const std::string& group);  // a figure may lack it

    static constexpr int auraTag = 1001;  // of a child that goes at its death

    bool isBreakable;  // now; a spell decides for as long as it is cast
    bool templateBreakable;

 private:
    void subscribeEvents();
    void onEnterState(qd::MonsterState);
    void onStand();
    void onCastingSpell(qd::GameSpell&);
    void giveUpIdleAttack();
    void showMonsterEffectIcon();
    void showIconOf(uint32_t buff);

    // enemy_wounds.cpp
    void onHpChanged(const qd::HpChanged&);
    void onAttackDamageCommited(qd::BattleAttack&);
    void showHitSpark(Vec2 at);
    void knockBack(float distance, float seconds);
    void hitCombo();  // one more for the player's run of hits
    void scrollingJam();
    void onImprisonHappened(const qd::Vine&);
    void onImprisonOverTimeHappened(const qd::AnyDict&);

    // enemy_death.cpp
    void onDeath();
    void playDeath(int deathType);
    void normalDeath(const std::string& name);
    void kickFlyDeath();
    void leaveBehind(int skeletonId, const std::string& animation, Vec2 at, float seconds);

    const qd::Id monsterId;
    const std::string idText;
    const int resourceId;
    const unsigned dropListId;
    std::string photo;
    bool blockEnable = false;
    bool frozen = false;
    bool tookOff = false;
    bool keepsAnimation = false;
    std::optional<float> kickFlyGroundY;  // while it flies
    int64_t lastWoundTime;

    FighterFeedback feedback;
    Sprite* hitSpark;
    Weak<qd::GameSpell> deathSpell;
    Action knockBackAction;
    Action deathAction;
    Weak<BossHp2> externGrooveBar;
    Weak<EffectIconUI> effectIconRow;
    Fn<int> specialEnterCallback;
    base::Listeners listeners;
};
