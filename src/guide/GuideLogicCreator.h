// What a lesson is put together from. Its data name each logic by a number; the lists in logics/ say what that does.
#pragma once

#include <memory>

class GuideBlock;
struct GuideEvent;

// Waits for a step's moment, then calls run() on it. It may also complete the step, or have the block skip it.
class GuideTriggerConditionLogic {
 public:
    virtual ~GuideTriggerConditionLogic() = default;
    virtual bool init(GuideEvent*) = 0;  // true when it has acted at once
    virtual void destroy() {}            // stops waiting; may come more than once, as with the others
};

// Shows or does what the step is about. It may complete the step, or end the whole block; then it touches neither
// again.
class GuideContentLogic {
 public:
    virtual ~GuideContentLogic() = default;
    virtual void run(GuideEvent*) = 0;
    virtual void destroy() = 0;  // removes what it has left on the screen
};

// Says how a step ends.
class GuideCompleteLogic {
 public:
    enum Answer {
        reached,  // its goal is met already: no content
        waiting,  // somebody will complete it
        atOnce,   // right after the content
    };
    virtual ~GuideCompleteLogic() = default;
    virtual int init(GuideEvent*) = 0;
    virtual void destroy() = 0;
};

// True when a block's goal is met before it begins.
class GuideBlockCompleteLogic {
 public:
    virtual ~GuideBlockCompleteLogic() = default;
    virtual bool init(GuideBlock*) = 0;
};

// Null for a number that isn't in the list.
struct GuideLogicCreator {
    static std::unique_ptr<GuideTriggerConditionLogic> generateGuideTriggerConditionLogic(int type);
    static std::unique_ptr<GuideContentLogic> generateGuideContentLogic(int type);
    static std::unique_ptr<GuideCompleteLogic> generateGuideCompleteLogic(int type);
    static std::unique_ptr<GuideBlockCompleteLogic> generalGuideBlockCompleteLogic(int type);
};
