#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Keeps the hidden hero still and out of the player's hands for some seconds, and lets it out however it ends.
class PurpleGourdProtected : public SpellObject {
 public:
    static PurpleGourdProtected* create(int skeletonId, float duration, qd::Id ownerId);
    PurpleGourdProtected(int skeletonId, float duration, qd::Id ownerId);

    void initAnimation(const std::string& enterAnimation, const std::string& standAnimation);

 private:
    void advance(float) override;
    void onFinished(const std::string&, int) override { start(standAnimation); }
    void tidy() override;

    float duration;
    qd::Id ownerId;
    std::string standAnimation;
    const BattleField* field = BattleField::running;  // only to know it again
};
