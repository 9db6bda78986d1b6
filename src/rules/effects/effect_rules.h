// What effects that react, hold or move their host have in common.
//
//     listenToHost(*effect, *host, ev::AttackDamageCommited, [](auto& host, auto& effect, BattleAttack& attack) { … });
#pragma once

#include <initializer_list>
#include <string>

#include "rules/fighting/combat.h"
#include "world/battle_view.h"
#include "world/combat/BattleAttack.h"
#include "world/events.h"
#include "world/monster/GameMonster.h"
#include "world/strategies.h"

namespace qd {

// What react(host, effect) or react(host, effect, data) answers to an event.
template <class Payload, class React>
auto reaction(GameEffect& effect, React react) {
    if constexpr (std::is_invocable_v<React, GeneralGameObject&, GameEffect&>) {
        return [&effect, react] {
            const Ref<GameEffect> keep(&effect);
            if (const Ref<GeneralGameObject> holder{effect.getHolder()}) react(*holder, effect);
        };
    } else {
        return [&effect, react](Payload& data) {
            const Ref<GameEffect> keep(&effect);
            if (const Ref<GeneralGameObject> holder{effect.getHolder()}) react(*holder, effect, data);
        };
    }
}

// Heard for as long as the effect lies on its host, whoever raised it.
template <class Payload, class React>
void listen(GameEffect& effect, GeneralGameObject& host, Ev<Payload> event, React react) {
    effect.watchTarget(&host, event, reaction<Payload>(effect, react));
}

// Only what the host itself raises.
template <class Payload, class React>
void listenToHost(GameEffect& effect, GeneralGameObject& host, Ev<Payload> event, React react) {
    effect.watchOnly(&host, event, reaction<Payload>(effect, react));
}

// react(host, effect)
void whenItDies(GameEffect& effect, GeneralGameObject& host, auto react) {
    listen(effect, host, ev::MonsterDie, [react](GeneralGameObject& host, GameEffect& effect, GameMonster& dead) {
        if (&dead == &host) react(host, effect);
    });
}

// Reactions leave out explosions, thrown-back and splashed damage, so that they don't answer each other.
inline bool isReaction(const BattleAttack& attack) { return attack.getDamagePropertyType() >= ATTACK_EXPLOSION; }

// The group of attributes that "attrGroupId" and "attrItemId" name.
void addAttributeGroup(const GameEffect& effect, const GeneralGameObject& host, int times);

// What a skill gives for good grows by "perLevel" with each level above the first; 1 for anything else.
float levelStrength(const GameEffect& effect);
inline double strengthAtLevel(double perLevel, int level) { return 1 + perLevel * (level - 1); }

// With the effect's "effectRatio"; each stack hits once more.
void strikeByStack(GameAction& step, GameEffect& effect, GeneralGameObject& target);

// The spell that the effect works for, by its "spellId"; null as well when it has no owner.
Ref<GameSpell> spellOf(const GameEffect& effect);

// Out of the battle for a time: held, unseen and not to be hit. And back in it.
void leaveBattle(GeneralGameObject& fighter);
void returnToBattle(GeneralGameObject& fighter);
bool isSentOff(const GeneralGameObject& fighter);  // a partner of the other crew
// Values that go along unchanged.
void copyVariables(const VariableContainer& from, VariableContainer& to, std::initializer_list<const char*> names);

// A buff or effect from the same caster, by the number a variable gives.
void passOn(GameEffect& effect, GeneralGameObject& fighter, const char* effectTmplVariable);
void passOnBuff(GameEffect& effect, GeneralGameObject& fighter, const char* effectInfoVariable);
// Makes a monster hate the effect's caster by so much more. The rule's name is for the log.
void provoke(GeneralGameObject& monster, const GameEffect& effect, int threat, const char* rule);
// Ends every effect of a kind on a fighter.
void endEffects(GeneralGameObject& fighter, uint32_t effectTmplId);

// What the effect shows on or near its host; silent while nobody looks.
FighterView* viewOf(const GeneralGameObject& fighter);
EffectShow pictureAt(int resId, const std::string& animation, const GamePosition& place);  // plays once
void show(const EffectShow& picture);
void endShow(Id on, const std::string& name);  // of one that loops, by the name it was given
// Where a blow met a shield: "resourceId", "animation", "offsetX" to "height".
void showHit(const GameEffect& effect, const GeneralGameObject& host, const BattleAttack& attack);

std::string text(const GameEffect& effect, const char* name);

// A monster's view plays that spell at once, whatever the monster was doing.
void castAtOnce(GeneralGameObject& monster, GameSpell* spell, Id spellId, Id targetId);
void finish(GameEffect& effect);  // its time is over, and it is gone

}  // namespace qd
