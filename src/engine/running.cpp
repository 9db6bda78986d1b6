
/*
 * Advances the actions that nodes run. run() appends to the node's own list and enters the node in
 * one shared list, step() walks both by index, and stop() only blanks an entry, so callbacks may
 * start and stop actions during the walk. Blank entries are swept out after a node's walk, idle
 * nodes after the whole step. beginFrame() has to come before step(), because an action stamped
 * with the current frame is passed over.
 */
#include "base/log.h"
#include "engine/widgets/tree.h"

namespace engine {
namespace {

int frame = 0;
const Node* stepping = nullptr;  // its list of actions is being walked

// Nodes that run actions, in the order of their first one. Null: gone since the last frame.
std::vector<Node*>& actors() {
    static auto* only = new std::vector<Node*>;
    return *only;
}

void stepAction(Node& node, size_t index, float seconds) {
    // Callbacks may add and stop actions: nothing of the list is held across them.
    std::vector<Running>& list = NodeTree::of(node).actions;
    const Action action = list[index].action;
    if (!action || list[index].frame == frame) return;
    if (list[index].begun) {
        list[index].elapsed += seconds;
    } else {
        // The first step only begins the action: elapsed stays 0, so steps of 0.02 and 0.03
        // advance it to 0 and then to 0.03.
        list[index].begun = true;
        action->begin(&node);
    }
    if (list[index].action == action) action->advanceTo(list[index].elapsed);
    if (list[index].action == action && action->isDone()) RunningActions::stop(node, index);
}

void stepNode(Node& node, float seconds) {
    // A callback may let go of the node, which is still needed for the sweep below.
    const Ref<Node> held = &node;
    auto& inner = NodeTree::of(node);
    stepping = &node;
    for (size_t i = 0; i < inner.actions.size() && RunningActions::mayRun(node); ++i) {
        stepAction(node, i, seconds);
    }
    stepping = nullptr;
    std::erase_if(inner.actions, [](const Running& running) { return !running.action; });
}

void tidyUp() {
    std::erase_if(actors(), [](Node* node) {
        if (node && NodeTree::of(*node).actions.empty()) NodeTree::of(*node).actionsPlace = -1;
        return !node || NodeTree::of(*node).actions.empty();
    });
    // The sweep shifts the nodes, and forget() relies on each place being the node's index.
    for (size_t i = 0; i < actors().size(); ++i) NodeTree::of(*actors()[i]).actionsPlace = static_cast<int>(i);
}

}  // namespace

void RunningActions::beginFrame() { ++frame; }

void RunningActions::step(float seconds) {
    // Nodes entered during the walk lie beyond this count and wait for the next step.
    const size_t present = actors().size();
    for (size_t i = 0; i < present; ++i) {
        if (Node* const node = actors()[i]) stepNode(*node, seconds);
    }
    tidyUp();
}

void RunningActions::run(Node& node, Action action) {
    if (action->getTarget()) {
        checkFailed(__FILE__, __func__, __LINE__, "the action runs already");
        return;
    }
    action->target = &node;
    auto& inner = NodeTree::of(node);
    if (inner.actionsPlace < 0) {
        if (&node != stepping) inner.actions.clear();  // all stopped by a clean-up, and no step has swept them out
        inner.actionsPlace = static_cast<int>(actors().size());
        actors().push_back(&node);
    }
    inner.actions.push_back({action, 0, false, frame});
}

void RunningActions::stop(Node& node, size_t index) {
    // Blanked before the call, so that a stop() from within it finds null and does nothing.
    const Action action = std::exchange(NodeTree::of(node).actions[index].action, nullptr);
    if (action) action->stop();
}

void RunningActions::forget(Node& node) {
    node.stopAllActions();
    int& place = NodeTree::of(node).actionsPlace;
    if (place >= 0) actors()[place] = nullptr;
    place = -1;
}

std::vector<Ref<Node>> pauseRunningActions() {
    std::vector<Ref<Node>> held;
    for (Node* const node : actors()) {
        if (!node || !node->hasActions()) continue;
        auto& inner = NodeTree::of(*node);
        // Nodes held already are left out, so resumeActions() doesn't release a hold that this
        // call didn't set.
        if (!inner.isActive() || inner.actionsHeld) continue;
        inner.actionsHeld = true;
        held.push_back(node);
    }
    return held;
}

void resumeActions(const std::vector<Ref<Node>>& nodes) {
    for (const Ref<Node>& node : nodes) NodeTree::of(*node).actionsHeld = false;
}

}  // namespace engine
