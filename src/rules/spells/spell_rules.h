// A spell is cast, then acts when the caster's animation, or what it threw, strikes. Most
// differ only in the last step, so a rule names how it is cast and writes out what it does.
//
//     struct BackstabSpellLogic : Cast<Can::always, Tell::self> {
//         void actOn(GeneralGameObject* target, GameSpell* spell) const override { strike(*spell, *target); }
//     };
#pragma once

#include "rules/fighting/combat.h"
#include "world/strategies.h"

namespace qd {

enum class Can {
    always,
    active,
    enemy,    // active and hostile
    inBox,    // active, in front and within the cast range
    nearBox,  // the same with a margin of 1, and nobody else controls the target
};
bool canCast(Can condition, const GeneralGameObject* target, const GameSpell& spell);

// Whom "CastingSpell" names. The caster's view then plays the cast.
enum class Tell { nobody, self, target, targetOrSelf };
void tell(Tell whom, const GeneralGameObject* target, GameSpell& spell);

// One more of a counter that the spell keeps for its cast.
int countUp(GameSpell& spell, const char* name);

// Parameters that go along unchanged, under their own names.
using Names = std::initializer_list<const char*>;
void copyParams(const GameSpell& spell, VariableContainer& to, Names names);
// The caster's new effect of the record that a parameter names, or null.
Ref<GameEffect> effectOf(const GameSpell& spell, const char* parameter, Names copies = {});
bool applyToCaster(GameEffect* effect, const GameSpell& spell);

template <Can can, Tell whom, bool answer = true>
struct Cast : SpellLogic {
    bool canCastTo(const GeneralGameObject* target, const GameSpell* spell) const override {
        return canCast(can, target, *spell);
    }
    bool castTo(GeneralGameObject* target, GameSpell* spell) const override {
        if (!spell) return false;
        tell(whom, target, *spell);
        return answer;
    }
    void actOn(GeneralGameObject*, GameSpell*) const override {}
};

struct GeneralAttackLogic : Cast<Can::nearBox, Tell::targetOrSelf> {
    void actOn(GeneralGameObject* target, GameSpell* spell) const override {
        if (target) strike(*spell, *target);
    }
    void actOn(GeneralGameObject* target, GameAction* step, GameSpell*) const override {
        if (target) strike(*step, *target);
    }
};

}  // namespace qd
