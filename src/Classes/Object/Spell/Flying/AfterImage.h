// Phantoms of a fighter: copies of its figure that fade, or strike in its place.
#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Smaller with the depth, as the fighters are.
class Phantom : public SpellObject {
 public:
    Phantom(int skeletonId, Node* layer, Cast = {});
    void setGamePosition(const qd::GamePosition&) override;

 protected:
    void leaveAfterImage(const SkeletonEvent& cue, const qd::GamePosition&);  // at the cue "onAfterImage"

    Weak<Node> layer;
};

class AfterImage : public Phantom {
 public:
    static AfterImage* create(int skeletonId, Node* layer, qd::GameSpell* spell) {
        return make<AfterImage>(skeletonId, layer, spell);
    }
    using Phantom::Phantom;

    void start(int opacity, float fadeSeconds);

    std::string animation = "walk";
};

// One blow, which hits its target if that stands under the phantom's head.
class AfterImageAttack : public Phantom {
 public:
    static AfterImageAttack* create(int skeletonId, Node* layer, qd::GameSpell*);
    using Phantom::Phantom;

    void attack();
    void onAttack() override;
    void onAnimationEvent(int track, const SkeletonEvent&) override;

    qd::Id targetId = 0;
    std::string animation = "stand";

 private:
    void onFinished(const std::string&, int) override { destroy(); }
};

// Three blows that throw up whoever is still in the ring, keep him there and bring him down. Then the creator's end
// action runs.
class AfterImageThreeAttack : public Phantom {
 public:
    static AfterImageThreeAttack* create(int skeletonId, Node* layer, qd::GameSpell*, Action endAction);
    using Phantom::Phantom;

    void setGamePosition(const qd::GamePosition&) override;
    void attack();
    void onAttack() override;
    void onAnimationEvent(int track, const SkeletonEvent&) override;

    qd::Id targetId = 0;

 private:
    void onFinished(const std::string&, int) override;
    void playBlow();
    bool lift(qd::GeneralGameObject& target);
    void tidy() override;

    Action endAction;
    int blow = 0;
    bool hasLifted = false;
};
