#pragma once

#include "Classes/Object/Spell/SpellObject.h"
#include "world/combat/GameSpellThrowObject.h"
#include "world/events.h"

class SpellThrowObject;

// The body of a thrown object that is a skeleton.
class SpellThrowAnimation : public SpellObject {
 public:
    enum ThrowState { flying, hit, exploding };
    using SpellObject::SpellObject;

    void onAttack() override;
    void destroy() override;  // hides, and takes the whole view along a moment later

    ThrowState throwState = flying;

 private:
    void onFinished(const std::string&, int) override;
};

// What a spell has thrown, on the screen: a picture or a skeleton, with trails and a shadow. It follows the
// simulation's object, deals the damage of its explosion, and takes it out of the world at its own end.
class SpellThrowObject : public Fleeting<Node>, public BaseGameObject {
 public:
    // Null without one of the two. The caller adds it to the same layer.
    static SpellThrowObject* create(qd::GameSpellThrowObject*, Node* layer);
    // Throws the spell's "throwObjectId" from the gun of its caster's view.
    static void fastInit(qd::GameSpell*, qd::GeneralGameObject* owner, AnimationObject* view);
    SpellThrowObject(qd::GameSpellThrowObject&, Node& layer);
    ~SpellThrowObject() override;

    void setOrientation(qd::GameOrientation) override;
    void hit();
    void explosion();
    void attackAround();

    bool turnAlongPath = false;  // points from where it started to where it is

    // --- Kept for other callers ---
    static void fastCreate(qd::GameSpell*, AnimationObject* view);

 private:
    void subscribeEvents();
    void createThrowObject(Node& layer);
    void onPositionChanged(const qd::ThrowMove&);
    void turn(const qd::GameSpellThrowObject&, float flightAngle);
    void onPause(bool paused);
    void onExplosion();
    void endWith(SpellThrowAnimation::ThrowState, const std::string& animation);
    Ref<qd::GameSpellThrowObject> getGameObject() const { return qd::findObject<qd::GameSpellThrowObject>(objectId); }
    void advance(float) override;

    const qd::Id objectId;
    const qd::SpellThrowObjectTemplate& record;
    Vec2 spawnPoint;
    Weak<Sprite> imageSprite;
    Weak<SpellThrowAnimation> throwAnimation;
    Weak<Streak> trails[2];
    Weak<Sprite> shadowSprite;
};
