#pragma once

#include <memory>

#include "base/object.h"
#include "base/value.h"

class GuideBlock;
class GuideCompleteLogic;
class GuideContentLogic;
class GuideTriggerConditionLogic;

// One step of a lesson. It waits until its trigger says that the moment has come, lets its content show or do
// something, and ends when its complete logic, what stands on the screen, or the screen that was pointed at says so.
struct GuideEvent : base::Object {
    using Value = base::Value;

    static base::Ref<GuideEvent> create(const Value& row);
    explicit GuideEvent(const Value& row);
    ~GuideEvent() override;

    void init(GuideBlock&);  // it is the lesson's turn to wait for it
    void run();              // its moment has come
    // The first call ends the step and begins the next one. Screens that carry a step out call it when they have.
    // Virtual, because some of them live in rooms below this one.
    virtual void onComplete();
    void tearDown();  // ends it without a next one

    bool hasStarted() const { return started; }
    bool isOver() const { return completed; }
    bool isKeyEvent() const { return row["keyEvent"].asBool(); }  // with its end the player has learnt the lesson
    int getIndex() const { return row["_index"].asInt(); }
    GuideBlock* getOwnerBlock() const;

    const Value& getTriggerParam(const std::string& key) const { return row["triggerLogicParam"][key]; }
    const Value& getContentParam(const std::string& key) const { return row["contentLogicParam"][key]; }
    const Value& getCompleteParam(const std::string& key) const { return row["completeLogicParam"][key]; }

 private:
    const Value row;
    std::unique_ptr<GuideTriggerConditionLogic> trigger;
    std::unique_ptr<GuideContentLogic> content;
    std::unique_ptr<GuideCompleteLogic> complete;
    base::Weak<GuideBlock> block;
    bool started = false;
    bool completed = false;
};
