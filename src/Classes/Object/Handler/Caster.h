// Whoever plays a move: its view, its fighter and the spell, for the length of one call. A move that needs no more than
// this is written once and serves creatures, bosses and partners:
//
//     void strikeAround(const Caster& caster) {
//         for (const auto& enemy : caster.enemiesAround(caster.number("radius"))) qd::strike(caster.spell, *enemy);
//     }
//
//     partner.event("PartnerAnimationEvent_onDefenseAttack", withSpell(strikeAround));
#pragma once

#include <optional>

#include "Classes/Object/Handler/HandlerTable.h"
#include "Classes/Object/Spell/SpellObject.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "world/instance/GameScene.h"

class SpellThrowObject;
namespace qd {
class GameSpellThrowObject;
}

struct Caster : Cast {
    // None without the spell, its owner, that one's scene or a battle on the screen.
    static std::optional<Caster> of(AnimationObject& view, qd::GameSpell*);

    AnimationObject& view;
    qd::GeneralGameObject& self;
    qd::GameSpell& spell;
    qd::GameScene& scene;
    BattleField& field;
    Node& logic;  // the layer of the fighters
    Node& under;  // the ground below them
    Landscape& land = field.landscape();
    Ref<qd::GeneralGameObject> keptSelf = &self;

    bool has(const char* key) const { return !param(key).isNull(); }
    float positive(const char* key) const;  // a parameter that one divides by

    // --- What the spell remembers during a move ---
    const qd::AnyValue& recall(const char* name) const { return spell.getVariable(name); }
    void remember(const char* name, const qd::AnyValue& value) const { spell.setVariable(name, value); }
    void forget(std::initializer_list<const char*> names) const;
    using PlaceNames = std::array<const char*, 3>;
    void rememberPlace(const PlaceNames&, const qd::GamePosition&) const;
    qd::GamePosition recallPlace(const PlaceNames&) const;
    void forgetPlace(const PlaceNames& names) const { forget({names[0], names[1], names[2]}); }
    // Takes one round of the animation that has just ended off "duration"; answers what is left.
    float countDown() const;

    // --- Places ---
    const qd::GamePosition& position() const { return self.getGamePosition(); }
    int facing() const { return self.getOrientation(); }
    qd::GamePosition launch(const std::string& bone) const { return view.getBoneLaunchPosition(bone); }
    qd::GamePosition ground(const std::string& bone) const;  // the bone's x and height, at the caster's depth
    float middleDepth() const { return (scene.getGroudDown() + scene.getGroudUp()) / 2; }
    qd::GamePosition middleOfScreen() const;
    qd::GamePosition randomFreePlace() const;  // in sight

    // --- Others; a target that is not active counts as none ---
    qd::GeneralGameObject* target() const;
    qd::GeneralGameObject* defaultTarget() const;
    using Cast::enemiesAround;
    qd::Fighters enemiesAround(float radius) const { return enemiesAround(position(), radius); }
    qd::Fighters enemiesAhead(const qd::GamePosition& from, float length, float halfDepth) const;
    qd::Fighters enemiesInReach() const;  // ahead, within the spell's cast range

    // --- Effects of the caster, by the parameter that names their record; null when they don't take ---
    qd::GameEffect* castEffect(const char* key, qd::GeneralGameObject& on) const;
    qd::GameEffect* castBuff(const char* key, qd::GeneralGameObject& on) const;
    void endEffect(const char* variable) const;  // the one that the spell remembers; it is forgotten

    // --- Things ---
    // A new "throwObjectId", not yet on its way; then its view, as it leaves.
    Ref<qd::GameSpellThrowObject> newThrowObject(const char* key = "throwObjectId") const;
    SpellThrowObject* release(qd::GameSpellThrowObject&, bool turning = false) const;
    // Both at once. Null when there is no such record.
    SpellThrowObject* throwObject(const std::string& bone, float angle = 0, bool turning = false) const;
    SpellObject* show(Node& parent, int skeletonId, const std::string& animation, Vec2 at, int z = 0) const;  // looping
    void warnOnGround(const std::string& name = "") const;  // a ring of "radius" that follows the caster
    void stopGroundWarning() const;
    void stopControlManagers() const;

    // --- Later; nothing happens once the view or the spell is gone ---
    Fn<> bound(Fn<const Caster&> step) const;
    Action later(Fn<const Caster&> step) const { return call(bound(std::move(step))); }
    // A flash that loops where the caster stands. Each of its rounds ends with the step, until that destroys it.
    // Null when there is no such skeleton.
    SpellObject* flash(Fn<const Caster&, SpellObject&> step) const;
    // Step i comes after a wait of pause(i) seconds, whatever the view plays meanwhile.
    void series(int steps, std::function<float(int)> pause, Fn<const Caster&, int> step) const;
    void series(int steps, float interval, Fn<const Caster&, int> step) const;  // the first at once
};

// A move as the handler of a cue, a start or an animation's end. Without a caster nothing happens and the group goes
// on, as it does after a move that answers nothing. `Who` is Caster, or one that knows more of its kind of view.
template <class Who, class Result>
auto withSpell(Result (*move)(const Who&)) {
    return [move](auto& view) -> int {
        const std::optional<Who> caster = Who::of(view, view.getCurrentSpell());
        if constexpr (std::is_void_v<Result>) {
            if (caster) move(*caster);
            return ANIMATION_NEXT;
        } else {
            return caster ? move(*caster) : ANIMATION_NEXT;
        }
    };
}

template <class Who>
auto withSpell(void (*move)(const Who&, const SkeletonEvent&)) {
    return [move](auto& view, const SkeletonEvent& cue) {
        if (const std::optional<Who> caster = Who::of(view, view.getCurrentSpell())) move(*caster, cue);
    };
}

// The handler of a group's end: tidies up after the group's own spell however it ends, then stands if it was done.
template <class Who>
auto tidyAndStand(void (*tidy)(const Who&)) {
    return [tidy](auto& view, int reason, qd::GameSpell* spell) {
        if (const std::optional<Who> caster = Who::of(view, spell)) tidy(*caster);
        if (reason == GROUP_DONE) view.stand();
    };
}
