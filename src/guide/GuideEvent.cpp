#include "guide/GuideEvent.h"

#include "base/log.h"
#include "guide/GuideBlock.h"
#include "guide/GuideLogicCreator.h"

using namespace base;

namespace {

// A number that no list knows is a mistake in the data; the lesson goes on without that logic.
template <class Logic>
std::unique_ptr<Logic> made(std::unique_ptr<Logic> logic, const char* key, const Value& row) {
    if (!logic) logError("a step of the guide: there is no %s %d", key, row[key].asInt());
    return logic;
}

}  // namespace

Ref<GuideEvent> GuideEvent::create(const Value& row) { return Ref<GuideEvent>::adopt(new GuideEvent(row)); }

GuideEvent::GuideEvent(const Value& row)
    : row(row),
      trigger(made(GuideLogicCreator::generateGuideTriggerConditionLogic(row["triggerLogicType"].asInt()),
                   "triggerLogicType", row)),
      content(
          made(GuideLogicCreator::generateGuideContentLogic(row["contentLogicType"].asInt()), "contentLogicType", row)),
      complete(made(GuideLogicCreator::generateGuideCompleteLogic(row["completeLogicType"].asInt()),
                    "completeLogicType", row)) {}

GuideEvent::~GuideEvent() { tearDown(); }

GuideBlock* GuideEvent::getOwnerBlock() const { return block; }

void GuideEvent::init(GuideBlock& owner) {
    block = &owner;
    trigger ? void(trigger->init(this)) : run();
}

void GuideEvent::run() {
    if (completed || started) return;
    started = true;
    const Ref<GuideEvent> kept = this;
    if (trigger) trigger->destroy();
    const int answer = complete ? complete->init(this) : GuideCompleteLogic::atOnce;
    if (completed) return;
    if (content && (answer == GuideCompleteLogic::waiting || answer == GuideCompleteLogic::atOnce)) content->run(this);
    if (answer == GuideCompleteLogic::reached || answer == GuideCompleteLogic::atOnce) onComplete();
}

void GuideEvent::onComplete() {
    if (std::exchange(completed, true)) return;
    const Ref<GuideEvent> kept = this;
    if (trigger) trigger->destroy();
    if (content) content->destroy();
    if (complete) complete->destroy();
    if (block) block->nextGuide();
}

void GuideEvent::tearDown() {
    completed = true;
    if (trigger) trigger->destroy();
    if (content) content->destroy();
    if (complete) complete->destroy();
}
