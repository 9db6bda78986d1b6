#include "engine/widgets/tree.h"

#include <algorithm>

#include "engine/drawing/canvas.h"

namespace engine {

void NodeTree::setCompanion(Node& node, Node* companion) {
    if (Node* const before = of(node).companion) setParent(*before, nullptr);
    of(node).companion = companion;
    if (companion) setParent(*companion, &node);
}

void NodeTree::setParent(Node& node, Node* parent) {
    of(node).parent = parent;
    forgetPlace(node);
}

void NodeTree::sortChildren(const Node& node) {
    Node::Inner& inner = of(node);
    if (inner.childrenSorted) return;
    inner.childrenSorted = true;
    std::stable_sort(inner.children.begin(), inner.children.end(),
                     [](const Ref<Node>& a, const Ref<Node>& b) { return of(*a).z < of(*b).z; });
}

// --- Coming and going ---

void NodeTree::enter(Node& node) {
    static int depth = 0;
    static std::vector<Ref<Node>> comers;
    comers.push_back(&node);
    ++depth;
    enterTree(node);
    if (--depth > 0) return;
    // Only now everything that came together stands on the stage.
    for (const Ref<Node>& comer : std::exchange(comers, {})) finishEntering(*comer);
}

void NodeTree::enterTree(Node& node) {
    Node::Inner& inner = of(node);
    if (inner.onStage) return;
    const Ref<Node> held = &node;
    inner.onStage = true;
    inner.entering = true;
    node.onEnter();
    inner.entering = false;
    if (inner.companion) enterTree(*inner.companion);
    sortChildren(node);
    for (const Ref<Node>& child : std::vector(inner.children)) {
        if (inner.onStage && child->getParent() == &node) enterTree(*child);
    }
}

void NodeTree::finishEntering(Node& node) {
    Node::Inner& inner = of(node);
    if (!inner.onStage || inner.entered) return;
    const Ref<Node> held = &node;
    inner.entered = true;
    node.onEnterTransitionDidFinish();
    if (inner.companion) finishEntering(*inner.companion);
    for (const Ref<Node>& child : std::vector(inner.children)) finishEntering(*child);
}

void NodeTree::exit(Node& node) {
    Node::Inner& inner = of(node);
    if (!inner.onStage) return;
    const Ref<Node> held = &node;
    for (const Ref<Node>& child : std::vector(inner.children)) exit(*child);
    if (inner.companion) exit(*inner.companion);
    inner.onStage = false;
    inner.entered = false;
    node.onExit();
    updateTimers(node);
}

void NodeTree::cleanUp(Node& node) {
    dropTimersAndActions(node);
    if (of(node).companion) cleanUp(*of(node).companion);
    for (const Ref<Node>& child : std::vector(of(node).children)) cleanUp(*child);
}

void NodeTree::dropTimersAndActions(Node& node) {
    RunningActions::forget(node);
    Scheduler::get().unscheduleAll(&of(node));
    Scheduler::get().unscheduleAll(&node);
}

void NodeTree::updateTimers(Node& node) { Scheduler::get().setPaused(&of(node), !of(node).isActive()); }

// --- Drawing ---

int& NodeTree::nodesWithGlobalZ() {
    static int count = 0;
    return count;
}

// Draws a tree in its order. Only when nodes have a global z the whole tree is listed first.
class Painter {
 public:
    explicit Painter(Batch& batch) : batch(batch) {}

    void paint(Node& root) {
        sorting = NodeTree::nodesWithGlobalZ() > 0;
        visit(root, -1, 1);
        std::stable_sort(places.begin(), places.end(), [](const Place& a, const Place& b) {
            return a.node->getGlobalZOrder() < b.node->getGlobalZOrder();
        });
        for (const Place& place : places) draw(place);
        changeClip(-1);
    }

 private:
    struct Place {
        Node* node;
        int clip;  // index in clips; -1: none
    };

    void visit(Node& node, int clip, float opacity) {
        auto& inner = NodeTree::of(node);
        if (!inner.visible) return;
        node.beforeDrawing();
        if (inner.opacityAbove != opacity) inner.looksChanged = true;
        inner.opacityAbove = opacity;
        if (inner.children.empty()) return reach({&node, clip});

        const int ownClip = clip;
        if (const auto seen = node.clipsChildren() ? NodeTree::seenThrough(node) : std::nullopt) {
            clips.push_back(clip < 0 ? *seen : seen->within(clips[clip]));
            clip = static_cast<int>(clips.size()) - 1;
        }
        if (inner.passesOpacity) opacity *= inner.opacity / 255.0f;
        NodeTree::sortChildren(node);
        size_t next = 0;
        for (; next < inner.children.size() && NodeTree::of(*inner.children[next]).z < 0; ++next) {
            visit(*inner.children[next], clip, opacity);
        }
        reach({&node, ownClip});
        for (; next < inner.children.size(); ++next) visit(*inner.children[next], clip, opacity);
    }

    void reach(const Place& place) { sorting ? places.push_back(place) : draw(place); }

    void draw(const Place& place) {
        if (place.clip != current) changeClip(place.clip);
        place.node->draw(current < 0 ? batch : clipped);
    }

    void changeClip(int wanted) {
        if (current >= 0) batch.addWithin(clips[current], clipped);
        clipped.clear();
        current = wanted;
    }

    Batch& batch;
    Batch clipped;  // what was drawn within the current clip, still whole
    bool sorting = false;
    std::vector<Place> places;
    std::vector<Area> clips;
    int current = -1;
};

void NodeTree::collect(Node& root, Batch& batch) { Painter(batch).paint(root); }

std::vector<Node*> NodeTree::inDrawingOrder(Node& root) {
    std::vector<Node*> nodes;
    const auto list = [&nodes](const auto& self, Node& node) -> void {
        sortChildren(node);
        const auto& children = of(node).children;
        const auto above =
            std::find_if(children.begin(), children.end(), [](Node* child) { return of(*child).z >= 0; });
        for (auto child = children.begin(); child != above; ++child) self(self, **child);
        nodes.push_back(&node);
        for (auto child = above; child != children.end(); ++child) self(self, **child);
    };
    list(list, root);
    std::stable_sort(nodes.begin(), nodes.end(),
                     [](const Node* a, const Node* b) { return a->getGlobalZOrder() < b->getGlobalZOrder(); });
    return nodes;
}

std::optional<Area> NodeTree::seenThrough(Node& node) {
    Batch shapes;
    node.drawClip(shapes);
    if (shapes.isEmpty()) return {};
    Area covered = shapes.covered();
    if (!node.isClipInverted()) return covered;
    Area rest = Area::everywhere();
    for (const Area::Outline& part : covered.parts) rest.remove(part);
    return rest;
}

}  // namespace engine
