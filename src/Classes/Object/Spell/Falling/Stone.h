#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Falls from the sky within its animation. At the cue its spell acts where it lands.
class Stone : public SpellObject {
 public:
    static Stone* create(int skeletonId, Node* layer, qd::GameSpell*);
    Stone(int skeletonId, Node* layer, Cast, const char* attackHandler);

    virtual void fly();
    void onAttack() override;

    std::string flyAnimation = "spawn";
    // Added to the low half of the spell's id, it is the tag of a warning that the thrower has put on the ground.
    static constexpr int warningTagOffset = 20000;

 protected:
    void onFinished(const std::string& animation, int loopCount) override;
    int tagOfWarning(int offset) const;

    Weak<Node> layer;
    int falls = 1;
};

// One of a rain of stones. Its step says whether a warning shows for a second first, and how often it falls.
class RandomStone : public Stone {
 public:
    static RandomStone* create(int index, int skeletonId, Node* layer, qd::GameSpell*, qd::GameAction*);
    using Stone::Stone;

    void fly() override;
    void onAttack() override;

 private:
    int index = 0;
};
