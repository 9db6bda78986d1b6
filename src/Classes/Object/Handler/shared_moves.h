// The moves, and steps of moves, that enemies and partners have in common. Each reads its numbers from the spell. Those
// that answer an int end an animation.
#pragma once

#include <vector>

#include "Classes/Object/Handler/Caster.h"

// --- Blows ---
void actWithoutTarget(const Caster&);  // the spell's rule finds whom it hits
void strikeAround(const Caster&);
void countStep(const Caster&);  // of a combo
bool endCombo(const Caster&);   // true, half of the time after three steps: "nextSepll" follows

// --- Thrown and shot ---
// Spread round 0 and none beyond 90: (5, 30) is 0, 30, -30, 60, -60, and (4, 30) is 15, -15, 45, -45.
std::vector<int> fanAngles(int count, int step);
std::vector<int> fanAngles(const Caster&);
void throwFan(const Caster&);
void throwKnife(const Caster&);
void throwRing(const Caster&);
void throwColdCones(const Caster&);
void sendThreeFireballs(const Caster&);
void showAimingLine(const Caster&);
void shootAirBolt(const Caster&);
void callAirRain(const Caster&);  // round the target, else the default target, else the middle of the screen
void drawBolt(const Caster&, qd::GeneralGameObject& from, qd::GeneralGameObject& to);
void forkLightning(const Caster&);

// --- On the ground and over the screen ---
void cutEarth(const Caster&);
void enchant(const Caster&, const qd::GamePosition&);
void flashScreen(const Caster&);

// An effect that goes on hitting takes a step of the spell along.
void applyWithStep(qd::GameEffect*, qd::GameSpell&, qd::GeneralGameObject& on);

// Hands the view to a spell object that steers it.
template <class Manager>
void runManager(const Caster& caster) {
    auto* manager = Manager::create(&caster.spell, &caster.view);
    caster.logic.addChild(manager);
    manager->run();
}

// --- The guard: a buff and a ring for "duration" seconds ---
void startGuardCountdown(const Caster&);
void raiseGuard(const Caster&);
int holdGuard(const Caster&);
void dropGuard(const Caster&);

// --- The frenzy: it draws enemies in for "duration" seconds ---
void startFrenzy(const Caster&);
int loopForDuration(const Caster&);
void endFrenzy(const Caster&);

// --- Stealth: thorns burst from the ground while the caster is hidden ---
void enterStealth(const Caster&);
int waitInStealth(const Caster&);
void leaveStealth(const Caster&);

// --- The backstab ---
qd::GeneralGameObject* backstabVictim(const Caster&);  // the one it was given, else the default target
bool stepBehindVictim(const Caster&);                  // false: there is none
void backstab(const Caster&);
