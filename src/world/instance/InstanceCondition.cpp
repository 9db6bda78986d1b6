/*
 * Carries a condition from its start to its announcement. Each create function finds the row for a
 * step and the rule for the row's logicType, and gives null when either is missing. After that,
 * init lets the rule start listening, and finish tells the rule, stops its listening and sends the
 * result as an event on the instance. Wins, milestones, fails and stars share this path and differ
 * in their rows and in the event they announce.
 */
#include "world/instance/InstanceCondition.h"

#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "core/Platform.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/strategies.h"

namespace qd {

InstanceCondition::InstanceCondition(Id id, GameInstance* instance, int step, const ConditionLogic* logic,
                                     const Params* params)
    : GameObject(id), instance(instance), step(step), logic(logic), params(params) {}

InstanceCondition::~InstanceCondition() = default;  // its watches end with it

void InstanceCondition::onClean() {
    // Must come before the instance is let go, because onDestroy skips the rule when there is no
    // instance.
    onDestroy();
    instance = nullptr;
}

GameInstance* InstanceCondition::getOwnerInstance() const { return instance; }

// A condition made without params reads every name as null, so both param functions then give
// their fallback.
const AnyValue& InstanceCondition::getTemplateParams(const std::string& name) const {
    return params ? paramOf(*params, name) : AnyValue::Null;
}

int InstanceCondition::param(const char* name, int otherwise) const {
    const AnyValue& value = getTemplateParams(name);
    return value.isNull() ? otherwise : value.getIntValue();
}

float InstanceCondition::param(const char* name, float otherwise) const {
    const AnyValue& value = getTemplateParams(name);
    return value.isNull() ? otherwise : value.getFloatValue();
}

bool InstanceCondition::init() {
    if (!logic || !instance) return false;
    onInit();
    active = true;
    return true;
}

void InstanceCondition::onInit() {
    // Set before the rule runs, so a condition that finishes inside the rule's onInit still has
    // its listening stopped.
    listening = true;
    logic->onInit(instance, this);
}

void InstanceCondition::onFinished() { logic->onFinished(instance, this); }

void InstanceCondition::onDestroy() {
    // The flag is cleared before the rule is called, so finish followed by onClean stops the rule
    // only once.
    if (std::exchange(listening, false) && instance) logic->onDestroy(instance, this);
}

bool InstanceCondition::finish() {
    // The rule or a listener may remove this condition from its container, so a reference is held
    // to the end.
    Ref<InstanceCondition> keep(this);
    if (!instance) return false;
    onFinished();
    onDestroy();
    // Set before the announcement, so listeners already see isFinished as true. By then the rule
    // has been told to stop listening.
    finished = true;
    announce();
    return true;
}

namespace {

// Steps count from 1: with three rows, step 1 gives rows[0], while 0 and 4 give null.
template <class Row>
const Row* rowOf(const std::vector<Row>& rows, int step) {
    return step >= 1 && step <= int(rows.size()) ? &rows[step - 1] : nullptr;
}

template <class T>
Ref<T> withEvents(T* condition) {
    condition->setEventContainer(Platform::getInstance()->createEventContainer());
    return Ref<T>::adopt(condition);
}

}  // namespace

Ref<GameInstanceObjective> GameInstanceObjective::create(Id id, int step, GameInstance* instance) {
    const auto* row = instance ? rowOf(instance->getTemplate()->objectives, step) : nullptr;
    const auto* logic = row ? getStrategy<InstanceObjectiveLogic>(row->logicType) : nullptr;
    if (!logic) return nullptr;
    // Objectives pass no params; their data is reached through getObjectiveTemplate instead.
    auto* objective = new GameInstanceObjective(id, instance, step, logic, nullptr);
    objective->row = row;
    return withEvents(objective);
}

Ref<GameInstanceMileStone> GameInstanceMileStone::create(Id id, int step, GameInstance* instance) {
    const auto* row = instance ? rowOf(instance->getTemplate()->milestones, step) : nullptr;
    const auto* logic = row ? getStrategy<InstanceMileStoneLogic>(row->logicType) : nullptr;
    if (!logic) return nullptr;
    auto* milestone = new GameInstanceMileStone(id, instance, step, logic, &row->params);
    milestone->row = row;
    return withEvents(milestone);
}

Ref<GameInstanceFail> GameInstanceFail::create(Id id, int step, GameInstance* instance) {
    const auto* row = instance ? rowOf(instance->getTemplate()->fails, step) : nullptr;
    const auto* logic = row ? getStrategy<InstanceFailLogic>(row->logicType) : nullptr;
    if (!logic) return nullptr;
    auto* fail = new GameInstanceFail(id, instance, step, logic, &row->params);
    fail->row = row;
    return withEvents(fail);
}

Ref<GameInstanceStarEvaluation> GameInstanceStarEvaluation::create(Id id, int step, GameInstance* instance) {
    // Star rows come from the stage template, unlike the other three kinds, which read the
    // instance template.
    const auto* row = instance ? rowOf(instance->getStageTemplate()->starEvaluations, step) : nullptr;
    const auto* logic = row ? getStrategy<InstanceStarEvaluationLogic>(row->logicType) : nullptr;
    if (!logic) return nullptr;
    auto* star = new GameInstanceStarEvaluation(id, instance, step, logic, &row->params);
    star->row = row;
    return withEvents(star);
}

void GameInstanceObjective::announce() { emit(*instance, ev::ObjectiveFinished, *this); }
void GameInstanceMileStone::announce() { emit(*instance, ev::MileStoneFinished, *this); }
void GameInstanceFail::announce() { emit(*instance, ev::ResultFail, *this); }
void GameInstanceStarEvaluation::announce() { emit(*instance, ev::StarDecided, *this); }

int GameInstanceFail::getGroupId() const { return row->group; }

bool GameInstanceFail::init() {
    // Read before the base init, so the rule's onInit already finds the text in place.
    failDesc = getTemplateParams("failDesc").getStringValue();
    finished = false;
    return InstanceCondition::init();
}

void GameInstanceStarEvaluation::setImpossibleFinish() {
    // Set before finish, so whoever hears StarDecided can tell a lost star from a won one.
    impossibleFinish = true;
    finish();
    // A lost star counts as finished only while it is being announced; afterwards isFinished is
    // false and isImpossibleFinish is true.
    finished = false;
}

}  // namespace qd
