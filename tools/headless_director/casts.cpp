/*
 * Plays the blow and the end of a cast without its animation. playBlow and playEnd look up the
 * logicType of the spell's template in one table, which holds a function for either moment or
 * leaves it out. Many blows first leave places and sizes as variables on the spell or on a step;
 * this must come before the spell acts. The ends clear up after the cast, and playEnd then reports
 * whether the caster goes on.
 */
#include "headless_director/casts.h"

#include <algorithm>
#include <map>
#include <string_view>

#include "Classes/Template/SpellTemplate.h"
#include "rules/effects/effect_rules.h"
#include "rules/fighting/bombs.h"
#include "rules/fighting/monster_life.h"
#include "world/GameWorld.h"
#include "world/monster/GameMonster.h"

namespace qd {

namespace {

using Target = GeneralGameObject;

// Only x moves, towards the side the owner faces: from x 300, a range of 120 and an orientation of
// -1 lead to 180.
GamePosition endOfReach(const GameSpell& spell) {
    GamePosition place = spell.getOwner()->getGamePosition();
    place.x += spell.getOwner()->getOrientation() * spell.getCastRangeX();
    return place;
}

// A hero's skill names no enemy, and goes straight ahead.
GamePosition aimOf(const GameSpell& spell, const Target& target) {
    // Compares addresses, so a cast without an enemy must be played with the spell's own owner as
    // the target.
    return &target == spell.getOwner() ? endOfReach(spell) : target.getGamePosition();
}

void note(GameSpell& spell, const GamePosition& place, const char* x, const char* y, const char* z) {
    spell.setVariable(x, place.x);
    spell.setVariable(y, place.y);
    spell.setVariable(z, place.z);
}

// The blow.

void act(GameSpell& spell, Target& target) { spell.actOn(&target); }
void actWithStep(GameSpell& spell, Target& target) { spell.actOn(&target, briefStep(spell)); }

void fallOnTarget(GameSpell& spell, Target& target) {
    note(spell, aimOf(spell, target), "x", "y", "z");
    act(spell, target);
}

void goToTarget(GameSpell& spell, Target& target) {
    note(spell, aimOf(spell, target), "posX", "posY", "posZ");
    act(spell, target);
}

void throwBomb(GameSpell& spell, Target& target) {
    noteBomb(spell, 1, aimOf(spell, target));
    burstBomb(spell, 1);
}

// Here the place goes on the step instead of the spell, as doubles and without its y.
void throwNote(GameSpell& spell, Target& target) {
    const auto step = briefStep(spell);
    step->setVariable("bombX", double(aimOf(spell, target).x));
    step->setVariable("bombZ", double(aimOf(spell, target).z));
    spell.actOn(&target, step);
}

void stamp(GameSpell& spell, Target& target) {
    note(spell, spell.getOwner()->getGamePosition(), "avatarX", "avatarY", "avatarZ");
    spell.setVariable("castRange", spell.getCastRangeX());
    act(spell, target);
}

// Acts twice, before and after the owner has moved to the target. isJump goes only at the very
// end, so both acts still find it if it was set.
void leap(GameSpell& spell, Target& target) {
    act(spell, target);
    moveTo(*spell.getOwner(), target.getGamePosition());
    act(spell, target);
    spell.removeVariable("isJump");
}

void sendBeam(GameSpell& spell, Target& target) {
    note(spell, spell.getOwner()->getGamePosition(), "x1", "y", "z");
    spell.setVariable("x2", endOfReach(spell).x);
    act(spell, target);
}

// The area is a rectangle whose x is the left edge, whichever way the owner faces, and whose y
// comes from the owner's z. From x 300 and z 50, facing -1 with a range of 120 by 20, it is x 180,
// y 30, width 120 and height 40.
void sendLaser(GameSpell& spell, Target&) {
    const GamePosition& from = spell.getOwner()->getGamePosition();
    spell.setVariable("x", std::min(from.x, endOfReach(spell).x));
    spell.setVariable("y", from.z - spell.getCastRangeY());
    spell.setVariable("width", spell.getCastRangeX());
    spell.setVariable("height", 2 * spell.getCastRangeY());
    act(spell, *spell.getOwner());
}

void blowUp(GameSpell& spell, Target&) {
    auto* monster = dynamic_cast<GameMonster*>(spell.getOwner());
    if (!monster) return;
    const auto step = briefStep(spell);
    for (const auto& enemy : enemiesInCircle(*monster, monster->getGamePosition(), real(spell, "radius")))
        spell.actOn(enemy, step);
    // Last, so that the owner enters its death state only after the spell has acted on the enemies
    // around it.
    monster->setMonsterState(MONSTERSTATE_DEATH);
}

void backstab(GameSpell& spell, Target& target) {
    const auto victim = named<Target>(*spell.getOwner(), "backstabTargetId");
    // Once backstabDead is set, no blow lands. Otherwise the victim noted on the owner comes
    // first, and the given target stands in when that one is gone or inactive.
    if (spell.getOwner()->getVariable("backstabDead").getBoolValue()) return;
    act(spell, victim && victim->isActive() ? *victim : target);
}

// The end.

void endWhirl(GameSpell& spell) {
    if (const auto whirl = named<GameEffect>(spell, "whirlwindEffectId")) end(*whirl);
}

void endFrenzy(GameSpell& spell) {
    for (const char* name : {"effectIdOne", "effectIdTwo"})
        if (const auto effect = named<GameEffect>(spell, name)) finish(*effect);
}

void endRoar(GameSpell& spell) { spell.setVariable("roarRandomStoneed", true); }
void forgetHits(GameSpell& spell) { spell.removeVariable("damageCount"); }

void freeMosquitoes(GameSpell& spell) {
    for (const Id id : idsOf(spell.getVariable("mosquitoList")))
        if (const auto fighter = findObject<Target>(id); fighter && fighter->isActive()) returnToBattle(*fighter);
    spell.removeVariable("mosquitoList");
}

void hide(GameSpell& spell) { hideBehindCopies(*spell.getOwner()); }

void endCopy(GameSpell& spell) {
    if (auto* copy = dynamic_cast<GameMonster*>(spell.getOwner())) endBackstab(*copy);
}

struct Animation {
    void (*blow)(GameSpell&, Target&) = nullptr;  // none: it acts on a target that is still in reach
    void (*end)(GameSpell&) = nullptr;
};

// An entry with one function, like {sendBeam}, leaves the end null. A rule that is not in the
// table gets an empty Animation: a plain act within reach, and nothing to tidy.
Animation animationOf(const GameSpell& spell) {
    static const std::map<std::string_view, Animation> byRule = {
        {"BackstabSpellLogic", {backstab, endCopy}},
        {"BeamAttackLogic", {sendBeam}},
        {"ChangeMosquitoLogic", {act, freeMosquitoes}},
        {"ElectricBoltLogic", {fallOnTarget}},
        {"FrogAttackLogic", {leap}},
        {"GeneralBombLogic", {throwBomb}},
        {"GeneralStoneLogic", {fallOnTarget}},
        {"IcePrisonSpellLogic", {act}},
        {"LaserBeamAttackLogic", {sendLaser}},
        {"LightningChainLogic", {nullptr, forgetHits}},
        {"MagneticGrenadeLogic", {goToTarget}},
        {"MultipleSelfSpellLogic", {act, hide}},
        {"NightFrenzyLogic", {goToTarget, endFrenzy}},
        {"NoteBombLogic", {throwNote}},
        {"RabbitThreeAttackLogic", {nullptr, forgetHits}},
        {"RandomBombsLogic", {throwBomb}},
        {"RandomRegionalAttackLogic", {nullptr, endRoar}},
        {"RandomStoneLogic", {actWithStep}},
        {"RangeAttackByPositionLogic", {fallOnTarget}},
        {"RoseVineLogic", {actWithStep}},
        {"SelfExplosionInitiativeLogic", {blowUp}},
        {"StormAttackLogic", {act}},
        {"SumoAttackLogic", {stamp}},
        {"WhirlwindLogic", {act, endWhirl}},
    };
    const auto found = byRule.find(spell.getTemplate()->logicType);
    return found == byRule.end() ? Animation{} : found->second;
}

}  // namespace

void playBlow(GameSpell& spell, GeneralGameObject& target) {
    // A blow from the table gets its target unchecked; canCastTo guards only the plain act.
    if (const auto blow = animationOf(spell).blow) return blow(spell, target);
    if (spell.canCastTo(&target)) spell.actOn(&target);
}

Caster playEnd(GameSpell& spell) {
    // Tidies before the link is followed, and also when the cast goes on.
    if (const auto tidy = animationOf(spell).end) tidy(spell);
    return followLink(spell, true) ? Caster::goesOn : Caster::isDone;
}

}  // namespace qd
