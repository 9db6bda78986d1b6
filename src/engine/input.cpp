#include "engine/input.h"

#include <algorithm>
#include <map>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/director.h"
#include "engine/system/touch_screen.h"
#include "engine/widgets/key_mark.h"
#include "engine/widgets/tree.h"
#include "engine/widgets/widget.h"

namespace engine {
namespace {

constexpr float secondsToRest = 0.4f;
constexpr float longestFrame = 0.2f;  // that counts: what has come up in a longer one has hardly been seen yet
constexpr float tapReach = 40;
constexpr float secondsToGoOn = 0.5f;
constexpr float secondsBetweenSteps = 0.3f;
constexpr float longestHold = 5;  // then it is no hand that presses, or it has gone unheard

template <class Listener>
struct Entry {
    Ref<Listener> listener;
    Weak<Node> node;
    bool ofNode = false;
    int priority = 0;

    bool hears() const { return !ofNode || (node && node->isOnStage() && !node->isPaused()); }
    bool isGone() const { return ofNode && !node; }
};

template <class Listener>
bool isKnown(const std::vector<Entry<Listener>>& entries, const Object* listener) {
    return std::any_of(entries.begin(), entries.end(), [=](const auto& entry) { return entry.listener == listener; });
}

bool leadsBack(const Entry<TouchListener>& entry) { return entry.node && KeyMark::names(*entry.node, keyBack); }

bool isStepwise(const Entry<TouchListener>& entry) {
    const auto* widget = dynamic_cast<const Widget*>(entry.node.get());
    return widget && widget->isStepwise;
}

// Quick taps in one place belong to whoever heard the first, until the hand rests.
struct TapSeries {
    Touch last;
    float rested = secondsToRest;  // since then
    int heldBack = 0;              // taps that are still to be heard
    std::vector<Entry<TouchListener>> owners;
    bool isWayBack = false;  // from page to page: those that come up are meant, too

    bool goesOnWith(const Touch& touch) const {
        return rested < secondsToRest && (touch.now - last.now).length() < tapReach;
    }
    bool isFor(const Entry<TouchListener>& entry) const {
        return (isWayBack && leadsBack(entry)) ||
               std::ranges::count(owners, entry.listener, &Entry<TouchListener>::listener) > 0;
    }
};

}  // namespace

void TouchListener::setSwallowTouches(bool flag) { swallow = flag; }
bool TouchListener::isSwallowTouches() const { return swallow; }

struct Input::Inner {
    std::map<int, int> keysDown;                       // what each means, by its place
    std::vector<Entry<TouchListener>> touchListeners;  // in the order of adding
    std::vector<Entry<KeyListener>> keyListeners;
    struct Finger {
        Touch touch;
        std::vector<Entry<TouchListener>> claimers;
        bool goesOn = false;  // with the series
        float seconds = 0;    // that it has been down
    };
    struct Stay {
        int finger;
        Vec2 at;
        float untilNext = 0;
    };
    std::map<int, Finger> fingers;
    std::optional<Stay> stay;  // of a finger that goes step by step
    TapSeries series;
    bool isTold = false;  // of a tap, just now
    float sincePressed = 0;
    const void* typist = nullptr;
    Fn<Str> typed;

    bool isPressed() const { return !keysDown.empty() || !fingers.empty(); }

    void forgetGone() {
        std::erase_if(touchListeners, [](const auto& entry) { return entry.isGone(); });
        std::erase_if(keyListeners, [](const auto& entry) { return entry.isGone(); });
    }

    // Who may claim a new touch, the first to be asked first.
    std::vector<Entry<TouchListener>> inOrder() const {
        std::unordered_map<const Node*, int> depth;
        if (Scene* const scene = Director::get().getRunningScene()) {
            int next = 0;
            for (const Node* node : NodeTree::inDrawingOrder(*scene)) depth[node] = --next;
        }
        std::vector<Entry<TouchListener>> entries;
        for (const auto& entry : touchListeners) {
            if (entry.hears()) entries.push_back(entry);
        }
        std::stable_sort(entries.begin(), entries.end(), [&depth](const auto& a, const auto& b) {
            if (a.priority != b.priority) return a.priority < b.priority;
            return a.ofNode && b.ofNode && depth[a.node] < depth[b.node];
        });
        return entries;
    }

    void rememberTap(const Finger& finger) {
        if ((finger.touch.now - finger.touch.start).length() > tapReach) return;  // a drag
        if (!finger.goesOn && finger.claimers.empty()) return;
        if (!finger.goesOn) {
            series = {.owners = finger.claimers, .isWayBack = std::ranges::any_of(finger.claimers, leadsBack)};
        }
        series.last = finger.touch;
        series.rested = 0;
    }

    // As the player's finger did before. One that stays has come to its end when another widget would take the tap.
    void tapAgain(Vec2 at, int finger) {
        const std::optional<Stay> kept = std::exchange(stay, {});
        if (!fingers.contains(finger)) Input::get().touch(TouchType::began, at, finger);
        const bool isOver = kept && series.heldBack == 0 && !std::ranges::any_of(fingers[finger].claimers, isStepwise);
        Input::get().touch(isOver ? TouchType::cancelled : TouchType::ended, at, finger);
        if (!isOver) stay = kept;
    }

    void goStepByStep(float seconds) {
        for (auto& [id, finger] : fingers) {
            if (!finger.touch.stays() || !std::ranges::any_of(finger.claimers, isStepwise)) continue;
            if ((finger.seconds += seconds) >= secondsToGoOn) stay = Stay{id, finger.touch.now};
        }
        if (!stay || series.heldBack > 0 || (stay->untilNext -= seconds) > 0) return;
        stay->untilNext += secondsBetweenSteps;
        tapAgain(stay->at, stay->finger);
    }

    void noteOwnFinger(TouchType type, Vec2 at, int finger) {
        if (!stay || stay->finger != finger) return;
        if (type == TouchType::moved && (at - stay->at).length() < tapReach) return;
        stay.reset();
        series.heldBack = 0;
    }

    void begin(Touch touch) {
        const bool goesOn = series.goesOnWith(touch);
        fingers[touch.finger] = {touch, {}, goesOn};
        std::optional<const Node*> swallowedBy;  // others on the same node don't lie behind it
        for (const auto& entry : inOrder()) {
            if (swallowedBy && (!entry.ofNode || entry.node != *swallowedBy)) return;
            // Those before may have removed it, or ended the touch.
            if (!entry.hears() || !isKnown(touchListeners, entry.listener) || !entry.listener->onTouchBegan) continue;
            touch.isStray = goesOn && !series.isFor(entry);
            const bool claimed = entry.listener->onTouchBegan(touch);
            const auto finger = fingers.find(touch.finger);
            if (finger == fingers.end()) return;
            if (!claimed) continue;
            if (touch.isStray) {
                tellClaimers(touch, {entry}, TouchType::cancelled);
                series.heldBack += entry.listener->holdsTapsBack;
            } else {
                finger->second.claimers.push_back(entry);
            }
            if (entry.listener->isSwallowTouches()) swallowedBy = entry.node.get();
        }
    }

    void tellClaimers(Touch& touch, const std::vector<Entry<TouchListener>>& claimers, TouchType type) {
        for (const auto& entry : claimers) {
            if (!entry.hears() || !isKnown(touchListeners, entry.listener)) continue;
            const TouchListener& listener = *entry.listener.get();
            const auto& f = type == TouchType::moved   ? listener.onTouchMoved
                            : type == TouchType::ended ? listener.onTouchEnded
                                                       : listener.onTouchCancelled;
            if (f) f(touch);
        }
    }
};

Input::Input() : inner(std::make_unique<Inner>()) {}
Input::~Input() = default;

Input& Input::get() {
    static auto* only = new Input;
    return *only;
}

void Input::add(TouchListener* listener, Node* node) {
    if (!listener || !node) return;
    auto& listeners = inner->touchListeners;
    if (listeners.size() == listeners.capacity()) inner->forgetGone();  // widgets come and go without any touch, too
    listeners.push_back({listener, node, true, 0});
}

void Input::add(TouchListener* listener, int priority) {
    if (listener) inner->touchListeners.push_back({listener, nullptr, false, priority});
}

void Input::add(KeyListener* listener, Node* node) {
    if (listener && node) inner->keyListeners.push_back({listener, node, true, 0});
}

void Input::remove(Object* listener) {
    if (!listener) return;
    // It may be in the middle of a call.
    listener->retain();
    listener->autorelease();
    std::erase_if(inner->touchListeners, [=](const auto& entry) { return entry.listener == listener; });
    std::erase_if(inner->keyListeners, [=](const auto& entry) { return entry.listener == listener; });
}

void Input::touch(TouchType type, Vec2 at, int finger) {
    inner->forgetGone();
    inner->noteOwnFinger(type, at, finger);
    if (finger >= 0) isByKeys = false;
    inner->sincePressed = 0;
    if (type == TouchType::began) {
        touch(TouchType::cancelled, at, finger);  // in case its end got lost
        inner->isTold = true;
        inner->begin({finger, at, at, at});
        inner->isTold = false;
        return;
    }
    const auto found = inner->fingers.find(finger);
    if (found == inner->fingers.end()) return;
    Touch& touch = found->second.touch;
    touch.previous = touch.now;
    touch.now = at;
    // Handlers may start and end touches.
    Touch current = touch;
    const auto claimers = found->second.claimers;
    if (type == TouchType::ended) inner->rememberTap(found->second);
    if (type != TouchType::moved) inner->fingers.erase(found);
    inner->isTold = type == TouchType::ended;
    inner->tellClaimers(current, claimers, type);
    inner->isTold = false;
}

std::vector<Node*> Input::claimersOf(int finger) const {
    std::vector<Node*> nodes;
    if (const auto found = inner->fingers.find(finger); found != inner->fingers.end())
        for (const auto& entry : found->second.claimers) nodes.push_back(entry.node.get());
    return nodes;
}

void Input::hearOnce() {
    if (!inner->isTold || std::ranges::any_of(inner->series.owners, isStepwise)) return;
    inner->series.owners.clear();
    inner->series.isWayBack = false;
}

void Input::noteFrame(float seconds) {
    inner->sincePressed += seconds;
    TapSeries& series = inner->series;
    if (!inner->stay) series.rested += std::min(seconds, longestFrame);
    inner->goStepByStep(std::min(seconds, longestFrame));
    if (series.heldBack == 0 || !inner->fingers.empty()) return;
    --series.heldBack;
    inner->tapAgain(series.last.now, series.last.finger);
}

void Input::letAllGo() {
    while (!inner->fingers.empty()) {
        const Touch last = inner->fingers.begin()->second.touch;
        touch(TouchType::cancelled, last.now, last.finger);
    }
    inner->series = {};
    inner->stay.reset();
    while (!inner->keysDown.empty()) key(0, false, inner->keysDown.begin()->first);
}

bool Input::isKeyDown(int code) const {
    return std::ranges::any_of(inner->keysDown, [code](const auto& key) { return key.second == code; });
}

float Input::secondsAtRest() const {
    return std::max(0.0f, inner->sincePressed - (inner->isPressed() ? longestHold : 0));
}

void Input::key(int code, bool down, int place) {
    if (place == 0) place = -code;
    const auto held = inner->keysDown.find(place);
    const bool isHeld = held != inner->keysDown.end();
    if (!down && !isHeld) return;
    if (down && isHeld) key(code, false, place);  // its release got lost
    isByKeys = true;
    inner->sincePressed = 0;
    if (down) {
        inner->keysDown[place] = code;
    } else {
        code = held->second;
        inner->keysDown.erase(held);
        if (isKeyDown(code)) return;
    }
    inner->forgetGone();
    for (const auto& entry : std::vector(inner->keyListeners)) {
        if (!entry.hears() || !isKnown(inner->keyListeners, entry.listener)) continue;
        const auto& f = down ? entry.listener->onKeyPressed : entry.listener->onKeyReleased;
        if (f) f(code);
    }
}

void Input::type(Str text) {
    isByKeys = true;
    const Fn<Str> typed = inner->typed;
    if (typed) typed(text);
}

bool Input::isTyping() const { return inner->typist; }

void Input::setTypingListener(const void* owner, Fn<Str> typed) {
    inner->typist = owner;
    inner->typed = std::move(typed);
}

void Input::endTyping(const void* owner) {
    if (inner->typist == owner) setTypingListener(nullptr, nullptr);
}

}  // namespace engine
