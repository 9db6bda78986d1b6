#include "Classes/Object/Handler/AnimationLogicManager.h"

namespace {

template <class Factories>
auto createFrom(const Factories& factories, const std::string& name, AnimationObject& owner) {
    const auto found = factories.find(name);
    return found == factories.end() ? nullptr : found->second(owner);
}

}  // namespace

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
}

void AnimationLogicManager::registerAnimationHandler(const std::string& name, Factory<AnimationHandler> factory) {
    completeFactories.try_emplace(name, std::move(factory));
}

void AnimationLogicManager::registerAnimationEventHandler(const std::string& name,
                                                          Factory<AnimationEventHandler> factory) {
    eventFactories.try_emplace(name, std::move(factory));
}

void AnimationLogicManager::registerAnimationStartHandler(const std::string& name,
                                                          Factory<AnimationStartHandler> factory) {
    startFactories.try_emplace(name, std::move(factory));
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
