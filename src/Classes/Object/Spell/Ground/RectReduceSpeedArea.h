#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// A strip from its caster to the edge of the window, whose pieces appear one after the other. Every enemy on it gets
// its buff, which then runs its own course.
class RectReduceSpeedArea : public SpellNode {
 public:
    static RectReduceSpeedArea* create(qd::GameAction*);
    using SpellNode::SpellNode;
    ~RectReduceSpeedArea() override;

    void run();
    void destroy() override;

 private:
    enum Phase { starting, looping, ending };
    void layPieces(float length);
    void loopAnimation();
    void endAnimation();
    void castEffect();
    void advance(float dt) override;

    std::vector<Ref<SpellObject>> pieces;  // the first carries the others
    qd::GamePosition position;
    qd::GameOrientation orientation = -1;
    Phase phase = starting;
    float elapsed = 0;  // of this phase
};
