// What spell objects ask of the battle field. Outside a battle each gives null or does nothing.
// On the ground a point or a rectangle is (x, depth).
#pragma once

#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Utils/UITools.h"
#include "world/fighter/GeneralGameObject.h"

namespace qd {
class GameAvatar;
struct MonsterSequence;
}  // namespace qd

engine::Node* fighterLayer();
engine::Node* groundLayer();
qd::GameScene* sceneOnField();
qd::GameAvatar* heroOnField();
AnimationObject* viewOfFighter(qd::Id);
qd::GeneralGameObject* activeFighter(qd::Id);  // null too when it is dead

// For a monster or a partner: moves it with its view; keeps its move's animation looping.
void placeFighter(qd::Id, const qd::GamePosition&);
void keepCasting(qd::Id, bool on);

// One monster, brought by the section of another. 0 when none came.
qd::Id spawnBeside(qd::Id otherMonster, qd::MonsterSequence, engine::Vec2 ground);
void dismissMonster(qd::Id, int deathType);  // it dies and leaves no shadow

inline engine::Vec2 groundOf(const qd::GamePosition& place) { return {place.x, place.z}; }
inline qd::GamePosition groundUnder(engine::Vec2 screen) { return {screen.x, 0, screen.y / groundFactor}; }
inline qd::GamePosition movedBy(const qd::GamePosition& place, engine::Vec2 way) {
    return {place.x + way.x, place.y, place.z + way.y};
}
inline engine::Rect rectAround(const qd::GamePosition& centre, float width, float depth) {
    return {centre.x - width / 2, centre.z - depth / 2, width, depth};
}
inline engine::Rect rectAhead(const qd::GamePosition& from, int facing, float length, float depth) {
    return {facing == -1 ? from.x - length : from.x, from.z - depth / 2, length, depth};
}
// Of length 1. From a place to itself: the way one faces.
engine::Vec2 directionTo(const qd::GamePosition& from, const qd::GamePosition& to, int facing);
// On the screen, at a share of its height.
engine::Vec2 pointOn(const qd::GeneralGameObject& fighter, float share);
