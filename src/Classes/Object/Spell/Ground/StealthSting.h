#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// A spike that grows beside an enemy and marks all near it, then strikes and holds them in the air for a moment.
class StealthSting : public SpellObject {
 public:
    static StealthSting* create(qd::GameAction*, int skeletonId, const std::string& thornStartGroup,
                                const std::string& thornAttackGroup, const std::string& deathGroup);
    StealthSting(qd::GameAction*, int skeletonId);

    using SpellObject::init;
    void init(float thornStartSeconds, int attackRadius, int effectTemplateId, float effectRatio, int placementRadius);
    bool beforePlay();  // takes its place and marks; false when there is no enemy

    bool isThornStartOver() const { return age > thornStartEnd; }
    void playThornStart() { play("thornStart"); }
    void playThornAttack() { play("thornAttack"); }
    void playDeath() { play("death"); }
    void attack();
    void canclecontrol();

    bool castFlag = false;  // the last of a cast: its end lets the caster cast again

 private:
    void control();
    void tidy() override;

    std::vector<qd::Id> controlledTargets;
    int thornStartSeconds = 0;
    float thornStartEnd = 0;
    int attackRadius = 0;
    int effectTemplateId = 0;
    float effectRatio = 0;
    int placementRadius = 0;
};
