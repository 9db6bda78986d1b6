// Behaviour trees: nodes ticked once a frame over one shared blackboard. Composites choose
// which children run, conditions test a value, actions do something over one or more ticks.
// Nodes may stand in several places of a tree; then they share their state.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "core/AnyValue.h"
#include "core/RefObject.h"

namespace qd {
class GeneralGameObject;
}

namespace qd::bt {

enum NodeStatus { NODESTATUS_PAUSED, NODESTATUS_RUNNING, NODESTATUS_SUCCESS, NODESTATUS_FAILURE };

class BlackBoard {
 public:
    const AnyValue& getData(const std::string& key) const;  // AnyValue::Null when absent
    void setData(const std::string& key, const AnyValue& value) { values[key] = value; }
    void clear() { values.clear(); }

 private:
    std::unordered_map<std::string, AnyValue> values;
};

class BeTreeParentNode;

class BeTreeNode : public RefObject {
 public:
    virtual void activate(BlackBoard* board);
    virtual NodeStatus update(float seconds) = 0;
    virtual void clear() {}    // interrupts it
    virtual void destroy() {}  // lets go of its children
    virtual void onPriorityChange() {}
    virtual void onPause() {}
    virtual void onResume() {}

    bool isPause() const { return paused; }
    void setPause(bool on);
    int getPriority() const { return priority; }
    void setPriority(int value);
    const std::string& getName() const { return name; }
    void setName(const std::string& text) { name = text; }

 protected:
    friend class BeTreeParentNode;

    Weak<BeTreeNode> parentNode;  // the last that took it in
    std::string name;
    BlackBoard* blackBoard = nullptr;
    bool activated = false;
    bool paused = false;
    int priority = 0;
};

class BeTreeCondition : public BeTreeNode {
 public:
    virtual bool check() = 0;
    NodeStatus update(float) override { return check() ? NODESTATUS_SUCCESS : NODESTATUS_FAILURE; }
};

// Conditions on one value of the blackboard.
class BeTreeConditionUseDB : public BeTreeCondition {
 protected:
    explicit BeTreeConditionUseDB(std::string key) : key(std::move(key)) {}
    const AnyValue& value() const { return blackBoard->getData(key); }

    std::string key;
};

class BeTreeConditionBool : public BeTreeConditionUseDB {
 public:
    BeTreeConditionBool(std::string key, bool expected) : BeTreeConditionUseDB(std::move(key)), expected(expected) {}
    bool check() override { return value().getBoolValue() == expected; }

 private:
    bool expected;
};

class BeTreeConditionNull : public BeTreeConditionUseDB {
 public:
    BeTreeConditionNull(std::string key, bool expected) : BeTreeConditionUseDB(std::move(key)), expected(expected) {}
    bool check() override { return value().isNull() == expected; }

 private:
    bool expected;
};

class BeTreeConditionInt : public BeTreeConditionUseDB {
 public:
    enum IntCompareResult { INTCOMPARE_GREATER = 1, INTCOMPARE_LESS, INTCOMPARE_EQUAL };
    BeTreeConditionInt(std::string key, int operand, IntCompareResult compare)
        : BeTreeConditionUseDB(std::move(key)), operand(operand), compare(compare) {}
    bool check() override;

 private:
    int operand;
    IntCompareResult compare;
};

class BeTreeConditionFloat : public BeTreeConditionUseDB {
 public:
    enum FloatCompareResult { FLOATCOMPARE_GREATER = 1, FLOATCOMPARE_LESS, FLOATCOMPARE_EQUAL };
    BeTreeConditionFloat(std::string key, float operand, FloatCompareResult compare)
        : BeTreeConditionUseDB(std::move(key)), operand(operand), compare(compare) {}
    bool check() override;

 private:
    float operand;
    FloatCompareResult compare;
};

class BeTreeParentNode : public BeTreeNode {
 public:
    virtual void addChild(Ref<BeTreeNode> node);
    virtual void removeChild(BeTreeNode* node);
    virtual void addConNode(Ref<BeTreeCondition> condition);
    virtual void removeConNode(BeTreeCondition* condition);
    virtual bool onConditionUpdate(float seconds);  // false when a condition fails
    const std::vector<Ref<BeTreeNode>>& getChildren() const { return children; }

    void activate(BlackBoard* board) override;
    void destroy() override;
    void onPause() override;
    void onResume() override;

 protected:
    std::vector<Ref<BeTreeCondition>> conditions;
    std::vector<Ref<BeTreeNode>> children;
};

// The first child that does not fail; begins at the first one in every tick.
class BeTreeSelector : public BeTreeParentNode {
 public:
    NodeStatus update(float seconds) override;
    void clear() override;

 protected:
    Ref<BeTreeNode> activeChild;
};

class BeTreePrioritySelector : public BeTreeSelector {
 public:
    void addChild(Ref<BeTreeNode> node) override;
    void removeChild(BeTreeNode* node) override;
    void onPriorityChange() override { needsSort = true; }
    NodeStatus update(float seconds) override;

 private:
    bool needsSort = true;
};

// One child after the other, as long as they succeed.
class BeTreeSequence : public BeTreeParentNode {
 public:
    NodeStatus update(float seconds) override;
    void clear() override;

 private:
    Ref<BeTreeNode> currentChild;
    int currentIndex = -1;
};

// Three children: the test, what follows a success, what follows anything else.
class BeTreeIfElse : public BeTreeParentNode {
 public:
    NodeStatus update(float seconds) override;
    void clear() override;

 private:
    Ref<BeTreeNode> runningBranch;
};

// All children at once. One failure fails it.
class BeTreeParallel : public BeTreeParentNode {
 public:
    enum ParallelFunction { PARALLELFUNCTION_ALL = 1, PARALLELFUNCTION_ANY };  // how many must succeed
    explicit BeTreeParallel(ParallelFunction policy) : policy(policy) {}

    void addChild(Ref<BeTreeNode> node) override;
    void removeChild(BeTreeNode* node) override;
    NodeStatus update(float seconds) override;
    void clear() override;
    void resetActiveList();

 protected:
    int runningCount = 0;
    bool started = false;
    std::vector<bool> activeList;
    ParallelFunction policy;
};

// The same, but a child's failure only takes that child out.
class BeTreeParallelFlexible : public BeTreeParallel {
 public:
    using BeTreeParallel::BeTreeParallel;
    NodeStatus update(float seconds) override;
    void clear() override;

 private:
    int flexibleCount = 0;
};

class DecoratorAlwaysRunning : public BeTreeParentNode {
 public:
    NodeStatus update(float seconds) override;
    void clear() override;

 private:
    NodeStatus childStatus = NODESTATUS_PAUSED;
};

// Fails when its child runs longer than the limit.
class DecoratorTime : public BeTreeParentNode {
 public:
    explicit DecoratorTime(float seconds) : timeLimit(seconds) {}
    NodeStatus update(float seconds) override;
    void clear() override;

 private:
    float timeLimit;
    float elapsed = 0;
    NodeStatus childStatus = NODESTATUS_PAUSED;
};

class BeTreeAction : public BeTreeNode {
 public:
    virtual void onEnter() { entered = true; }
    virtual NodeStatus onExecute(float /*seconds*/) { return paused ? NODESTATUS_PAUSED : NODESTATUS_RUNNING; }
    virtual void onExist();  // leaving it, however it ended
    virtual void onBreak() {}
    virtual void onComplete() {}
    virtual GeneralGameObject* getOwner() const { return nullptr; }  // the fighter it moves

    NodeStatus update(float seconds) override;
    void clear() override;
    void breaked() { breakRequested = true; }
    void complete() { completeRequested = true; }

 protected:
    bool entered = false;
    bool breakRequested = false;
    bool completeRequested = false;
};

class AssignAction : public BeTreeAction {
 public:
    AssignAction(std::string key, AnyValue value) : key(std::move(key)), value(std::move(value)) {}
    NodeStatus onExecute(float seconds) override;

 private:
    std::string key;
    AnyValue value;
};

class WaitAction : public BeTreeAction {
 public:
    explicit WaitAction(float seconds) : waitTime(seconds) {}
    NodeStatus update(float seconds) override;
    void clear() override { elapsed = 0; }

 private:
    float waitTime;
    float elapsed = 0;
};

// The game time of the running instance, in seconds.
void increaseGameTime(float seconds);
float getGameTime();

}  // namespace qd::bt

namespace qd {

// Owns a tree and ticks it. Writing true under "reset" on the blackboard restarts it.
class BeTree {
 public:
    explicit BeTree(bt::BlackBoard* board) : blackBoard(board) {}
    BeTree(const BeTree&) = delete;
    virtual ~BeTree();

    void awake();
    void update(float seconds);
    virtual void reset();
    virtual void init();  // builds the root after calling this one
    virtual void resetData() {}
    virtual void dump() {}

    bool active = true;
    bool dumpEnabled = false;

 protected:
    std::string resetKey = "reset";
    Ref<bt::BeTreeNode> root;
    bt::BlackBoard* blackBoard;
};

}  // namespace qd
