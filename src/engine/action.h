#pragma once

#include <vector>

#include "engine/drawing/texture.h"

namespace engine {

struct Node;

// The base of every action, ours and yours. An own action overrides startWithTarget, update and clone.
struct IntervalAction : Object {
    // False when negative or not a number. 0 seconds: a single update(1).
    bool initWithDuration(float seconds);

    // At the first step, and again in each round of a repeat.
    virtual void startWithTarget(Node*);
    // From 0 to 1; the last call of a round has exactly 1.
    virtual void update(float t);
    // An action that doesn't offer these logs a failed check and returns null.
    virtual IntervalAction* clone() const;
    virtual IntervalAction* reverse() const;

    float getDuration() const;
    double getExactDuration() const;
    Node* getTarget() const;  // null when it doesn't run
    bool isDone() const;
    void setTag(int);
    int getTag() const;

    // How actions are driven, for those that hold others: begin, ever later times, stop. Stopping may come early.
    void begin(Node*);
    void advanceTo(double seconds);
    virtual void stop();

 protected:
    // Seconds since the beginning; at the end exactly the duration. False: something is still to do then.
    virtual bool runTo(double seconds);
    double duration = 0;

 private:
    friend struct RunningActions;
    Node* target = nullptr;
    bool done = false;
    int tag = -1;
};

// What progressFromTo runs on a ProgressTimer.
struct ProgressAction : IntervalAction {
    float from = 0;
    float to = 0;

    bool initWithDuration(float seconds, float from, float to);
    void update(float t) override;
    IntervalAction* clone() const override;
    IntervalAction* reverse() const override;
};

// Handed on by value. An empty one does nothing and takes no time.
using Action = Ref<IntervalAction>;

Action delay(float seconds);
Action call(Fn<>);
Action removeSelf(bool cleanup = true);
Action appear();
Action vanish();

Action moveTo(float seconds, Vec2);
Action moveBy(float seconds, Vec2);
Action jumpBy(float seconds, Vec2 delta, float height, int jumps);
Action scaleTo(float seconds, float);
Action scaleTo(float seconds, float x, float y);
Action rotateTo(float seconds, float degrees);
Action rotateBy(float seconds, float degrees);

Action fadeTo(float seconds, int opacity);
Action fadeIn(float seconds);
Action fadeOut(float seconds);
Action blink(float seconds, int times);  // ends visible
Action tintTo(float seconds, Color3);
Action tintBy(float seconds, int r, int g, int b);
Action animate(FrameAnimation*);
Action progressFromTo(float seconds, float from, float to);

Action sequence(std::vector<Action>);
Action together(std::vector<Action>);
Action repeat(int times, Action);
Action repeatForever(Action);

template <class... A>
Action sequence(Action first, A... more) {
    return sequence(std::vector<Action>{first, more...});
}
template <class... A>
Action together(Action first, A... more) {
    return together(std::vector<Action>{first, more...});
}

Action backIn(Action);
Action backOut(Action);
Action backInOut(Action);
Action sineIn(Action);
Action easeOut(Action, float rate);  // t^rate

// Holds the actions of all nodes that run some now, not those of later ones. Independent of Node::pause().
std::vector<Ref<Node>> pauseRunningActions();
void resumeActions(const std::vector<Ref<Node>>&);

}  // namespace engine
