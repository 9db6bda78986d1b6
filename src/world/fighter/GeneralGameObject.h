// Everything that has a place in a fight: avatars, partners, monsters, bullets, weapons,
// thrown objects. Holds place, boxes, facing and camp, the effects lying on it and the
// spells it owns, and declares what rules may ask of any fighter.
#pragma once

#include "core/AttributeRecord.h"
#include "core/GameObject.h"
#include "core/VariableContainer.h"
#include "world/containers.h"
#include "world/types.h"

namespace qd {

class BattleAttack;
class GameMonsterAttackContainer;
class GeneralGameObjectControlMoveLogic;
struct SpellGroup;

// What becomes of an effect that meets those already lying on a fighter.
enum Superposition { EFFECT_ADDED, EFFECT_STACKED, EFFECT_REPLACES, EFFECT_REFUSED };

class GeneralGameObject : public GameObject,
                          public GameEffectContainer,
                          public GameSpellContainer,
                          public VariableContainer {
 public:
    explicit GeneralGameObject(Id id);
    ~GeneralGameObject() override;

    void onClean() override;  // its effects and spells leave the world; no rule is asked any more

    // All its attributes at once; null for an object without any.
    virtual const AttributeRecord* getRecord() const { return nullptr; }

    // Attributes and effects.
    virtual void resetEffectAttributes() {}
    virtual void calcEffectAttributes() {}
    virtual void clearNonStaticGameEffects();
    virtual void clearGameEffectByType(int type);
    void unloadEffects();  // all of them go at once, and nobody is told
    Superposition handleEffectSuperposition(GameEffect* incoming);
    Superposition handlePower(GameEffect* existing, GameEffect* incoming);

    // Its own part in a hit and in its effects, before everyone hears of them.
    virtual void onAttackBegin(BattleAttack&) {}
    virtual void onDefendBegin(BattleAttack&) {}
    virtual void onDamageCommited(BattleAttack&) {}
    virtual void onEffectsChanged() {}

    // Life.
    virtual float getHp() const = 0;
    virtual void setHp(float value, bool showEffect) = 0;
    virtual float getHpPercent() const { return 0; }
    virtual float getShield() const { return 0; }
    virtual void setShield(float) {}
    virtual int getLevel() const = 0;
    virtual bool isActive() const = 0;
    virtual bool isCanAttacked() const;
    virtual int getMonsterType() const { return 0; }  // of nothing else
    virtual bool takesEffects() const { return true; }
    virtual GameScene* getScene() const { return nullptr; }
    virtual void stand() {}  // the stunned go on swaying
    virtual void roam() {}
    virtual float getSpeed() const { return 0; }

    // It stands still, and the clocks of its spells with it.
    virtual void pause();
    virtual void resume();
    bool paused = false;

    // Friend or foe.
    virtual bool checkTargetCamp(const GeneralGameObject* other) const { return camp == other->camp; }
    virtual bool checkTargetType(const GeneralGameObject* other, int mask) const;
    virtual bool checkGameAvatar(const GeneralGameObject*, int /*mask*/) const { return false; }
    virtual bool checkGameMonster(const GeneralGameObject*, int /*mask*/) const { return false; }
    virtual bool checkGamePartner(const GeneralGameObject*, int /*mask*/) const { return false; }
    virtual bool checkGameBullet(const GeneralGameObject*, int /*mask*/) const { return false; }

    // Place and movement.
    virtual const GamePosition& getGamePosition() const { return gamePosition; }
    virtual void setGamePosition(const GamePosition& position);
    virtual const GamePosition& getOriginalGamePosition() const { return originalGamePosition; }
    virtual void setOriginalGamePosition(const GamePosition& position) { originalGamePosition = position; }
    const GamePosition& getPreviousGamePosition() const { return previousGamePosition; }
    void setPreviousGamePosition(const GamePosition& position) { previousGamePosition = position; }
    virtual GameOrientation getOriginalOrientation() const { return originalOrientation; }
    virtual void setOriginalOrientation(GameOrientation facing) { originalOrientation = facing; }
    virtual GameOrientation getOrientation() const { return orientation; }
    virtual void setOrientation(GameOrientation facing);
    virtual void moveBy(const Point2D& /*delta*/) {}
    virtual void updateVelocity(const GamePosition& /*target*/) {}
    void setVelocity(const Point2D& v) { velocity = v; }
    const Point2D& getVelocity() const { return velocity; }

    // Boxes and distances.
    const Point2D& getBoxPosition() const { return boxPosition; }
    void setBoxPosition(const Point2D& offset) { boxPosition = offset; }
    const GamePosition& getBoxSize() const { return boxSize; }
    void setBoxSize(const GamePosition& size) { boxSize = size; }
    const GamePosition& getBlockSize() const { return blockSize; }
    void setBlockSize(const GamePosition& size) { blockSize = size; }
    GamePosition getBoxGamePosition() const;
    GamePosition getPreviousBoxGamePosition() const;
    bool getCollisionState() const { return collisionState; }
    void setCollisionState(bool on) { collisionState = on; }
    base::Rect getGameCollisionRect(bool swept) const;
    bool intersectsObject(const GeneralGameObject* other) const;
    float getDistanceSquare(const GeneralGameObject* other) const;
    bool checkDistance(const GeneralGameObject* other, float distance) const;
    virtual Range2D getCastRange() const { return castRange; }
    virtual void setCastRange(const Range2D&) {}

    // Threat. Fighters without a list answer 0 and keep nothing.
    virtual int getMyFavorite() const { return 0; }  // how much others like to aim at it
    virtual GameMonsterAttackContainer* getMonsterAttackList() const { return nullptr; }
    virtual int getHatred(Id) const { return 0; }
    virtual int addHatred(GeneralGameObject*, int /*amount*/) { return 0; }
    virtual int changeHatredByScale(GeneralGameObject*, float) { return 0; }
    virtual int addHatredByScale(GeneralGameObject*, float) { return 0; }
    virtual int clearHatred(GeneralGameObject*) { return 0; }
    virtual bool checkInHatred(GeneralGameObject*) const { return false; }
    virtual int getHartedSize() const { return 0; }
    virtual int clearHatredWithGid(Id) { return 0; }
    virtual void reCalDefaultTarget() {}
    virtual bool isJoinHateList() const { return true; }
    virtual int getInithatredDictId() const { return inithatredDictId; }
    virtual void setInithatredDictId(int id) { inithatredDictId = id; }

    // Control by others.
    void setControlled(bool on, Id controller);
    bool isControlled() const { return controlled; }
    virtual bool canBeExternalControl() const { return true; }
    virtual void enterExternalControl(const GeneralGameObjectControlMoveLogic*) {}
    virtual void externalControlComplete() {}
    virtual bool isBeExternalControl() const { return false; }

    virtual GeneralGameObject* getCurrentTarget() const { return nullptr; }
    virtual GeneralGameObject* getDefaultTarget() { return nullptr; }
    virtual void setExtraTargetId(Id) {}
    virtual void refreshTimer_Buff() {}
    virtual bool isTimeOut_Buff(float /*seconds*/) const { return false; }
    virtual const SpellGroup* getSelectSpellGroup(int /*group*/) const { return nullptr; }

    int camp = 0;
    int campGroup = 0;
    float mass = 0;
    bool positionLocked = false;  // while set, the object can't be moved

    // --- Kept for other callers ---
    Id getControllerId() const { return controllerId; }
    // By element: 0 physical, 1 fire, 2 cold, 3 lighting, 4 acid; physical for any other.
    BaseValue* getResistValue(int element) const;
    BaseValue* getAttrDamageAttriAddPercent(int element) const;
    BaseValue* getAttrDamageAttriResistPercent(int element) const;
    virtual bool checkTargetCampGroup(const GeneralGameObject* other) const { return campGroup == other->campGroup; }
    virtual bool isCanControlable() const { return true; }

 protected:
    void announcePosition();  // "UpdateGeneralGameObjectPosition"
    // The health that is left when the greatest changes. Who lives keeps at least 1.
    static float healthUnder(float max, float formerMax, float hp);
    static constexpr float trifle = 0.1f;  // so small a change leaves it alone

    Point2D velocity;
    Range2D castRange;
    GamePosition gamePosition;
    GamePosition originalGamePosition;
    GamePosition previousGamePosition;
    GameOrientation orientation = -1;
    GameOrientation originalOrientation = -1;
    Point2D boxPosition;  // of the collision box, from the feet, in x and z
    GamePosition boxSize;
    GamePosition blockSize;
    bool collisionState = true;
    int inithatredDictId = -1;
    bool controlled = false;
    Id controllerId = 0;
};

// A fighter with the attributes of one kind.
template <class Data>
class GeneralGameObjectTmpl : public GeneralGameObject {
 public:
    using GeneralGameObject::GeneralGameObject;

    BaseValue* get(const char* name) const override { return data.get(name); }
    const AttributeRecord* getRecord() const override { return data; }

 protected:
    RecordOf<Data> data;
};

}  // namespace qd
