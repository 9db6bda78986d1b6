/*
 * Keeps an area effect on the ground through an entrance, a standing phase and a death.
 * LastingObject registers the three groups, starts the entrance and finds the enemies in the area.
 * EarthCutting and RandomRegionDot read their values from the spell in their constructors, while
 * RoseVine::create() is handed them. The duration has to be known before playEnter(), which fixes
 * the end from it.
 */
#include "Classes/Object/Spell/Ground/LastingObject.h"

namespace {
const Vec2 sunkIntoGround{0, -10};
}

LastingObject::LastingObject(int skeletonId, Cast cast, const std::string& className, const char* standing)
    : SpellObject(skeletonId, std::move(cast)), standing(standing) {
    // The standing group's name varies, but its handler always ends in "stand": "effectLoop" of
    // RandomRegionDot goes to "RandomRegionDotAnimationGroup_stand".
    const std::pair<const char*, const char*> handled[] = {
        {"specialEnter", "specialEnter"}, {standing, "stand"}, {"death", "death"}};
    for (const auto& [group, handler] : handled) {
        addAnimationGroup(group, {mainTrack, {group}});
        installGroupHandler(group, className + "AnimationGroup_" + handler);
    }
}

void LastingObject::readSpell() {
    groups = {cast.text("actionShow"), cast.text("actionStand"), cast.text("actionDeath")};
    durationMs = cast.number("duration");
}

void LastingObject::playEnter() {
    // The end is an age in seconds: entering at age 0.5 with 3000 ms gives 3.5.
    endAge = age + durationMs / 1000;
    playGroup(groups.show, "specialEnter");
}

// Under any other name it would never get to its end.
void LastingObject::playGroup(const std::string& name, const char* otherwise) {
    if (name != otherwise) cast.complain("\"" + name + "\" stands in place of the group \"" + otherwise + "\"");
    play(otherwise);
}

// For a circle, length is the radius, which enemiesInArea() reads back as area.width, and depth
// has no effect.
void LastingObject::setArea(int type, float length, float depth) {
    areaType = type;
    area = {length, depth};
    type == AREA_CIRCLE ? setReach(length) : setReach({0, 0, length, depth});
}

qd::Fighters LastingObject::enemiesInArea() const {
    if (areaType == AREA_CIRCLE) return cast.enemiesAround(getGamePosition3D(), area.width);
    // An area type that is neither circle nor rectangle holds no one.
    if (areaType != AREA_RECTANGLE) return {};
    return cast.enemiesIn(rectAhead(getGamePosition3D(), getOrientation(), area.width, area.height));
}

EarthCutting* EarthCutting::create(int skeletonId, qd::GameSpell* spell, qd::GameAction* step, int areaType) {
    return make<EarthCutting>(skeletonId, spell, step, areaType);
}

EarthCutting::EarthCutting(int skeletonId, qd::GameSpell* spell, qd::GameAction* step, int areaType)
    : LastingObject(skeletonId, {spell, step}, "EarthCutting", "stand") {
    installEventHandler("onAttack", "EarthCuttingAnimationEvent_onAttack");
    readSpell();
    if (spell) setArea(areaType, spell->getCastRangeX(), spell->getCastRangeY());
}

void EarthCutting::setGamePosition(const qd::GamePosition& place) {
    SpellObject::setGamePosition(place);
    // Only the picture sinks; the game position, from which enemiesInArea() measures, stays as
    // given.
    setPosition(getPosition() + sunkIntoGround);
}

void EarthCutting::onAttack() {
    // Cues that come too early are dropped: after a strike at age 1 with an interval of 500 ms, a
    // cue at 1.3 does nothing and one at 1.6 strikes.
    if (age < nextAttackAge) return;
    nextAttackAge = age + cast.number("interval") / 1000;
    cast.strike(enemiesInArea());
}

RandomRegionDot* RandomRegionDot::create(int skeletonId, qd::GameSpell* spell, qd::GameAction* step, int areaType) {
    return make<RandomRegionDot>(skeletonId, spell, step, areaType);
}

RandomRegionDot::RandomRegionDot(int skeletonId, qd::GameSpell* spell, qd::GameAction* step, int areaType)
    : LastingObject(skeletonId, {spell, step}, "RandomRegionDot", "effectLoop") {
    installEventHandler("onAttack", "RandomRegionDotAnimationEvent_onAttack");
    readSpell();
    const float scale = cast.findReal("regionScale").value_or(1);
    setScale(scale);
    // The area grows with the picture: a regionX of 200 at scale 1.5 reaches 300. "regionY" is
    // read for a rectangle only.
    setArea(areaType, cast.number("regionX") * scale, areaType == AREA_RECTANGLE ? cast.number("regionY") * scale : 0);
}

void RandomRegionDot::setGamePosition(const qd::GamePosition& place) {
    SpellObject::setGamePosition(place);
    setPosition(getPosition() + sunkIntoGround);
}

RoseVine* RoseVine::create(int skeletonId, int durationMs, const std::string& enterGroup, const std::string& standGroup,
                           const std::string& deathGroup, qd::GameSpell* spell) {
    auto* vine = make<RoseVine>(skeletonId, spell);
    vine->durationMs = durationMs;
    vine->groups = {enterGroup, standGroup, deathGroup};
    return vine;
}

void RoseVine::tidy() {
    for (const qd::Id id : managedEffects) {
        // Effects are kept by id, so one that is already gone is just not found. The others are
        // removed only if finish() agrees.
        const auto effect = qd::findObject<qd::GameEffect>(id);
        if (effect && effect->finish()) qd::GameObjectManager::getInstance()->removeGameObject(id);
    }
}
