#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/engine.h"
#include "rules/fighting/combat.h"
#include "world/combat/BattleAttack.h"

class AnimationObject;

// What a spell object works with: its spell, and the step it strikes with if it has one. The caster is looked up at
// each use; once it is gone nobody is found and nothing hits.
//
//     cast.strike(cast.enemiesAround(place, cast.number("radius")));
class Cast {
 public:
    Cast() = default;
    Cast(qd::GameSpell* spell, qd::GameAction* step = nullptr) : spell(spell), step(step) {}
    Cast(qd::GameAction* step) : Cast(step ? step->getSpell() : nullptr, step) {}

    qd::GameSpell* getSpell() const { return spell; }
    qd::GameAction* getStep() const { return step; }
    qd::GeneralGameObject* caster() const { return spell ? spell->getOwner() : nullptr; }
    qd::Id casterId() const { return caster() ? caster()->getId() : 0; }
    AnimationObject* casterView() const;
    qd::GameScene* scene() const { return caster() ? caster()->getScene() : nullptr; }

    // --- Parameters. One that is missing or absurd is one log line that names the spell, and a harmless value ---
    float number(const char* key, float otherwise = 0) const;
    int whole(const char* key, int otherwise = 0) const;
    int count(const char* key) const;      // of things to make: 0 … 100
    float seconds(const char* key) const;  // 0 … 20
    std::string text(const char* key, const std::string& otherwise = "") const;
    // Those that may be left out; one of another kind counts as left out.
    std::optional<int> findWhole(const char* key) const;
    std::optional<float> findReal(const char* key) const;
    const qd::AnyValue& param(const char* key) const { return spell ? spell->getParam(key) : qd::AnyValue::Null; }
    void complain(const std::string& what) const;  // once for each spell record

    // --- Whom it reaches; the height doesn't count ---
    qd::Fighters enemies() const;
    qd::Fighters enemiesAround(const qd::GamePosition& centre, float radius) const;
    qd::Fighters enemiesIn(const engine::Rect& ground) const;

    // --- Hits ---
    using Tuning = engine::Fn<qd::BattleAttack&>;
    // An attack on each, with the step if there is one. Each is tuned before it is queued.
    void strike(const qd::Fighters&, const Tuning& = {}) const;
    // The spell's own rule acts, with the step if there is one.
    void actOn(qd::GeneralGameObject* target) const;
    void actOn(const qd::Fighters&) const;
    void actAt(const qd::GamePosition&) const;  // on nobody; the place stands in "x", "y" and "z" meanwhile

    // --- Effects. The answer is the effect's id, 0 when it was refused ---
    using Variables = qd::Variables;
    qd::Id putEffect(int tmplId, qd::GeneralGameObject& on, const Variables& = {}) const;
    qd::Id putBuff(int effectInfoId, qd::GeneralGameObject& on, const Variables& = {}) const;
    void putBuffOnce(int effectInfoId, qd::GeneralGameObject& on) const;  // unless it carries that effect

    // Takes the step out of the world, unless something else still strikes with it.
    void dropStep();

 private:
    engine::Ref<qd::GameSpell> spell;
    engine::Ref<qd::GameAction> step;
};

// The same for an effect that is made already, such as one whose owner is not the caster. Null passes through.
qd::Id putOn(qd::GeneralGameObject& fighter, qd::GameEffect*, const Cast::Variables& = {});
void cancelEffect(qd::Id effectId);  // nothing when it is gone
