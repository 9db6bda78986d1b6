// What wins, loses and grades a run: objectives, milestones, fail conditions and stars.
// Each binds one row of the stage's data to a rule that decides when it is met.
#pragma once

#include <string>

#include "Classes/Template/ParamInfo.h"
#include "core/AnyValue.h"
#include "core/GameObject.h"
#include "core/VariableContainer.h"
#include "world/types.h"

namespace qd {

class ConditionLogic;
class GameInstance;
struct InstanceFailTemplate;
struct InstanceMileStoneTemplate;
struct SingleObjectiveTemplate;
struct StarEvaluationTemplate;

class InstanceCondition : public GameObject, public VariableContainer {
 public:
    ~InstanceCondition() override;

    void onClean() override;
    BaseValue* get(const char*) const override { return nullptr; }
    int handleMessage(GameMessage*) override { return -1; }

    GameInstance* getOwnerInstance() const;  // null once the run is taken apart
    int getStep() const { return step; }     // the row's number, from 1
    const AnyValue& getTemplateParams(const std::string& name) const;
    int param(const char* name, int otherwise) const;
    float param(const char* name, float otherwise) const;

    virtual bool init();
    virtual bool finish();
    void onInit();
    void onFinished();
    void onDestroy();  // its rule stops listening; once
    bool isActive() const { return active; }
    bool isFinished() const { return finished; }

 protected:
    InstanceCondition(Id id, GameInstance* instance, int step, const ConditionLogic* logic, const Params* params);

    virtual void announce() {}  // tells the instance that the condition is met

    Weak<GameInstance> instance;
    int step;
    const ConditionLogic* logic;
    const Params* params;
    bool listening = false;
    bool active = false;
    bool finished = false;
};

class GameInstanceObjective : public InstanceCondition {
 public:
    static Ref<GameInstanceObjective> create(Id id, int step, GameInstance* instance);
    const char* getObjectTypeString() const override { return "GameInstanceObjective"; }
    const SingleObjectiveTemplate* getObjectiveTemplate() const { return row; }

 protected:
    using InstanceCondition::InstanceCondition;
    void announce() override;

 private:
    const SingleObjectiveTemplate* row = nullptr;
};

class GameInstanceMileStone : public InstanceCondition {
 public:
    static Ref<GameInstanceMileStone> create(Id id, int step, GameInstance* instance);
    const char* getObjectTypeString() const override { return "GameInstanceMileStone"; }
    const InstanceMileStoneTemplate* getMileStoneTemplate() const { return row; }

 protected:
    using InstanceCondition::InstanceCondition;
    void announce() override;

 private:
    const InstanceMileStoneTemplate* row = nullptr;
};

// The run fails when every fail condition of one group is met.
class GameInstanceFail : public InstanceCondition {
 public:
    static Ref<GameInstanceFail> create(Id id, int step, GameInstance* instance);
    const char* getObjectTypeString() const override { return "GameInstanceFail"; }
    int getGroupId() const;
    bool init() override;

    std::string failDesc;  // shown to the player

    // --- Kept for other callers ---
    const InstanceFailTemplate* getInstanceFailTemplate() const { return row; }

 protected:
    using InstanceCondition::InstanceCondition;
    void announce() override;

 private:
    const InstanceFailTemplate* row = nullptr;
};

// One star of the result.
class GameInstanceStarEvaluation : public InstanceCondition {
 public:
    static Ref<GameInstanceStarEvaluation> create(Id id, int step, GameInstance* instance);
    const char* getObjectTypeString() const override { return "GameInstanceStarEvaluation"; }
    const StarEvaluationTemplate* getStarEvaluationTemplate() const { return row; }
    bool isImpossibleFinish() const { return impossibleFinish; }
    void setImpossibleFinish();  // the star is lost for this run

 protected:
    using InstanceCondition::InstanceCondition;
    void announce() override;  // also when it is lost

 private:
    const StarEvaluationTemplate* row = nullptr;
    bool impossibleFinish = false;
};

}  // namespace qd
