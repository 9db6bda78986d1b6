// What spells and effects are made of: whom they reach, how they hit, what they put on a fighter.
//
//     for (const auto& enemy : enemiesInCircle(*owner, owner->getGamePosition(), 300)) strike(spell, *enemy);
//     apply(newBuff(whole(spell, "effectInfoId"), owner), *target);
#pragma once

#include <optional>
#include <vector>

#include "core/GameObjectManager.h"
#include "world/combat/GameAction.h"
#include "world/combat/GameEffect.h"
#include "world/combat/GameSpell.h"
#include "world/fighter/GeneralGameObject.h"

namespace qd {

class ActionAttack;
class BattleAttack;

// Filters for GameScene::getBattleObjectList. An enemy is hostile and can be hit.
struct GetAllSurroundingEnemies {
    const GeneralGameObject* owner;
    bool operator()(const GeneralGameObject* other) const;
};
struct GetSurroundingEnemies {  // of a spell's owner
    const GameSpell* spell;
    bool operator()(const GeneralGameObject* other) const;
};
struct GetSurroundingEnemiesByRound {
    const GeneralGameObject* owner;
    GamePosition centre;
    float radius;
    bool operator()(const GeneralGameObject* other) const;
};
struct GetEnemiesBySkewDirection {  // hostile and active, and as the eye sees them within a radius of a point
    const GeneralGameObject* owner;
    GamePosition aim;
    float radius;
    float groundFactor;  // by which depth is shortened
    bool operator()(const GeneralGameObject* other) const;
};
struct GetSurroundingEnemiesByRect {
    const GeneralGameObject* owner;
    base::Rect ground;
    bool operator()(const GeneralGameObject* other) const;
};
struct GetEnemiesByFourSides {  // hostile and active, in a band between two points
    const GeneralGameObject* owner;
    GamePosition from;
    GamePosition to;
    float width;
    bool operator()(const GeneralGameObject* other) const;
};

// The same as lists, from the fighter's own scene.
using Fighters = std::vector<Ref<GeneralGameObject>>;
Fighters enemiesOf(const GeneralGameObject& fighter);
Fighters enemiesInCircle(const GeneralGameObject& fighter, const GamePosition& centre, float radius);
Fighters enemiesInRectangle(const GeneralGameObject& fighter, float x, float z, float width, float depth);
Fighters enemiesInBand(const GeneralGameObject& fighter, const GamePosition& from, const GamePosition& to, float width);

float groundDistance(const GamePosition& a, const GamePosition& b);

// Hits. Without a ratio the spell's own counts.
void post(BattleAttack* attack);
ActionAttack* newAttack(GameAction& step, GeneralGameObject& target);  // to be posted; null when the caster is gone
void strike(GameSpell& spell, GeneralGameObject& target, std::optional<float> ratio = {});
void strike(GameAction& step, GeneralGameObject& target, std::optional<float> ratio = {});

// Effects: made, given their variables, then applied. Null effects pass through.
Ref<GameEffect> newEffect(int tmplId, GeneralGameObject* caster);
Ref<GameEffect> newBuff(int effectInfoId, GeneralGameObject* caster);
bool apply(GameEffect* effect, GeneralGameObject& fighter);
void end(GameEffect& effect);  // cancelled and gone

// A step for something that flies or waits. Whoever it is handed to removes it from the world.
Ref<GameAction> newStep(GameSpell& spell);
Ref<GameAction> briefStep(GameSpell& spell);  // for a blow that falls at once; the world never hears of it
// A step that an effect strikes with; the effect's variable "actionId" names it.
GameAction* giveAction(GameEffect& effect, GameSpell& spell);
void takeAction(GameEffect& effect);

GameInstance* instanceOf(const GeneralGameObject& fighter);  // null once its scene is gone
Range2D visibleXOf(const GameScene& scene);                  // the whole scene when nobody looks
Range2D groundInSight(const GameScene& scene, float x);      // the same, but then only the free ground at x
// Where a move to x ends: for the hero before a locked section, for all others at x.
float heldByWall(const GeneralGameObject& fighter, float x);
void moveTo(GeneralGameObject& fighter, const GamePosition& place);  // there, and its view follows

// Takes a fighter out of his own hands, by the name of a rule and with what that reads. The rule ends it, or the same
// holder lets go. One at a time holds him: the last who took him, unless he holds himself, as on a lamp post.
using Variables = std::vector<std::pair<const char*, AnyValue>>;
void forceMove(GeneralGameObject& fighter, const char* rule, const Variables& = {}, Id holder = 0);
void letGo(GeneralGameObject& fighter, Id holder);
bool canBeHeld(const GeneralGameObject& fighter);

// A spell's parameters; 0 when missing.
inline double real(const GameSpell& spell, const std::string& name) { return spell.getParam(name).getDoubleValue(); }
inline int whole(const GameSpell& spell, const std::string& name) { return spell.getParam(name).getIntValue(); }
inline std::string text(const GameSpell& spell, const std::string& name) {
    return spell.getParam(name).getStringValue();
}
inline bool has(const GameSpell& spell, const std::string& name) { return !spell.getParam(name).isNull(); }
inline bool isWhole(const GameSpell& spell, const std::string& name) {
    return spell.getParam(name).valueType() == value_t::Int;
}

// An effect's parameters. One of another kind counts as missing: 2 is no real number, 2.0 is.
std::optional<double> findReal(const GameEffect& effect, const char* name);
inline double strictReal(const GameEffect& effect, const char* name, double otherwise = 0) {
    return findReal(effect, name).value_or(otherwise);
}
int strictWhole(const GameEffect& effect, const char* name, int otherwise = 0);
bool flag(const GameEffect& effect, const char* name, bool otherwise = false);

std::vector<Id> idsOf(const AnyValue& list);

// The object a variable names by its id.
template <class T>
Ref<T> named(const VariableContainer& holder, const char* variable) {
    return findObject<T>(holder.getVariable(variable).getLongValue());
}

}  // namespace qd
