// What springs out of a fighter that is hit or healed: numbers, words, and the bits that fly off an enemy.
#pragma once

#include <string>

#include "Classes/Object/Shot/ParabolicAction.h"

// The style of a number. The sizes only count as ratios to the base.
struct CombatTextConfig {
    const char* font;
    float baseSize;
    float peakSize;
    float finalSize;
    int order;  // each style has its own, so that its numbers are drawn in one call

    bool isCritical() const { return this == &critical || this == &beenCritical; }

    static const CombatTextConfig hit;  // dealt to an enemy
    static const CombatTextConfig critical;
    static const CombatTextConfig damage;  // taken by the hero or a partner
    static const CombatTextConfig beenCritical;
    static const CombatTextConfig heal;
};

// A number that pops up, drifts off and fades. The style may be null.
void scrollingCombatText(const std::string& text, const qd::GamePosition&, engine::Node* parent,
                         const CombatTextConfig* style);
// A picture that rises.
void scrollingCombatText(const qd::GamePosition&, engine::Node* picture, engine::Node* parent);
// One bit flies off a struck fighter's view, and leaves a stain for a moment where it lands.
void scrollingCombatJam(float scale, float speedScale, const qd::GamePosition& velocity, const qd::GamePosition& start,
                        engine::Node* fighterView);
void jamscrollingEnd(engine::Node* airDrop);

class CombatTextAction : public engine::IntervalAction {
 public:
    static CombatTextAction* create(const qd::GamePosition& start, const CombatTextConfig* style);
    CombatTextAction(const qd::GamePosition& start, const CombatTextConfig* style);

    void startWithTarget(engine::Node*) override;
    void update(float t) override;
    IntervalAction* clone() const override { return create(start, style); }

 private:
    qd::GamePosition start;
    const CombatTextConfig* style;
    engine::Vec2 drift;  // on the ground
};

class CombatTextUpAction : public engine::IntervalAction {
 public:
    static CombatTextUpAction* create(const qd::GamePosition& start);
    void update(float t) override;

 private:
    qd::GamePosition start;
};

// An arc from a height of at least 50, on which the drop tilts along its fall.
class SpurtingBloodAction : public ParabolicAction {
 public:
    static SpurtingBloodAction* create(float speedScale, const qd::GamePosition& velocity,
                                       const qd::GamePosition& start, int orientation);
    static SpurtingBloodAction* create(const qd::GamePosition& velocity, const qd::GamePosition& start,
                                       int orientation);
    using ParabolicAction::ParabolicAction;

    void startWithTarget(engine::Node*) override;
    void update(float t) override;
};
