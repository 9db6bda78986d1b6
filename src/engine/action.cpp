/*
 * Builds timed actions that move, scale, turn, fade, tint or animate a node, and combines them
 * into sequences, groups, repeats and eased forms. An action is started with begin() and driven
 * with advanceTo(), which passes the time since the start to runTo(); for single actions that
 * becomes update() with t from 0 to 1. stop() clears the target. Composite actions drive their
 * steps by the same calls, and a null target marks a step that isn't running. Since a callback can
 * stop the action that is just running, composites check their target again after such calls.
 */
#include "engine/action.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <numbers>

#include "base/log.h"
#include "engine/drawing/sprite.h"
#include "engine/node.h"
#include "engine/widgets/tree.h"

namespace engine {
namespace {

// Frame times are rounded: this near to the end counts as the end.
constexpr double tolerance = 1e-6;

template <class T, class... A>
Ref<T> create(A&&... arguments) {
    return Ref<T>::adopt(new T(std::forward<A>(arguments)...));
}

// clone() and reverse() return plain pointers that live to the end of the frame.
IntervalAction* handOut(const Action& action) {
    if (!action) return nullptr;
    // The retain pairs with the release that autorelease() puts off, so the object outlives the
    // Ref that was passed in.
    action->retain();
    action->autorelease();
    return action;
}

// --- Changes of a property ---

using Values = std::array<float, 3>;

// Reads and writes one property as three floats; unused places are 0. Actions keep references to
// these and ChangeTo compares their addresses, so use the constants below and not copies.
struct Property {
    Values (*read)(const Node&);
    void (*write)(Node&, const Values&);
};

Values valuesOf(Color3 c) { return {static_cast<float>(c.r), static_cast<float>(c.g), static_cast<float>(c.b)}; }
// Clamped before the cast, since curves and amounts can lead out of range: 300 gives 255 and -20
// gives 0.
uint8_t channel(float value) { return static_cast<uint8_t>(std::lround(std::clamp(value, 0.0f, 255.0f))); }

constexpr Property position = {
    [](const Node& node) -> Values { return {node.getX(), node.getY()}; },
    [](Node& node, const Values& v) { node.setPosition(Vec2(v[0], v[1])); },
};
constexpr Property scale = {
    [](const Node& node) -> Values { return {node.getScaleX(), node.getScaleY()}; },
    [](Node& node, const Values& v) { node.setScale(v[0], v[1]); },
};
constexpr Property rotation = {
    [](const Node& node) -> Values { return {node.getRotation()}; },
    [](Node& node, const Values& v) { node.setRotation(v[0]); },
};
constexpr Property opacity = {
    [](const Node& node) -> Values { return {static_cast<float>(node.getOpacity())}; },
    [](Node& node, const Values& v) { node.setOpacity(channel(v[0])); },
};
constexpr Property color = {
    [](const Node& node) { return valuesOf(node.getColor()); },
    [](Node& node, const Values& v) { node.setColor(Color3{channel(v[0]), channel(v[1]), channel(v[2])}); },
};

// With factor -1 this subtracts, and with an empty a as well it negates b.
Values sum(const Values& a, const Values& b, float factor) {
    return {a[0] + b[0] * factor, a[1] + b[1] * factor, a[2] + b[2] * factor};
}

// Changes a property by an amount. What others do to it meanwhile stays, so that several may run at once.
struct ChangeBy : IntervalAction {
    ChangeBy(float seconds, const Property& property, Values amount) : property(property), amount(amount) {
        initWithDuration(seconds);
    }

    void startWithTarget(Node* node) override {
        IntervalAction::startWithTarget(node);
        start = written = property.read(*node);
    }

    void update(float t) override {
        // A difference from the last written value came from others and shifts the start. Moving
        // by 100 from x = 10 writes 60 at half time; if another action makes that 65, start
        // becomes 15 and the move ends at 115.
        start = sum(start, sum(property.read(*getTarget()), written, -1), 1);
        property.write(*getTarget(), sum(start, offsetAt(t), 1));
        // Read back, because the node may hold a rounded or clamped value: an opacity of 63.75 is
        // stored as 64, and the 0.25 would otherwise count as a change by others.
        written = property.read(*getTarget());
    }

    IntervalAction* clone() const override { return handOut(create<ChangeBy>(getDuration(), property, amount)); }
    IntervalAction* reverse() const override {
        return handOut(create<ChangeBy>(getDuration(), property, sum({}, amount, -1)));
    }

 protected:
    // Gives the whole offset since the start, not the step since the last update.
    virtual Values offsetAt(float t) const { return sum({}, amount, t); }

    const Property& property;
    Values amount;

 private:
    Values start{};
    Values written{};
};

struct JumpBy : ChangeBy {
    JumpBy(float seconds, Values amount, float height, int jumps)
        : ChangeBy(seconds, position, amount), height(height), jumps(jumps) {}

    IntervalAction* clone() const override { return handOut(create<JumpBy>(getDuration(), amount, height, jumps)); }
    IntervalAction* reverse() const override {
        return handOut(create<JumpBy>(getDuration(), sum({}, amount, -1), height, jumps));
    }

 protected:
    Values offsetAt(float t) const override {
        // part runs from 0 towards 1 within each jump, and 4 * part * (1 - part) peaks at 1 in the
        // middle. With 2 jumps, t = 0.25 gives the full height; at t = 1 part is 0, so no height
        // is left over.
        const float part = std::fmod(t * static_cast<float>(jumps), 1.0f);
        return sum(sum({}, amount, t), {0, height * 4 * part * (1 - part)}, 1);
    }

 private:
    float height;
    int jumps;
};

// Changes a property to a value.
struct ChangeTo : IntervalAction {
    ChangeTo(float seconds, const Property& property, Values end) : property(property), end(end) {
        initWithDuration(seconds);
    }

    void startWithTarget(Node* node) override {
        IntervalAction::startWithTarget(node);
        start = property.read(*node);
        way = sum(end, start, -1);
        // From 350 to 10 degrees, the difference of -340 becomes 20.
        if (&property == &rotation) way[0] = std::remainder(way[0], 360.0f);  // the short way round
        ran = true;
    }

    void update(float t) override {
        // Writing the end itself avoids a rounding error from start + way. Rotation keeps the sum,
        // which may be whole turns away from end: 370 and not 10 in the example above.
        const bool exactly = t == 1 && &property != &rotation;
        property.write(*getTarget(), exactly ? end : sum(start, way, t));
    }

    IntervalAction* clone() const override { return handOut(create<ChangeTo>(getDuration(), property, end)); }
    // Known only after it has run: by as much back.
    IntervalAction* reverse() const override {
        // Before the first start way is unknown; the base then reports the failure and gives
        // nullptr.
        return ran ? handOut(create<ChangeBy>(getDuration(), property, sum({}, way, -1))) : IntervalAction::reverse();
    }

 private:
    const Property& property;
    Values end;
    Values start{};
    Values way{};
    bool ran = false;
};

// --- Other plain actions ---

struct Delay : IntervalAction {
    explicit Delay(float seconds) { initWithDuration(seconds); }
    IntervalAction* clone() const override { return handOut(create<Delay>(getDuration())); }
    IntervalAction* reverse() const override { return clone(); }
};

// Calls f at each update. With a duration of zero, the first advanceTo() already finishes the
// action, so f runs once per start.
struct Call : IntervalAction {
    explicit Call(Fn<Node*> f) : f(std::move(f)) {}
    void update(float) override {
        if (f) f(getTarget());
    }
    IntervalAction* clone() const override { return handOut(create<Call>(f)); }
    IntervalAction* reverse() const override { return clone(); }

 private:
    Fn<Node*> f;
};

struct Blink : IntervalAction {
    Blink(float seconds, int times) : times(times) { initWithDuration(seconds); }
    void update(float t) override {
        // Hidden in the first half of each blink and visible in the second: with 2 times, t = 0.1
        // is hidden and t = 0.3 visible. The end needs its own test, as the fraction is 0 there
        // and would leave the node hidden.
        getTarget()->setVisible(t >= 1 || std::fmod(t * static_cast<float>(times), 1.0f) >= 0.5f);
    }
    IntervalAction* clone() const override { return handOut(create<Blink>(getDuration(), times)); }
    IntervalAction* reverse() const override { return clone(); }

 private:
    int times;
};

struct Animate : IntervalAction {
    explicit Animate(FrameAnimation* animation) : animation(animation) {
        initWithDuration(animation->secondsPerFrame * static_cast<float>(animation->frames.size()));
    }

    void startWithTarget(Node* node) override {
        IntervalAction::startWithTarget(node);
        // Stays null for other nodes, which update() then leaves alone.
        sprite = dynamic_cast<Sprite*>(node);
        if (!sprite) checkFailed(__FILE__, __func__, __LINE__, "only a sprite shows frames");
        before = sprite ? sprite->getFrame() : nullptr;
    }

    void update(float t) override {
        const auto& frames = animation->frames;
        if (!sprite || frames.empty()) return;
        // An easing can pass a t outside 0 to 1, so the index is bounded on both sides. With 4
        // frames, t = 0.5 gives index 2, and t = 1 gives 4, which becomes 3.
        const auto next = static_cast<size_t>(std::max(0.0f, t * static_cast<float>(frames.size())));
        SpriteFrame* const shown = frames[std::min(next, frames.size() - 1)];
        sprite->setFrame(t >= 1 && animation->restoreFrame ? before.get() : shown);
    }

    IntervalAction* clone() const override { return handOut(create<Animate>(animation)); }
    IntervalAction* reverse() const override {
        // Reverses a copy, since other actions may share the animation.
        const Ref<FrameAnimation> backwards = create<FrameAnimation>(*animation.get());
        std::reverse(backwards->frames.begin(), backwards->frames.end());
        return handOut(create<Animate>(backwards));
    }

 private:
    Ref<FrameAnimation> animation;
    Sprite* sprite = nullptr;
    Ref<SpriteFrame> before;
};

// --- Actions that hold others ---

std::vector<Action> withoutEmpty(std::vector<Action> actions) {
    std::erase_if(actions, [](const Action& action) { return !action; });
    return actions;
}

// All clones or reverses; empty when one isn't offered.
std::vector<Action> mapped(const std::vector<Action>& steps, IntervalAction* (IntervalAction::*f)() const) {
    std::vector<Action> result;
    for (const Action& step : steps) {
        if (IntervalAction* made = (step.get()->*f)()) result.push_back(made);
    }
    // All or nothing, so that a reverse never lacks a step. No steps also give an empty result,
    // which is why the reverses look at steps too.
    return result.size() == steps.size() ? result : std::vector<Action>();
}

// Types built on this must override runTo(): the base version calls update(), which would lead
// straight back here.
struct Group : IntervalAction {
    explicit Group(std::vector<Action> steps) : steps(std::move(steps)) {}

    // When an easing drives the group.
    void update(float t) override { runTo(t * duration); }
    void stop() override {
        for (const Action& step : steps) step->stop();
        IntervalAction::stop();
    }

 protected:
    // A step may stop this action, or pause or remove its node: then the others wait.
    bool mayGoOn() const { return getTarget() && RunningActions::mayRun(*getTarget()); }
    std::vector<Action> steps;
};

struct Sequence : Group {
    explicit Sequence(std::vector<Action> given) : Group(std::move(given)) {
        // Adds the exact durations, as rounding each to float would pile up errors.
        for (const Action& step : steps) duration += step->getExactDuration();
    }

    void startWithTarget(Node* node) override {
        Group::startWithTarget(node);
        // Steps begin only when their turn comes, so a ChangeTo reads the value that the steps
        // before it have left.
        current = 0;
        currentStart = 0;
    }

    IntervalAction* clone() const override { return handOut(create<Sequence>(mapped(steps, &IntervalAction::clone))); }
    IntervalAction* reverse() const override {
        std::vector<Action> backwards = mapped(steps, &IntervalAction::reverse);
        std::reverse(backwards.begin(), backwards.end());
        if (backwards.empty() && !steps.empty()) return nullptr;
        return handOut(create<Sequence>(std::move(backwards)));
    }

 protected:
    bool runTo(double seconds) override {
        const bool toTheEnd = seconds >= duration;
        // One call can finish several steps, each handing on its surplus: with steps of 0.3 and 1
        // seconds, 0.5 finishes the first and runs the second to 0.2.
        while (current < steps.size() && mayGoOn()) {
            const Action step = steps[current];
            if (!step->getTarget()) step->begin(getTarget());
            if (!getTarget()) return false;
            // At the end each step gets its full length, so that rounding in currentStart can't
            // leave the last one open. Before that, the time is kept from falling below 0, as a
            // step may count as done slightly early.
            step->advanceTo(toTheEnd ? step->getExactDuration() : std::max(seconds - currentStart, 0.0));
            if (!getTarget() || !step->isDone()) return false;
            // Clears the target, so that the step begins afresh when the sequence runs again.
            step->stop();
            currentStart += step->getExactDuration();
            ++current;
        }
        // Still false if a paused node holds steps back, even when the time is over; advanceTo()
        // then doesn't mark the sequence as done.
        return current == steps.size();
    }

 private:
    size_t current = 0;
    double currentStart = 0;
};

struct Together : Group {
    explicit Together(std::vector<Action> given) : Group(std::move(given)) {
        for (const Action& step : steps) duration = std::max(duration, step->getExactDuration());
    }

    void startWithTarget(Node* node) override {
        Group::startWithTarget(node);
        for (const Action& step : steps) {
            // Beginning one step may already stop the whole group.
            if (getTarget()) step->begin(node);
        }
    }

    IntervalAction* clone() const override { return handOut(create<Together>(mapped(steps, &IntervalAction::clone))); }
    IntervalAction* reverse() const override {
        std::vector<Action> reversed = mapped(steps, &IntervalAction::reverse);
        if (reversed.empty() && !steps.empty()) return nullptr;
        return handOut(create<Together>(std::move(reversed)));
    }

 protected:
    bool runTo(double seconds) override {
        // Works on a copy, which also keeps the steps alive during their callbacks. advanceTo()
        // cuts the time to each step's own duration: at 2 seconds, a step of 1 second runs to 1,
        // is done, and is skipped from then on.
        for (const Action& step : std::vector(steps)) {
            if (mayGoOn() && !step->isDone()) step->advanceTo(seconds);
        }
        return std::all_of(steps.begin(), steps.end(), [](const Action& step) { return step->isDone(); });
    }
};

struct Repeat : Group {
    static constexpr int forever = -1;

    Repeat(int times, Action inner) : Group({inner}), times(times) {
        // No finite time reaches infinity, so an endless repeat never counts as being at its end.
        duration = times == forever ? std::numeric_limits<double>::infinity() : times * inner->getExactDuration();
    }

    void startWithTarget(Node* node) override {
        Group::startWithTarget(node);
        round = 0;
    }

    IntervalAction* clone() const override {
        IntervalAction* inner = steps[0]->clone();
        return inner ? handOut(create<Repeat>(times, inner)) : nullptr;
    }
    IntervalAction* reverse() const override {
        IntervalAction* inner = steps[0]->reverse();
        return inner ? handOut(create<Repeat>(times, inner)) : nullptr;
    }

 protected:
    bool runTo(double seconds) override {
        const Action inner = steps[0];
        const double length = inner->getExactDuration();
        const bool toTheEnd = seconds >= duration;
        // inner begins anew each round, so a ChangeBy goes on from where it ended. With 0.5
        // seconds per round, 1.2 finishes two rounds and runs the third to 0.2.
        while ((times == forever || round < times) && mayGoOn()) {
            if (!inner->getTarget()) inner->begin(getTarget());
            if (!getTarget()) return false;
            inner->advanceTo(toTheEnd ? length : std::max(seconds - round * length, 0.0));
            if (!getTarget() || !inner->isDone()) return false;
            inner->stop();
            ++round;
            // Without this, an endless repeat of no length would never leave the loop.
            if (times == forever && length <= 0) return false;  // once a frame
        }
        return round == times;
    }

 private:
    int times;
    int64_t round = 0;
};

// --- Easing ---

using Curve = std::function<float(float)>;

// Drives inner through update() and not advanceTo(), so time and completion are kept by the outer
// action alone. A curve may leave the range from 0 to 1.
struct Eased : IntervalAction {
    Eased(Action inner, Curve curve) : inner(inner), curve(std::move(curve)) { duration = inner->getExactDuration(); }

    void startWithTarget(Node* node) override {
        IntervalAction::startWithTarget(node);
        inner->begin(node);
    }
    // The curve is skipped at the end so that inner gets exactly 1, which ChangeTo needs to write
    // its end value.
    void update(float t) override { inner->update(t >= 1 ? 1 : curve(t)); }
    void stop() override {
        inner->stop();
        IntervalAction::stop();
    }
    IntervalAction* clone() const override { return wrap(inner->clone()); }
    IntervalAction* reverse() const override { return wrap(inner->reverse()); }

 private:
    // A reversed action keeps the same curve.
    IntervalAction* wrap(IntervalAction* other) const { return other ? handOut(create<Eased>(other, curve)) : nullptr; }

    Action inner;
    Curve curve;
};

constexpr float overshoot = 1.70158f;

// Starts at 0 and ends at 1 but first goes back a little: t = 0.5 gives 0.25 * (1.35079 -
// 1.70158), about -0.088. backOutCurve() mirrors this and gives about 1.088 there.
float backInCurve(float t, float s = overshoot) { return t * t * ((s + 1) * t - s); }
float backOutCurve(float t, float s = overshoot) { return 1 - backInCurve(1 - t, s); }

Action eased(const Action& inner, Curve curve) { return inner ? create<Eased>(inner, std::move(curve)) : Action(); }

}  // namespace

// --- The base ---

bool IntervalAction::initWithDuration(float seconds) {
    // Written this way round to refuse NaN too. A refused value leaves the duration as it was.
    if (!(seconds >= 0)) return false;
    duration = seconds;
    return true;
}

void IntervalAction::startWithTarget(Node* node) { target = node; }
void IntervalAction::update(float) {}

IntervalAction* IntervalAction::clone() const {
    checkFailed(__FILE__, __func__, __LINE__, "this action can't be cloned");
    return nullptr;
}

IntervalAction* IntervalAction::reverse() const {
    checkFailed(__FILE__, __func__, __LINE__, "this action can't be reversed");
    return nullptr;
}

float IntervalAction::getDuration() const { return static_cast<float>(duration); }
double IntervalAction::getExactDuration() const { return duration; }
Node* IntervalAction::getTarget() const { return target; }
bool IntervalAction::isDone() const { return done; }
void IntervalAction::setTag(int newTag) { tag = newTag; }
int IntervalAction::getTag() const { return tag; }

void IntervalAction::begin(Node* node) {
    target = node;
    // Without this, Together would skip a step that finished in an earlier round.
    done = false;
    startWithTarget(node);
}

void IntervalAction::advanceTo(double seconds) {
    // A time within the tolerance is replaced by the duration itself, so that update() gets
    // exactly 1.
    const bool over = seconds + tolerance >= duration;
    const bool finished = runTo(over ? duration : seconds);
    // If a callback stopped the action, done stays as it was. A run that was held back isn't done,
    // even when its time is over.
    if (target) done = over && finished;
}

bool IntervalAction::runTo(double seconds) {
    // The comparison also covers a duration of 0, where the division would give NaN.
    update(seconds >= duration ? 1 : static_cast<float>(seconds / duration));
    return true;
}

void IntervalAction::stop() { target = nullptr; }

bool ProgressAction::initWithDuration(float seconds, float newFrom, float newTo) {
    from = newFrom;
    to = newTo;
    return IntervalAction::initWithDuration(seconds);
}

void ProgressAction::update(float t) {
    // Nodes of other types are left alone. From 20 to 80, t = 0.5 sets 50.
    if (auto* timer = dynamic_cast<ProgressTimer*>(getTarget())) timer->setPercentage(from + (to - from) * t);
}

IntervalAction* ProgressAction::clone() const { return handOut(progressFromTo(getDuration(), from, to)); }
IntervalAction* ProgressAction::reverse() const { return handOut(progressFromTo(getDuration(), to, from)); }

// --- Makers ---

Action delay(float seconds) { return create<Delay>(seconds); }

Action call(Fn<> f) {
    // The wrapper itself is never empty, so the check in Call can't notice an empty f; hence the
    // one inside.
    return create<Call>([f = std::move(f)](Node*) {
        if (f) f();
    });
}

// Belongs last in a sequence, since the steps after it wait once the node is removed.
Action removeSelf(bool cleanup) {
    return create<Call>([cleanup](Node* node) { node->removeFromParentAndCleanup(cleanup); });
}

Action appear() {
    return create<Call>([](Node* node) { node->setVisible(true); });
}

Action vanish() {
    return create<Call>([](Node* node) { node->setVisible(false); });
}

Action moveTo(float seconds, Vec2 to) { return create<ChangeTo>(seconds, position, Values{to.x, to.y}); }
Action moveBy(float seconds, Vec2 by) { return create<ChangeBy>(seconds, position, Values{by.x, by.y}); }

Action jumpBy(float seconds, Vec2 delta, float height, int jumps) {
    return create<JumpBy>(seconds, Values{delta.x, delta.y}, height, jumps);
}

Action scaleTo(float seconds, float to) { return scaleTo(seconds, to, to); }
Action scaleTo(float seconds, float x, float y) { return create<ChangeTo>(seconds, scale, Values{x, y}); }
Action rotateTo(float seconds, float degrees) { return create<ChangeTo>(seconds, rotation, Values{degrees}); }
Action rotateBy(float seconds, float degrees) { return create<ChangeBy>(seconds, rotation, Values{degrees}); }

Action fadeTo(float seconds, int to) { return create<ChangeTo>(seconds, opacity, Values{static_cast<float>(to)}); }
// Starts at the node's present opacity, so nothing changes if that is 255 already.
Action fadeIn(float seconds) { return fadeTo(seconds, 255); }
Action fadeOut(float seconds) { return fadeTo(seconds, 0); }
Action blink(float seconds, int times) { return create<Blink>(seconds, times); }

Action tintTo(float seconds, Color3 to) { return create<ChangeTo>(seconds, color, valuesOf(to)); }

// Amounts may be negative. Channels are clamped when written: red 200 changed by 100 ends at 255,
// and the reverse then leads to 155.
Action tintBy(float seconds, int r, int g, int b) {
    return create<ChangeBy>(seconds, color,
                            Values{static_cast<float>(r), static_cast<float>(g), static_cast<float>(b)});
}

Action animate(FrameAnimation* animation) { return animation ? create<Animate>(animation) : Action(); }

Action progressFromTo(float seconds, float from, float to) {
    const Ref<ProgressAction> action = create<ProgressAction>();
    action->initWithDuration(seconds, from, to);
    return action;
}

// Drops empty steps, so the result of a maker that was given nothing can be passed straight in.
Action sequence(std::vector<Action> steps) { return create<Sequence>(withoutEmpty(std::move(steps))); }
Action together(std::vector<Action> steps) { return create<Together>(withoutEmpty(std::move(steps))); }
// A negative count becomes 0, as -1 would mean forever.
Action repeat(int times, Action inner) { return inner ? create<Repeat>(std::max(times, 0), inner) : Action(); }
Action repeatForever(Action inner) { return inner ? create<Repeat>(Repeat::forever, inner) : Action(); }

Action backIn(Action inner) {
    return eased(inner, [](float t) { return backInCurve(t); });
}

Action backOut(Action inner) {
    return eased(inner, [](float t) { return backOutCurve(t); });
}

Action backInOut(Action inner) {
    return eased(inner, [](float t) {
        // Two half-size curves meet at 0.5: t = 0.25 gives about -0.1 and t = 0.5 gives 0.5. The
        // larger s deepens the overshoot, which the halving makes smaller.
        const float s = overshoot * 1.525f;
        return t < 0.5f ? backInCurve(2 * t, s) / 2 : 0.5f + backOutCurve(2 * t - 1, s) / 2;
    });
}

Action sineIn(Action inner) {
    // Slow at first: t = 0.5 gives 1 - 0.707, about 0.29.
    return eased(inner, [](float t) { return 1 - std::cos(t * std::numbers::pi_v<float> / 2); });
}

Action easeOut(Action inner, float rate) {
    return eased(inner, [rate](float t) { return std::pow(t, rate); });
}

}  // namespace engine
