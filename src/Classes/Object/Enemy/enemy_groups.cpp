#include "Classes/Object/Enemy/enemy_groups.h"

namespace {

AnimationObject::AnimationGroups eachByItself(std::initializer_list<const char*> animations) {
    AnimationObject::AnimationGroups groups;
    for (const char* name : animations) groups[name].list = {name};
    return groups;
}

}  // namespace

const AnimationObject::AnimationGroups& enemyGroups() {
    static const auto all = [] {
        auto groups = eachByItself({"attack",         "death",     "death1",       "death2",       "deathFly",
                                    "deathFly1",      "deathBurn", "deathIce",     "deathFlash",   "deathCorrosion",
                                    "deathExplosion", "idle",      "stand",        "standWound",   "standWounded",
                                    "standWound1",    "walk",      "walkWounded",  "walkWounded1", "stun",
                                    "creepEnter",     "appear",    "specialEnter", "run"});
        groups["runAway"].list = {"castStart", "castLoop"};
        groups["fleeLoop"].list = {"castLoop"};
        groups["fleeEnd"].list = {"castEnd"};
        return groups;
    }();
    return all;
}

const AnimationObject::AnimationGroups& bossGroups() {
    static const auto all = [] {
        auto groups = eachByItself(
            {"attack",      "death", "death1",       "deathFly",     "deathFly1",    "deathSpecial", "idle",
             "poss",        "roar",  "stand",        "standWounded", "standWound",   "standWound1",  "walk",
             "walkWounded", "stun",  "changeForm",   "walk2",        "walkWounded2", "stand2",       "stun2",
             "wound2",      "walk1", "walkWounded1", "stand1",       "stun1",        "wound1",       "specialEnter"});
        groups["walkJump"].list = {"jump"};
        return groups;
    }();
    return all;
}
