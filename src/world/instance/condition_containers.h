// An instance's four kinds of conditions, each by id and by the number of its row.
#pragma once

#include "world/IdContainer.h"
#include "world/instance/InstanceCondition.h"

namespace qd {

// Matches on the row's number, not on the object id: HasStep{2} accepts the condition made from
// the second row. It takes the base type, so one test serves all four containers.
struct HasStep {
    int step;
    bool operator()(const InstanceCondition* condition) const { return condition->getStep() == step; }
};

// Adding does not look at the step here, so keeping one objective for each row is up to the
// caller.
class GameInstanceObjectiveContainer {
    using Member = GameInstanceObjective;
    IdContainer<Member> all;

 public:
    bool addGameInstanceObjective(Member* member) { return all.add(member); }
    bool removeGameInstanceObjective(Id id) { return all.remove(id); }
    Member* getGameInstanceObjective(Id id) const { return all.get(id); }
    Member* findGameInstanceObjective(int step) const { return all.find(HasStep{step}); }
    // The list holds its own references, so its members stay alive while a caller walks it, even
    // if a rule removes them from the container meanwhile.
    std::vector<Ref<Member>> getGameInstanceObjectiveList() const { return all.list(); }
    std::vector<Ref<Member>> getGameInstanceObjectiveList(auto keep) const { return all.list(keep); }
    void forEachGameInstanceObjective(auto each) const { all.forEach(each); }
    void clearGameInstanceObjectives() { all.clear(); }
};

// Steps are counted for each kind separately: milestone 1 and objective 1 come from different
// tables and have nothing to do with each other.
class GameInstanceMileStoneContainer {
    using Member = GameInstanceMileStone;
    IdContainer<Member> all;

 public:
    bool addGameInstanceMileStone(Member* member) { return all.add(member); }
    bool removeGameInstanceMileStone(Id id) { return all.remove(id); }
    Member* getGameInstanceMileStone(Id id) const { return all.get(id); }
    Member* findGameInstanceMileStone(int step) const { return all.find(HasStep{step}); }
    std::vector<Ref<Member>> getGameInstanceMileStoneList() const { return all.list(); }
    std::vector<Ref<Member>> getGameInstanceMileStoneList(auto keep) const { return all.list(keep); }
    void forEachGameInstanceMileStone(auto each) const { all.forEach(each); }
    void clearGameInstanceMileStones() { all.clear(); }
};

// A step names a single row, while several rows may carry the same group. Finding by step
// therefore gives one fail condition, not its group; compare getGroupId for that.
class GameInstanceFailContainer {
    using Member = GameInstanceFail;
    IdContainer<Member> all;

 public:
    bool addGameInstanceFail(Member* member) { return all.add(member); }
    bool removeGameInstanceFail(Id id) { return all.remove(id); }
    Member* getGameInstanceFail(Id id) const { return all.get(id); }
    Member* findGameInstanceFail(int step) const { return all.find(HasStep{step}); }
    std::vector<Ref<Member>> getGameInstanceFailList() const { return all.list(); }
    std::vector<Ref<Member>> getGameInstanceFailList(auto keep) const { return all.list(keep); }
    void forEachGameInstanceFail(auto each) const { all.forEach(each); }
    void clearGameInstanceFails() { all.clear(); }
};

// Steps here count the stage template's star rows. A star that is lost is not taken out by
// setImpossibleFinish, so code walking the list must ask isImpossibleFinish as well as isFinished
// to tell a lost star from an undecided one.
class GameInstanceStarEvaluationContainer {
    using Member = GameInstanceStarEvaluation;
    IdContainer<Member> all;

 public:
    bool addGameInstanceStarEvaluation(Member* member) { return all.add(member); }
    bool removeGameInstanceStarEvaluation(Id id) { return all.remove(id); }
    Member* getGameInstanceStarEvaluation(Id id) const { return all.get(id); }
    Member* findGameInstanceStarEvaluation(int step) const { return all.find(HasStep{step}); }
    std::vector<Ref<Member>> getGameInstanceStarEvaluationList() const { return all.list(); }
    std::vector<Ref<Member>> getGameInstanceStarEvaluationList(auto keep) const { return all.list(keep); }
    void forEachGameInstanceStarEvaluation(auto each) const { all.forEach(each); }
    void clearGameInstanceStarEvaluations() { all.clear(); }
};

}  // namespace qd
