// What a monster's view decides in a fight. The real views and their stand-in without a screen both call these.
#pragma once

#include "world/monster/GameMonster.h"

namespace qd {

void readyMonster(GameMonster&);  // it has come in: it begins to think and can be hit

// The blow of an animation: the current spell acts on the current target, if that is still in reach.
void commitAttack(GameMonster&);
void commitBiteAttack(GameMonster&);  // on the default target, wherever it is

// How far a hit pushes a monster that can be pushed, and how far a critical one throws it that kills it.
float knockBackOf(const BattleAttack&, const GameMonster&);
float deathThrowOf(const BattleAttack&);

void killMonster(GameMonster&, int deathType);     // 0, or a monster with a negative type: the type stays
void dieOfHit(GameMonster&, const BattleAttack&);  // if that killed it; one that is in the air dies when it lands

// A boss that changes its phase without a spell.
bool switchesPhaseAtOnce(const GameMonster&);
void endPhaseSwitch(GameMonster&);

// At the end of a spell that another one began: that one is cast again while it has appearances left. True if it is.
bool followLink(GameSpell&, bool isDone);

// A boss is away while its copies fight. The first that has struck brings it back, and each dies of its stroke.
void hideBehindCopies(GeneralGameObject& boss);
GameMonster* endBackstab(GameMonster& copy);  // the boss, if it has come back

}  // namespace qd
