#include "Classes/Object/Handler/AnimationLogicManager.h"

#include "Classes/Object/Handler/handler_census.h"
#include "base/log.h"

namespace {

bool isCounting = false;
std::set<std::string> neverRan;

// A handler that strikes its name off when it runs.
template <class Handler>
struct Counting : Handler {
    Handler& counted() {
        neverRan.erase(name);
        return *handler;
    }
    std::string name;
    std::unique_ptr<Handler> handler;
};

template <class Handler>
struct Counted;
template <>
struct Counted<AnimationGroupHandler> : Counting<AnimationGroupHandler> {
    void complete(int reason, qd::GameSpell* spell) override { counted().complete(reason, spell); }
};
template <>
struct Counted<AnimationHandler> : Counting<AnimationHandler> {
    int complete(int track, int loopCount) override { return counted().complete(track, loopCount); }
};
template <>
struct Counted<AnimationEventHandler> : Counting<AnimationEventHandler> {
    void handle(int track, const engine::SkeletonEvent& cue) override { counted().handle(track, cue); }
};
template <>
struct Counted<AnimationStartHandler> : Counting<AnimationStartHandler> {
    void handle(int track, const std::string& animation) override { counted().handle(track, animation); }
};

auto createFrom(const auto& factories, const std::string& name, AnimationObject& owner) {
    const auto found = factories.find(name);
    if (found == factories.end() && !name.empty())
        base::logOnce("handler " + name, "there is no animation handler \"%s\" of this kind", name.c_str());
    auto handler = found == factories.end() ? nullptr : found->second(owner);
    if (!handler || !isCounting) return handler;
    auto counted = std::make_unique<Counted<typename decltype(handler)::element_type>>();
    counted->name = name;
    counted->handler = std::move(handler);
    handler = std::move(counted);
    return handler;
}

}  // namespace

void beginHandlerCensus() { isCounting = true; }
const std::set<std::string>& handlersThatNeverRan() { return neverRan; }

AnimationLogicManager* AnimationLogicManager::getInstance() {
    static AnimationLogicManager* only = nullptr;
    if (!only) {
        only = new AnimationLogicManager;
        registerAnimationHandlers();
    }
    return only;
}

void AnimationLogicManager::registerAnimationGroupHandler(const std::string& name,
                                                          Factory<AnimationGroupHandler> factory) {
    groupFactories.try_emplace(name, std::move(factory));
    neverRan.insert(name);
}

void AnimationLogicManager::registerAnimationHandler(const std::string& name, Factory<AnimationHandler> factory) {
    completeFactories.try_emplace(name, std::move(factory));
    neverRan.insert(name);
}

void AnimationLogicManager::registerAnimationEventHandler(const std::string& name,
                                                          Factory<AnimationEventHandler> factory) {
    eventFactories.try_emplace(name, std::move(factory));
    neverRan.insert(name);
}

void AnimationLogicManager::registerAnimationStartHandler(const std::string& name,
                                                          Factory<AnimationStartHandler> factory) {
    startFactories.try_emplace(name, std::move(factory));
    neverRan.insert(name);
}

std::unique_ptr<AnimationGroupHandler> AnimationLogicManager::createAnimationGroupHandler(const std::string& name,
                                                                                          AnimationObject& owner) {
    return createFrom(groupFactories, name, owner);
}

std::unique_ptr<AnimationHandler> AnimationLogicManager::createAnimationHandler(const std::string& name,
                                                                                AnimationObject& owner) {
    return createFrom(completeFactories, name, owner);
}

std::unique_ptr<AnimationEventHandler> AnimationLogicManager::createAnimationEventHandler(const std::string& name,
                                                                                          AnimationObject& owner) {
    return createFrom(eventFactories, name, owner);
}

std::unique_ptr<AnimationStartHandler> AnimationLogicManager::createAnimationStartHandler(const std::string& name,
                                                                                          AnimationObject& owner) {
    return createFrom(startFactories, name, owner);
}

bool AnimationLogicManager::has(const std::string& name) const {
    return groupFactories.contains(name) || completeFactories.contains(name) || eventFactories.contains(name) ||
           startFactories.contains(name);
}
