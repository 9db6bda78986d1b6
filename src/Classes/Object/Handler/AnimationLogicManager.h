// What a view does when its animations start, give a cue or end is not written into the view: it is a handler, made by
// its name, so that data can give any fighter any move.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>

#include "engine/skeletons/skeleton_data.h"

class AnimationObject;
namespace qd {
class GameSpell;
}

// Why a group is over.
enum GroupEnd { GROUP_DONE = 0, GROUP_INTERRUPTED = 2 };

// What follows an animation of a group.
enum AnimationResult {
    ANIMATION_AGAIN = 0,
    ANIMATION_NEXT = 1,
    ANIMATION_STOP = 2,  // the handler has taken over
};

struct AnimationGroupHandler : base::Interface {
    virtual void complete(int reason, qd::GameSpell* spell) = 0;  // the spell it was played for, or null
};

struct AnimationHandler : base::Interface {
    virtual int complete(int track, int loopCount) = 0;  // AnimationResult
};

struct AnimationEventHandler : base::Interface {
    virtual void handle(int track, const engine::SkeletonEvent&) = 0;
};

struct AnimationStartHandler : base::Interface {
    virtual void handle(int track, const std::string& animation) = 0;
};

// All handlers by name. The first of a name stays. An unknown name makes null, and so does the handler of another kind
// of view.
class AnimationLogicManager {
 public:
    template <class Handler>
    using Factory = std::function<std::unique_ptr<Handler>(AnimationObject& owner)>;

    static AnimationLogicManager* getInstance();  // filled at its first use

    void registerAnimationGroupHandler(const std::string& name, Factory<AnimationGroupHandler>);
    void registerAnimationHandler(const std::string& name, Factory<AnimationHandler>);
    void registerAnimationEventHandler(const std::string& name, Factory<AnimationEventHandler>);
    void registerAnimationStartHandler(const std::string& name, Factory<AnimationStartHandler>);

    std::unique_ptr<AnimationGroupHandler> createAnimationGroupHandler(const std::string& name, AnimationObject& owner);
    std::unique_ptr<AnimationHandler> createAnimationHandler(const std::string& name, AnimationObject& owner);
    std::unique_ptr<AnimationEventHandler> createAnimationEventHandler(const std::string& name, AnimationObject& owner);
    std::unique_ptr<AnimationStartHandler> createAnimationStartHandler(const std::string& name, AnimationObject& owner);

    bool has(const std::string& name) const;  // of any kind

 private:
    std::unordered_map<std::string, Factory<AnimationGroupHandler>> groupFactories;
    std::unordered_map<std::string, Factory<AnimationHandler>> completeFactories;
    std::unordered_map<std::string, Factory<AnimationEventHandler>> eventFactories;
    std::unordered_map<std::string, Factory<AnimationStartHandler>> startFactories;
};

// Lists the handlers of every kind of view.
void registerAnimationHandlers();
