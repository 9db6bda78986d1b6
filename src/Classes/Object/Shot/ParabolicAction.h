// The arc on which everything flies that is thrown, dropped or ejected. A velocity is written as a game position.
#pragma once

#include <string>

#include "engine/engine.h"
#include "world/types.h"

namespace qd {
class GeneralGameObject;
}

// Carries a node from a start, with a velocity, until it meets the ground.
class ParabolicAction : public engine::IntervalAction {
 public:
    static constexpr float _g = 5000;

    static ParabolicAction* create(const qd::GamePosition& velocity, const qd::GamePosition& start, bool spin);
    static ParabolicAction* create(float speedScale, const qd::GamePosition& velocity, const qd::GamePosition& start,
                                   bool spin);
    ParabolicAction(float speedScale, const qd::GamePosition& velocity, const qd::GamePosition& start, bool spin);

    qd::GamePosition getEndPosition() const;
    qd::GamePosition getEndSpeed() const { return speedAt(1); }

    void startWithTarget(engine::Node*) override;
    void update(float t) override;

 protected:
    qd::GamePosition positionAt(float t) const;
    qd::GamePosition speedAt(float t) const;
    void place(const qd::GamePosition&);  // nearer things in front

 private:
    qd::GamePosition velocity;
    qd::GamePosition start;
    bool spin;
};

// Drags a trail along, and leaves rotation and drawing order alone.
class ParabolicNoRotationAction : public ParabolicAction {
 public:
    static ParabolicNoRotationAction* create(const qd::GamePosition& velocity, const qd::GamePosition& start,
                                             engine::Node* streak);
    static ParabolicNoRotationAction* create(float speedScale, const qd::GamePosition& velocity,
                                             const qd::GamePosition& start, engine::Node* streak);
    using ParabolicAction::ParabolicAction;
    void update(float t) override;

 private:
    engine::Weak<engine::Node> streak;
};

// Tosses a fighter: the simulation follows the view. Where the ground ends it falls straight down.
class ParabolicUpdatePos3DAction : public ParabolicAction {
 public:
    static ParabolicUpdatePos3DAction* create(const qd::GamePosition& velocity, const qd::GamePosition& start,
                                              bool spin);
    static ParabolicUpdatePos3DAction* create(float speedScale, const qd::GamePosition& velocity,
                                              const qd::GamePosition& start, bool spin);
    using ParabolicAction::ParabolicAction;
    void setGameObject(qd::GeneralGameObject*);
    void update(float t) override;

 private:
    qd::Id objectId = 0;
    bool blocked = false;
    float lastFreeTime = 0;
};

// Moves a shadow along the ground under the same arc.
class ShadowParabolicAction : public ParabolicAction {
 public:
    static ShadowParabolicAction* create(const qd::GamePosition& velocity, const qd::GamePosition& start);
    using ParabolicAction::ParabolicAction;
    void startWithTarget(engine::Node*) override;
    void update(float t) override;
};

// Ejects a shell beside the node. It clinks at its first landing and bounces three times.
void parabolicAction3(const std::string& picture, const std::string& sound, float speedScale,
                      const qd::GamePosition& velocity, const qd::GamePosition& start, engine::Node* beside);
