// What shows, stands for a time and goes. A pass of its standing animation always plays to its end.
#pragma once

#include "Classes/Object/Spell/SpellObject.h"

enum AttackAreaType { AREA_RECTANGLE = 1, AREA_CIRCLE = 2 };  // in front of it, round it

class LastingObject : public SpellObject {
 public:
    void playEnter();
    void playStand() { playGroup(groups.stand, standing); }
    void playDeath() { playGroup(groups.death, "death"); }
    bool isActive() const { return age < endAge; }

 protected:
    struct Groups {
        std::string show;
        std::string stand;
        std::string death;
    };
    // Its groups are "specialEnter", the standing one and "death"; their handlers begin with the class's name.
    LastingObject(int skeletonId, Cast, const std::string& className, const char* standing);
    void readSpell();  // groups and duration
    // The length is also a circle's radius.
    void setArea(int type, float length, float depth);
    qd::Fighters enemiesInArea() const;

    Groups groups;
    float durationMs = 0;

 private:
    void playGroup(const std::string& name, const char* otherwise);

    const char* standing;
    float endAge = 0;
    int areaType = 0;
    Size area;
};

// Cuts the ground within its spell's range, at most once in "interval" ms.
class EarthCutting : public LastingObject {
 public:
    static EarthCutting* create(int skeletonId, qd::GameSpell*, qd::GameAction*, int areaType);
    EarthCutting(int skeletonId, qd::GameSpell*, qd::GameAction*, int areaType);

    void setGamePosition(const qd::GamePosition&) override;
    void onAttack() override;

 private:
    float nextAttackAge = 0;
};

// A patch that hurts at each cue; "regionX" by "regionY", both times "regionScale".
class RandomRegionDot : public LastingObject {
 public:
    static RandomRegionDot* create(int skeletonId, qd::GameSpell*, qd::GameAction*, int areaType);
    RandomRegionDot(int skeletonId, qd::GameSpell*, qd::GameAction*, int areaType);

    void setGamePosition(const qd::GamePosition&) override;
    void onAttack() override { cast.strike(enemiesInArea()); }
};

// Grows round a fighter, and ends the effects that hold it when it goes.
class RoseVine : public LastingObject {
 public:
    static RoseVine* create(int skeletonId, int durationMs, const std::string& enterGroup,
                            const std::string& standGroup, const std::string& deathGroup,
                            qd::GameSpell* spell = nullptr);
    RoseVine(int skeletonId, qd::GameSpell* spell) : LastingObject(skeletonId, spell, "RoseVine", "stand") {}

    void addManagedEffectId(qd::Id id) { managedEffects.push_back(id); }

 private:
    void tidy() override;

    std::vector<qd::Id> managedEffects;
};
