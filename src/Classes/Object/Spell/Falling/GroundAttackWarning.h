#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Stays under a fighter until "groundAttackWarningStop" names it, or it is dead. Its creator starts its animation.
class GroundAttackWarning : public SpellObject {
 public:
    static GroundAttackWarning* create(int skeletonId) { return make<GroundAttackWarning>(skeletonId); }
    explicit GroundAttackWarning(int skeletonId);

    void setOwner(qd::Id id) { ownerId = id; }

 private:
    void advance(float) override;

    qd::Id ownerId = 0;
};
