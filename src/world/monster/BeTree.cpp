/*
 * Runs behaviour trees. BeTree::update handles a pending reset, then hands the elapsed seconds to
 * the root, and each parent passes them on to the children it chooses. The status a child returns
 * decides whether its parent moves on, stops or waits for the next update. Parents remember which
 * child is under way, so that they can continue it or break it off with clear. Nodes share data
 * through the blackboard they receive in awake, which has to come before the first update.
 */
#include "world/monster/BeTree.h"

#include <algorithm>

namespace qd::bt {

namespace {

// Paused counts as unfinished, so a paused child keeps its place in a sequence instead of letting
// the next one start.
bool isUnfinished(NodeStatus status) { return status == NODESTATUS_RUNNING || status == NODESTATUS_PAUSED; }

// With how 1, a value of 5 against an operand of 3 holds; with 2 or 3 it does not. A how outside 1
// to 3 holds for every value.
template <class Value>
bool compares(int how, Value value, Value operand) {
    switch (how) {
        case 1:
            return value > operand;
        case 2:
            return value < operand;
        case 3:
            return value == operand;
    }
    return true;
}

// One clock for all trees, moved on only by increaseGameTime.
float gameTime = 1000;

}  // namespace

void increaseGameTime(float seconds) { gameTime += seconds; }
float getGameTime() { return gameTime; }

const AnyValue& BlackBoard::getData(const std::string& key) const {
    const auto found = values.find(key);
    return found == values.end() ? AnyValue::Null : found->second;
}

void BeTreeNode::activate(BlackBoard* board) {
    // The first blackboard stays: a node that stands in several places is activated again without
    // effect.
    if (activated) return;
    activated = true;
    blackBoard = board;
}

void BeTreeNode::setPause(bool on) {
    if (paused == on) return;
    paused = on;
    on ? onPause() : onResume();
}

void BeTreeNode::setPriority(int value) {
    if (priority == value) return;
    priority = value;
    if (parentNode) parentNode->onPriorityChange();
}

bool BeTreeConditionInt::check() { return compares(compare, value().getIntValue(), operand); }
bool BeTreeConditionFloat::check() { return compares(compare, value().getFloatValue(), operand); }

// Parents.

void BeTreeParentNode::addChild(Ref<BeTreeNode> node) {
    if (!node) return;
    node->parentNode = this;
    children.push_back(std::move(node));
}

void BeTreeParentNode::removeChild(BeTreeNode* node) {
    const auto found = std::find_if(children.begin(), children.end(), [&](auto& child) { return child.get() == node; });
    if (found != children.end()) children.erase(found);
}

void BeTreeParentNode::addConNode(Ref<BeTreeCondition> condition) {
    if (condition) conditions.push_back(std::move(condition));
}

void BeTreeParentNode::removeConNode(BeTreeCondition* condition) {
    const auto found =
        std::find_if(conditions.begin(), conditions.end(), [&](auto& one) { return one.get() == condition; });
    if (found != conditions.end()) conditions.erase(found);
}

// A condition fails the node only by returning failure; one that is still running lets it go on.
// The first failure ends the search, so later conditions are not updated that time. With no
// conditions the node may run.
bool BeTreeParentNode::onConditionUpdate(float seconds) {
    return std::none_of(conditions.begin(), conditions.end(),
                        [&](auto& condition) { return condition->update(seconds) == NODESTATUS_FAILURE; });
}

void BeTreeParentNode::activate(BlackBoard* board) {
    BeTreeNode::activate(board);
    for (const auto& condition : conditions) condition->activate(board);
    for (const auto& child : children) child->activate(board);
}

// A node may stand in several places, and so be told more than once.
void BeTreeParentNode::destroy() {
    // The lists are emptied before the children are told, so a second destroy finds nothing left
    // to do.
    for (const auto& child : std::exchange(children, {})) child->destroy();
    for (const auto& condition : std::exchange(conditions, {})) condition->destroy();
}

void BeTreeParentNode::onPause() {
    for (const auto& child : children) child->setPause(paused);
}

// setPause has already stored the new state, so passing paused on serves for resuming as well.
void BeTreeParentNode::onResume() { onPause(); }

// Starts from the first child at every update, so an earlier child can take over from a later one.
// If the third was running and the first now returns running, the third is cleared and the first
// becomes active.
NodeStatus BeTreeSelector::update(float seconds) {
    if (!onConditionUpdate(seconds)) {
        clear();
        return NODESTATUS_FAILURE;
    }
    for (const auto& child : children) {
        const NodeStatus status = child->update(seconds);
        if (status == NODESTATUS_FAILURE) continue;
        if (activeChild && activeChild != child.get()) activeChild->clear();
        activeChild = child.get();
        return status;
    }
    // Every child has just failed, the active one included, so there is nothing left to break off.
    activeChild = nullptr;
    return NODESTATUS_FAILURE;
}

void BeTreeSelector::clear() {
    if (const auto child = std::exchange(activeChild, nullptr)) child->clear();
}

void BeTreePrioritySelector::addChild(Ref<BeTreeNode> node) {
    BeTreeSelector::addChild(std::move(node));
    needsSort = true;
}

void BeTreePrioritySelector::removeChild(BeTreeNode* node) {
    BeTreeSelector::removeChild(node);
    needsSort = true;
}

NodeStatus BeTreePrioritySelector::update(float seconds) {
    // Sorting waits for the next update after a change. Higher priorities come first and equal
    // ones keep the order they were added in.
    if (std::exchange(needsSort, false))
        std::stable_sort(children.begin(), children.end(),
                         [](auto& a, auto& b) { return a->getPriority() > b->getPriority(); });
    return BeTreeSelector::update(seconds);
}

// Continues where it stopped: if the second of three children is running, the next update begins
// with it and does not run the first again. A failing child ends the sequence, and an empty
// sequence succeeds.
NodeStatus BeTreeSequence::update(float seconds) {
    if (!onConditionUpdate(seconds)) {
        clear();
        return NODESTATUS_FAILURE;
    }
    if (!currentChild) currentIndex = 0;
    NodeStatus status = NODESTATUS_SUCCESS;
    for (; currentIndex < static_cast<int>(children.size()); ++currentIndex) {
        currentChild = children[currentIndex].get();
        status = currentChild->update(seconds);
        if (isUnfinished(status)) return status;
        if (status == NODESTATUS_FAILURE) break;
    }
    currentChild = nullptr;
    currentIndex = -1;
    return status;
}

void BeTreeSequence::clear() {
    currentIndex = -1;
    if (const auto child = std::exchange(currentChild, nullptr)) child->clear();
}

// Needs three children: the test, the branch for success and the branch for anything else. The
// test runs at every update, so a changed answer breaks off the running branch before the other
// one starts.
NodeStatus BeTreeIfElse::update(float seconds) {
    if (!onConditionUpdate(seconds)) {
        clear();
        return NODESTATUS_FAILURE;
    }
    const bool holds = children[0]->update(seconds) == NODESTATUS_SUCCESS;
    auto* branch = children[holds ? 1 : 2].get();
    if (runningBranch && runningBranch != branch) clear();
    const NodeStatus status = branch->update(seconds);
    runningBranch = status == NODESTATUS_RUNNING ? branch : nullptr;
    return status;
}

void BeTreeIfElse::clear() {
    if (const auto branch = std::exchange(runningBranch, nullptr)) branch->clear();
}

void BeTreeParallel::addChild(Ref<BeTreeNode> node) {
    // Checked here as well as in the base, because a null child must not add a flag: activeList
    // has one entry for each child, at the same index.
    if (!node) return;
    BeTreeParentNode::addChild(std::move(node));
    activeList.push_back(false);
}

void BeTreeParallel::removeChild(BeTreeNode* node) {
    const auto found = std::find_if(children.begin(), children.end(), [&](auto& child) { return child.get() == node; });
    if (found == children.end()) return;
    activeList.erase(activeList.begin() + (found - children.begin()));
    children.erase(found);
}

// The first round updates every child, and later rounds only those still flagged as running. A
// failure ends the whole node in either round and clears the children under way.
NodeStatus BeTreeParallel::update(float seconds) {
    const auto end = [this](NodeStatus status) {
        clear();
        return status;
    };
    if (!onConditionUpdate(seconds)) return end(NODESTATUS_FAILURE);
    if (!started) {
        size_t successes = 0;
        runningCount = 0;
        for (size_t i = 0; i < children.size(); ++i) {
            const NodeStatus status = children[i]->update(seconds);
            if (status == NODESTATUS_FAILURE) return end(status);
            if (status == NODESTATUS_SUCCESS) ++successes;
            if (status != NODESTATUS_RUNNING) continue;
            activeList[i] = true;
            ++runningCount;
        }
        if (successes > 0 && policy == PARALLELFUNCTION_ANY) return end(NODESTATUS_SUCCESS);
        // All children succeeded at once, so no flag is set and nothing needs clearing. This also
        // covers a node without children.
        if (successes >= children.size()) return NODESTATUS_SUCCESS;
        started = true;
        return NODESTATUS_RUNNING;
    }
    for (size_t i = 0; i < children.size(); ++i) {
        if (!activeList[i]) continue;
        const NodeStatus status = children[i]->update(seconds);
        if (isUnfinished(status)) continue;
        // Dropped before end is called, so clear does not break off a child that has already
        // finished.
        activeList[i] = false;
        if (status == NODESTATUS_FAILURE || policy != PARALLELFUNCTION_ALL) return end(status);
        // When all must succeed, two running children bring the count from 2 to 1 and then to 0,
        // and only the last gives success.
        if (--runningCount > 0) continue;
        started = false;
        return NODESTATUS_SUCCESS;
    }
    return NODESTATUS_RUNNING;
}

void BeTreeParallel::clear() {
    for (size_t i = 0; i < children.size(); ++i) {
        if (!activeList[i]) continue;
        activeList[i] = false;
        children[i]->clear();
    }
    runningCount = 0;
    started = false;
}

void BeTreeParallel::resetActiveList() { activeList.assign(activeList.size(), false); }

// Unlike the plain parallel node, a failing child does not stop the others. A flexibleCount of 0
// also means that no round is under way, so the next update starts all children.
NodeStatus BeTreeParallelFlexible::update(float seconds) {
    const auto end = [this](NodeStatus status) {
        clear();
        return status;
    };
    if (!onConditionUpdate(seconds)) return end(NODESTATUS_FAILURE);
    if (flexibleCount == 0) {
        bool succeeded = false;
        for (size_t i = 0; i < children.size(); ++i) {
            const NodeStatus status = children[i]->update(seconds);
            succeeded |= status == NODESTATUS_SUCCESS;
            if (status != NODESTATUS_RUNNING) continue;
            activeList[i] = true;
            ++flexibleCount;
        }
        // Everything finished in the first round: a single success is enough, whatever the policy.
        if (flexibleCount == 0) return succeeded ? NODESTATUS_SUCCESS : NODESTATUS_FAILURE;
        if (succeeded && policy == PARALLELFUNCTION_ANY) return end(NODESTATUS_SUCCESS);
        return NODESTATUS_RUNNING;
    }
    for (size_t i = 0; i < children.size(); ++i) {
        if (!activeList[i]) continue;
        const NodeStatus status = children[i]->update(seconds);
        if (isUnfinished(status)) continue;
        activeList[i] = false;
        if (status == NODESTATUS_SUCCESS && policy != PARALLELFUNCTION_ALL) return end(status);
        // The last child to finish decides: if one succeeds and the other fails later, the node
        // fails.
        if (--flexibleCount == 0) return status;
    }
    return NODESTATUS_RUNNING;
}

void BeTreeParallelFlexible::clear() {
    BeTreeParallel::clear();
    flexibleCount = 0;
}

NodeStatus DecoratorAlwaysRunning::update(float seconds) {
    if (!onConditionUpdate(seconds)) {
        clear();
        return NODESTATUS_FAILURE;
    }
    // The child's result is kept only so that clear knows whether there is something to break off;
    // the parent sees running.
    childStatus = children.front()->update(seconds);
    return NODESTATUS_RUNNING;
}

void DecoratorAlwaysRunning::clear() {
    if (childStatus == NODESTATUS_RUNNING) children.front()->clear();
}

// The time is added before the test, and the limit itself is still allowed. With a limit of 2 and
// steps of 0.5, the child runs at 0.5 to 2.0 and the fifth update fails without running it.
NodeStatus DecoratorTime::update(float seconds) {
    elapsed += seconds;
    if (elapsed > timeLimit) {
        clear();
        elapsed = 0;
        return NODESTATUS_FAILURE;
    }
    const NodeStatus status = children.front()->update(seconds);
    // Paused here stands for a child that is not running, which makes clear leave it alone.
    childStatus = status == NODESTATUS_RUNNING ? status : NODESTATUS_PAUSED;
    if (status != NODESTATUS_RUNNING) elapsed = 0;
    return status;
}

void DecoratorTime::clear() {
    if (childStatus != NODESTATUS_RUNNING) return;
    elapsed = 0;
    childStatus = NODESTATUS_PAUSED;
    children.front()->clear();
}

// Actions.

void BeTreeAction::onExist() { entered = breakRequested = completeRequested = false; }

NodeStatus BeTreeAction::update(float seconds) {
    // Comes before the requests, so a break or completion asked for during a pause waits until the
    // action resumes.
    if (paused) return NODESTATUS_PAUSED;
    if (!entered) onEnter();
    NodeStatus status = NODESTATUS_RUNNING;
    // A break wins when both requests are set.
    if (breakRequested) {
        onBreak();
        status = NODESTATUS_FAILURE;
    } else if (completeRequested) {
        onComplete();
        status = NODESTATUS_SUCCESS;
    } else {
        status = onExecute(seconds);
    }
    if (!isUnfinished(status)) onExist();
    return status;
}

void BeTreeAction::clear() {
    // An action that was never entered, or has already ended, has nothing to break, so parents may
    // clear it freely.
    if (!entered) return;
    onBreak();
    onExist();
}

NodeStatus AssignAction::onExecute(float) {
    blackBoard->setData(key, value);
    return NODESTATUS_SUCCESS;
}

// Replaces the whole update of BeTreeAction, so its enter and break steps play no part. A wait of
// 1 with steps of 0.5 succeeds at the third update, as 1.0 is not yet past the limit.
NodeStatus WaitAction::update(float seconds) {
    elapsed += seconds;
    if (elapsed <= waitTime) return NODESTATUS_RUNNING;
    elapsed = 0;
    return NODESTATUS_SUCCESS;
}

}  // namespace qd::bt

namespace qd {

BeTree::~BeTree() {
    if (root) root->destroy();
}

void BeTree::awake() {
    // Puts the reset flag on the blackboard first, so the first update does not start with a
    // reset.
    init();
    if (root) root->activate(blackBoard);
}

void BeTree::update(float seconds) {
    if (!active) return;
    // Read before the root runs, so a reset that a node asks for during an update happens at the
    // start of the next one. The flag is then lowered, so one request gives one reset.
    if (blackBoard->getData(resetKey).getBoolValue()) {
        reset();
        blackBoard->setData(resetKey, false);
    }
    resetData();
    if (root) root->update(seconds);
    if (dumpEnabled) dump();
}

void BeTree::reset() {
    if (root) root->clear();
}

void BeTree::init() { blackBoard->setData(resetKey, false); }

}  // namespace qd
