// How the handlers of one kind of view are listed. A handler is a plain function of its view, and takes what else it
// needs or nothing more:
//
//     HandlerTable<Partner> partner;
//     partner.group("PartnerAnimationGroup_jump", standWhenDone);    // (view), (view, reason) or (view, reason, spell)
//     partner.animation("PartnerAnimation_clawLoop", waitForClaw);   // (view) or (view, track, loops): AnimationResult
//     partner.event("PartnerAnimationEvent_onAttack", strike);       // (view), (view, cue) or (view, track, cue)
//     partner.start("PartnerAnimationStart_guard", raiseGuard);      // (view) or (view, track, animation)
#pragma once

#include <type_traits>

#include "Classes/Object/Handler/AnimationLogicManager.h"
#include "Classes/Object/View/AnimationObject.h"

template <class Owner, class Body>
struct AnimationGroupHandlerTmpl final : AnimationGroupHandler {
    AnimationGroupHandlerTmpl(Owner& owner, Body body) : owner(owner), body(body) {}
    void complete(int reason, qd::GameSpell* spell) override {
        if constexpr (std::is_invocable_v<Body, Owner&>) {
            std::invoke(body, owner);
        } else if constexpr (std::is_invocable_v<Body, Owner&, int>) {
            body(owner, reason);
        } else {
            body(owner, reason, spell);
        }
    }
    Owner& owner;
    Body body;
};

template <class Owner, class Body>
struct AnimationHandlerTmpl final : AnimationHandler {
    AnimationHandlerTmpl(Owner& owner, Body body) : owner(owner), body(body) {}
    int complete(int track, int loopCount) override {
        if constexpr (std::is_invocable_v<Body, Owner&>) {
            return std::invoke(body, owner);
        } else {
            return body(owner, track, loopCount);
        }
    }
    Owner& owner;
    Body body;
};

template <class Owner, class Body>
struct AnimationEventHandlerTmpl final : AnimationEventHandler {
    AnimationEventHandlerTmpl(Owner& owner, Body body) : owner(owner), body(body) {}
    void handle(int track, const SkeletonEvent& cue) override {
        if constexpr (std::is_invocable_v<Body, Owner&>) {
            std::invoke(body, owner);
        } else if constexpr (std::is_invocable_v<Body, Owner&, const SkeletonEvent&>) {
            body(owner, cue);
        } else {
            body(owner, track, cue);
        }
    }
    Owner& owner;
    Body body;
};

template <class Owner, class Body>
struct AnimationStartHandlerTmpl final : AnimationStartHandler {
    AnimationStartHandlerTmpl(Owner& owner, Body body) : owner(owner), body(body) {}
    void handle(int track, const std::string& animation) override {
        if constexpr (std::is_invocable_v<Body, Owner&>) {
            std::invoke(body, owner);
        } else {
            body(owner, track, animation);
        }
    }
    Owner& owner;
    Body body;
};

template <class View>
class HandlerTable {
 public:
    template <class Body>
    void group(const char* name, Body body) {
        manager->registerAnimationGroupHandler(name, factory<AnimationGroupHandlerTmpl<View, Body>>(body));
    }
    template <class Body>
    void animation(const char* name, Body body) {
        manager->registerAnimationHandler(name, factory<AnimationHandlerTmpl<View, Body>>(body));
    }
    template <class Body>
    void event(const char* name, Body body) {
        manager->registerAnimationEventHandler(name, factory<AnimationEventHandlerTmpl<View, Body>>(body));
    }
    template <class Body>
    void start(const char* name, Body body) {
        manager->registerAnimationStartHandler(name, factory<AnimationStartHandlerTmpl<View, Body>>(body));
    }

 private:
    template <class Handler, class Body>
    static auto factory(Body body) {
        return [body](AnimationObject& owner) {
            auto* view = dynamic_cast<View*>(&owner);
            return view ? std::make_unique<Handler>(*view, body) : nullptr;
        };
    }

    AnimationLogicManager* manager = AnimationLogicManager::getInstance();
};

// The reactions that many moves share.

inline void doNothing(AnimationObject&) {}
inline int goOn(AnimationObject&) { return ANIMATION_NEXT; }
inline int playAgain(AnimationObject&) { return ANIMATION_AGAIN; }

void standWhenDone(auto& view, int reason) {
    if (reason == GROUP_DONE) view.stand();
}
