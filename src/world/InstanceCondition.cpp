/*
 * Runs the conditions of a stage run: objectives, milestones, failures and stars. Each create()
 * looks up the template row of a step and the rule for its logic type, and gives null if either is
 * missing. init() then lets the rule start watching, and finish() runs the rule's last step, ends
 * the watching and announces the result through the instance. The conditions keep plain pointers
 * to their instance and into the template rows, so the rows must outlive them, and onClean() must
 * come before the instance goes.
 */
#include "world/InstanceCondition.h"

#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "core/Platform.h"
#include "world/GameInstance.h"
#include "world/events.h"
#include "world/strategies.h"

namespace qd {

InstanceCondition::InstanceCondition(Id id, GameInstance* instance, int step, const ConditionLogic* logic,
                                     const Params* params)
    : GameObject(id), instance_(instance), step_(step), logic_(logic), params_(params) {}

InstanceCondition::~InstanceCondition() = default;  // its watches end with it

void InstanceCondition::onClean() {
    // Must come before the pointer is cleared: without an instance the rule's onDestroy is
    // skipped.
    stopListening();
    instance_ = nullptr;
}

const AnyValue& InstanceCondition::getTemplateParams(const std::string& name) const {
    if (!params_) return AnyValue::Null;
    const auto found = params_->find(name);
    return found == params_->end() ? AnyValue::Null : found->second;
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
    if (!logic_ || !instance_) return false;
    // Set before onInit, so that a rule which finishes the condition from within onInit still gets
    // its onDestroy.
    listening_ = true;
    logic_->onInit(instance_, this);
    active_ = true;
    return true;
}

void InstanceCondition::stopListening() {
    // The flag is cleared before the rule is called, so onDestroy runs at most once for each
    // init(), even if it leads back here.
    if (!std::exchange(listening_, false) || !instance_) return;
    logic_->onDestroy(instance_, this);
}

bool InstanceCondition::finish() {
    // The rule or a listener may let go of the last reference while this runs; this one keeps the
    // object alive to the end.
    Ref<InstanceCondition> keep(this);
    if (!instance_) return false;
    logic_->onFinished(instance_, this);
    stopListening();
    // Set before the announcement, so that listeners already see the condition as finished.
    finished_ = true;
    announce();
    return true;
}

namespace {

// The row of a step and its rule, or nothing and one log line.
template <class Rule, class Rows>
auto findRow(const Rows& rows, int step, const char* family, uint32_t record, const Rule*& rule) {
    using Row = typename Rows::value_type;
    // Steps count from 1: with three rows, step 1 is rows[0] and step 3 is rows[2], while 0 and 4
    // find nothing.
    const Row* row = step >= 1 && step <= int(rows.size()) ? &rows[step - 1] : nullptr;
    if (!row)
        ErrorLog("%s: no row %d (record %u)", family, step, record);
    else
        rule = findStrategy<Rule>(row->logicType, family, record);
    // The caller passes rule in as null, so it is still null here when the row is missing, and a
    // row without a rule counts as not found.
    return rule ? row : nullptr;
}

template <class T>
Ref<T> finished(T* condition) {
    condition->setEventContainer(Platform::getInstance()->createEventContainer());
    return Ref<T>::adopt(condition);
}

}  // namespace

Ref<GameInstanceObjective> GameInstanceObjective::create(Id id, int step, GameInstance* instance) {
    const auto& tmpl = *instance->getTemplate();
    const InstanceObjectiveLogic* rule = nullptr;
    const auto* row = findRow(tmpl.objectives, step, "objective", tmpl.tmplId, rule);
    if (!row) return nullptr;
    // Objectives get no parameters, so their rule reads null for any name and param() gives its
    // fallback.
    auto* objective = new GameInstanceObjective(id, instance, step, rule, nullptr);
    objective->row_ = row;
    return finished(objective);
}

Ref<GameInstanceMileStone> GameInstanceMileStone::create(Id id, int step, GameInstance* instance) {
    const auto& tmpl = *instance->getTemplate();
    const InstanceMileStoneLogic* rule = nullptr;
    const auto* row = findRow(tmpl.milestones, step, "milestone", tmpl.tmplId, rule);
    if (!row) return nullptr;
    auto* milestone = new GameInstanceMileStone(id, instance, step, rule, &row->params);
    milestone->row_ = row;
    return finished(milestone);
}

Ref<GameInstanceFail> GameInstanceFail::create(Id id, int step, GameInstance* instance) {
    const auto& tmpl = *instance->getTemplate();
    const InstanceFailLogic* rule = nullptr;
    const auto* row = findRow(tmpl.fails, step, "fail condition", tmpl.tmplId, rule);
    if (!row) return nullptr;
    auto* fail = new GameInstanceFail(id, instance, step, rule, &row->params);
    fail->row_ = row;
    return finished(fail);
}

// Stars take their rows from the stage's template, where the other three kinds use the instance's.
Ref<GameInstanceStarEvaluation> GameInstanceStarEvaluation::create(Id id, int step, GameInstance* instance) {
    const auto& stage = *instance->getStageTemplate();
    const InstanceStarEvaluationLogic* rule = nullptr;
    const auto* row = findRow(stage.starEvaluations, step, "star", stage.tmplId, rule);
    if (!row) return nullptr;
    auto* star = new GameInstanceStarEvaluation(id, instance, step, rule, &row->params);
    star->row_ = row;
    return finished(star);
}

void GameInstanceObjective::announce() { emit(*instance_, ev::ObjectiveFinished, *this); }
void GameInstanceMileStone::announce() { emit(*instance_, ev::MileStoneFinished, *this); }
void GameInstanceFail::announce() { emit(*instance_, ev::ResultFail, *this); }

int GameInstanceFail::getGroupId() const { return row_->group; }

bool GameInstanceFail::init() {
    failDesc = getTemplateParams("failDesc").getStringValue();
    // Cleared so that a failure that has already come about can be started again.
    finished_ = false;
    return InstanceCondition::init();
}

// Ends the watching of a star that can no longer be won. The mark is set first, so the rule and
// listeners can tell this end from a real one; finished_ is taken back afterwards, so the star
// doesn't remain as finished.
void GameInstanceStarEvaluation::setImpossibleFinish() {
    impossible_ = true;
    finish();
    finished_ = false;
}

}  // namespace qd
