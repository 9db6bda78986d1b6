// The four lists of logics. A logic is a row: the number that the data use, a name for the log, and a few plain lines.
//
//     {4, "EnterInstanceTriggerLogic", [](Wait& wait) { wait.forNumber(ev::InstanceOnEnter, "instanceTmplId"); }},
//     {35, "WeaponTabContentLogic", pointAt(&AvatarPanelUI::getWeaponTab, &AvatarPanelUI::guideWeaponTabClick)},
#pragma once

#include <functional>
#include <variant>
#include <vector>

#include "Classes/UI/MainSceneUIManager.h"
#include "Classes/UI/Screen.h"
#include "Classes/UI/player.h"
#include "core/event.h"
#include "guide/GuideBlock.h"
#include "guide/GuideEvent.h"
#include "guide/GuideLogicCreator.h"

namespace guide {

// --- Triggers and complete logics: they hear events ---

// What a step waits with. The first event that fits is the last one it hears.
class Wait {
 public:
    using Act = void (GuideEvent::*)();
    using Value = engine::Value;
    using Param = const Value& (GuideEvent::*)(const std::string&) const;
    static constexpr int afterAllOthers = 2;

    // When several wait for the same event, the lowest turn goes first.
    Wait(GuideEvent& step, Param param, Act act, int turn = afterAllOthers)
        : step(&step), param(param), act(act), turn(turn) {}

    const Value& operator[](const char* key) const { return (*step.*param)(key); }
    int number(const char* key) const { return (*this)[key].asInt(); }
    GuideEvent& getStep() const { return *step; }
    GuideBlock& getBlock() const { return *step->getOwnerBlock(); }

    void go() { go(act); }  // nothing to wait for
    void go(Act otherwise);
    // fits() or fits(Payload&); an event without its payload fits no test that wants one.
    template <class Payload, class Fits>
    void until(qd::Ev<Payload> event, Fits fits, Act otherwise = nullptr);
    template <class Payload>
    void until(qd::Ev<Payload> event) {
        listeners.add(event, [this](engine::Event&) { go(); }, turn);
    }
    template <class Payload>
    void untilTrue(qd::Ev<Payload> event, std::function<bool()> fits) {
        listeners.add(
            event,
            [this, fits](engine::Event&) {
                if (fits()) go();
            },
            turn);
    }
    void after(float seconds);  // on the running scene; with that the wait is lost
    // An event whose name stands in the data; with a number, if it is to be one.
    void untilNamed(const char* eventKey, const char* numberKey = nullptr);
    // Its number is that of the key.
    void forNumber(qd::Ev<int> event, const char* key);
    // Its screen is the one that the key names.
    void forScreen(qd::Ev<std::string> event, const char* key);
    void stop();

 private:
    engine::Weak<GuideEvent> step;
    const Param param;
    const Act act;
    const int turn;
    engine::Listeners listeners;
    engine::Weak<engine::Node> timer;
};

struct TriggerRow {
    int type;
    const char* name;
    std::function<void(Wait&)> begin;
    const char* farewell = nullptr;  // the event that the log names when it stops listening
};

struct CompleteRow {
    int type;
    const char* name;
    std::function<void(Wait&)> begin;
    bool (*already)(GuideEvent&) = nullptr;  // the goal is met: the step needs no content
    const char* farewell = nullptr;          // as above
};

struct BlockCompleteRow {
    int type;
    const char* name;
    bool (*isMet)(const qd::GameAccount&, const GuideBlock&);
};

// --- Contents: they show or do something ---

// Answers what it leaves on the screen until the step ends, or null.
using Show = std::function<engine::Node*(GuideEvent&)>;

// Where a hand points, and what the tap does. Without a widget there is nothing to point at.
struct Target {
    engine::Node* widget = nullptr;
    engine::Fn<GuideEvent*> tap;
    engine::Size size;  // in place of the widget's
};

struct Pointer {
    explicit Pointer(std::function<Target(GuideEvent&)> find, const char* screen = "")
        : find(std::move(find)), screen(screen) {}
    Pointer orNothing() && { return std::move(*this).orSay(""); }  // a missing widget is no mistake
    Pointer orSay(std::string text) && {
        lack = std::move(text);
        return std::move(*this);
    }

    std::function<Target(GuideEvent&)> find;
    std::string screen;  // on which it looks
    std::string lack = "finds nothing to point at";
};

struct ContentRow {
    int type;
    const char* name;
    std::variant<Show, Pointer> content;
    std::function<void(GuideEvent&)> undo = {};  // once, if it had left something on the screen
};

// A step that can't show what it is to point at stays open, and nothing keeps the player from tapping.
Node* nothingToShow(GuideEvent&);

// A part of something, with the hook that acts as the tap on it.
template <class Owner, class Base, class Part, class Hook>
Target targetOf(Owner* owner, Part* (Base::*part)() const, Hook hook) {
    if (!owner) return {};
    return {(owner->*part)(), [owner = engine::Weak<Owner>(owner), hook](GuideEvent* step) {
                if (owner) (*owner.*hook)(step);
            }};
}

// On a screen of the window stack: find(screen), or find(screen, step).
template <class S, class Find>
Pointer onScreen(Find find) {
    return Pointer(
        [find](GuideEvent& step) -> Target {
            auto* screen = dynamic_cast<S*>(MainSceneUIManager::getInstance()->findNode(className<S>));
            if (!screen) return {};
            if constexpr (std::is_invocable_v<const Find&, S&, GuideEvent&>) {
                return find(*screen, step);
            } else {
                return find(*screen);
            }
        },
        className<S>);
}
template <class S, class Part, class Hook>
Pointer pointAt(Part* (S::*part)() const, Hook hook) {
    return onScreen<S>([part, hook](S& screen) { return targetOf(&screen, part, hook); });
}

Node* seekShown(Node* root, const std::string& name);  // in a list, the first row that shows it; null: none does

// --- The lists ---

std::vector<TriggerRow> eventTriggers();
std::vector<TriggerRow> townTriggers();
std::vector<CompleteRow> completeLogics();
std::vector<BlockCompleteRow> blockCompleteLogics();
std::vector<ContentRow> fighterPoints();  // heroes, partners and what they wear
std::vector<ContentRow> outingPoints();   // adventures, dailies, competitions
std::vector<ContentRow> townPoints();     // the town itself
std::vector<ContentRow> pagePoints();     // the pages behind its doors
std::vector<ContentRow> battleContents();
std::vector<ContentRow> stagings();

// --- Templates ---

template <class Payload, class Fits>
void Wait::until(qd::Ev<Payload> event, Fits fits, Act otherwise) {
    listeners.add(
        event,
        [this, fits, otherwise](engine::Event& heard) {
            auto* data = heard.as<Payload>();
            if (data && fits(*data)) go(otherwise ? otherwise : act);
        },
        turn);
}

}  // namespace guide
