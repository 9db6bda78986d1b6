// An instance's four kinds of conditions, each by id and by the number of its row.
#pragma once

#include "world/IdContainer.h"
#include "world/instance/InstanceCondition.h"

namespace qd {

struct HasStep {
    int step;
    bool operator()(const InstanceCondition* condition) const { return condition->getStep() == step; }
};

class GameInstanceObjectiveContainer {
    using Member = GameInstanceObjective;
    IdContainer<Member> all_;

 public:
    bool addGameInstanceObjective(Member* member) { return all_.add(member); }
    bool removeGameInstanceObjective(Id id) { return all_.remove(id); }
    Member* getGameInstanceObjective(Id id) const { return all_.get(id); }
    Member* findGameInstanceObjective(int step) const { return all_.find(HasStep{step}); }
    std::vector<Ref<Member>> getGameInstanceObjectiveList() const { return all_.list(); }
    std::vector<Ref<Member>> getGameInstanceObjectiveList(auto keep) const { return all_.list(keep); }
    void forEachGameInstanceObjective(auto each) const { all_.forEach(each); }
    void clearGameInstanceObjectives() { all_.clear(); }
};

class GameInstanceMileStoneContainer {
    using Member = GameInstanceMileStone;
    IdContainer<Member> all_;

 public:
    bool addGameInstanceMileStone(Member* member) { return all_.add(member); }
    bool removeGameInstanceMileStone(Id id) { return all_.remove(id); }
    Member* getGameInstanceMileStone(Id id) const { return all_.get(id); }
    Member* findGameInstanceMileStone(int step) const { return all_.find(HasStep{step}); }
    std::vector<Ref<Member>> getGameInstanceMileStoneList() const { return all_.list(); }
    std::vector<Ref<Member>> getGameInstanceMileStoneList(auto keep) const { return all_.list(keep); }
    void forEachGameInstanceMileStone(auto each) const { all_.forEach(each); }
    void clearGameInstanceMileStones() { all_.clear(); }
};

class GameInstanceFailContainer {
    using Member = GameInstanceFail;
    IdContainer<Member> all_;

 public:
    bool addGameInstanceFail(Member* member) { return all_.add(member); }
    bool removeGameInstanceFail(Id id) { return all_.remove(id); }
    Member* getGameInstanceFail(Id id) const { return all_.get(id); }
    Member* findGameInstanceFail(int step) const { return all_.find(HasStep{step}); }
    std::vector<Ref<Member>> getGameInstanceFailList() const { return all_.list(); }
    std::vector<Ref<Member>> getGameInstanceFailList(auto keep) const { return all_.list(keep); }
    void forEachGameInstanceFail(auto each) const { all_.forEach(each); }
    void clearGameInstanceFails() { all_.clear(); }
};

class GameInstanceStarEvaluationContainer {
    using Member = GameInstanceStarEvaluation;
    IdContainer<Member> all_;

 public:
    bool addGameInstanceStarEvaluation(Member* member) { return all_.add(member); }
    bool removeGameInstanceStarEvaluation(Id id) { return all_.remove(id); }
    Member* getGameInstanceStarEvaluation(Id id) const { return all_.get(id); }
    Member* findGameInstanceStarEvaluation(int step) const { return all_.find(HasStep{step}); }
    std::vector<Ref<Member>> getGameInstanceStarEvaluationList() const { return all_.list(); }
    std::vector<Ref<Member>> getGameInstanceStarEvaluationList(auto keep) const { return all_.list(keep); }
    void forEachGameInstanceStarEvaluation(auto each) const { all_.forEach(each); }
    void clearGameInstanceStarEvaluations() { all_.clear(); }
};

}  // namespace qd
