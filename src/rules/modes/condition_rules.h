// Conditions that listen and decide. Each is a few lines: what starts it, which events it
// hears, and what they mean for it. Counters live in the condition's variables.
//
//     {"RacingFailLogic", {{on(ev::RacingPoint, [](InstanceCondition& c, int& points) {
//         return met(points <= c.param("point", 0)); })}}},
#pragma once

#include <vector>

#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/instance/InstanceCondition.h"
#include "world/strategies.h"

namespace qd {

enum class Verdict { open, met, lost };  // lost: a star that can't be earned any more
inline Verdict met(bool yes) { return yes ? Verdict::met : Verdict::open; }
inline Verdict decided(bool yes) { return yes ? Verdict::met : Verdict::lost; }

inline void settle(InstanceCondition& condition, Verdict verdict) {
    if (verdict == Verdict::open) return;
    if (verdict == Verdict::met) return void(condition.finish());
    if (auto* star = dynamic_cast<GameInstanceStarEvaluation*>(&condition)) star->setImpossibleFinish();
}

struct Listening {
    const char* event;
    std::function<GameEventCallback(InstanceCondition&)> listener;
};

// decide(condition) or decide(condition, payload) answers a Verdict.
template <class Payload, class Decide>
Listening on(Ev<Payload> event, Decide decide) {
    return {event.name, [=](InstanceCondition& c) {
                if constexpr (std::is_invocable_v<Decide, InstanceCondition&>)
                    return hear(event, [&c, decide] { settle(c, decide(c)); });
                else
                    return hear(event, [&c, decide](Payload& data) { settle(c, decide(c, data)); });
            }};
}

struct ConditionRule {
    const char* name;
    std::vector<Listening> listens;
    void (*start)(InstanceCondition&) = nullptr;
    void (*stop)(InstanceCondition&) = nullptr;
};

// Base: the family's own logic class.
template <class Base>
class ListeningLogic : public Base {
 public:
    explicit ListeningLogic(const ConditionRule& rule) : rule(rule) {}

    void onInit(GameInstance* instance, InstanceCondition* condition) const override {
        if (rule.start) rule.start(*condition);
        for (const Listening& listening : rule.listens)
            condition->watchTarget(instance, listening.event, listening.listener(*condition));
    }
    void onDestroy(GameInstance* instance, InstanceCondition* condition) const override {
        for (const Listening& listening : rule.listens) condition->unwatchTarget(instance, listening.event);
        if (rule.stop) rule.stop(*condition);
    }

 private:
    const ConditionRule& rule;
};

template <class Base>
void registerConditions(const std::vector<ConditionRule>& rules) {
    for (const ConditionRule& rule : rules)
        Strategies<Base>::getInstance().addTemplate(rule.name, std::make_unique<ListeningLogic<Base>>(rule));
}

// One more of a counter kept by name.
inline int countUp(InstanceCondition& condition, const char* name) {
    const int count = condition.getVariable(name).getIntValue() + 1;
    condition.setVariable(name, count);
    return count;
}

}  // namespace qd
