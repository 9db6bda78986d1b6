#include "engine/tree.h"

#include <algorithm>

#include "engine/canvas.h"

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

// Lists a tree in the order of drawing, then draws it.
class Painter {
 public:
    explicit Painter(bool withHidden = false) : withHidden(withHidden) {}

    void list(Node& node, int clip = -1, float opacity = 1) {
        auto& inner = NodeTree::of(node);
        if (!inner.visible && !withHidden) return;
        if (!withHidden) {
            node.beforeDrawing();
            inner.opacityAbove = opacity;
        }
        const Place place{&node, inner.globalZ, clip};
        anyGlobalZ = anyGlobalZ || inner.globalZ != 0;
        if (inner.children.empty()) {
            places.push_back(place);
            return;
        }

        if (node.clipsChildren()) {
            clips.push_back({&node, clip});
            clip = static_cast<int>(clips.size()) - 1;
        }
        if (inner.passesOpacity) opacity *= inner.opacity / 255.0f;
        NodeTree::sortChildren(node);
        size_t next = 0;
        for (; next < inner.children.size() && NodeTree::of(*inner.children[next]).z < 0; ++next) {
            list(*inner.children[next], clip, opacity);
        }
        places.push_back(place);
        for (; next < inner.children.size(); ++next) list(*inner.children[next], clip, opacity);
    }

    void sort() {
        if (!anyGlobalZ) return;
        std::stable_sort(places.begin(), places.end(),
                         [](const Place& a, const Place& b) { return a.globalZ < b.globalZ; });
    }

    void drawUnclipped(Batch& batch) {
        for (const Place& place : places) place.node->draw(batch);
    }

    void draw(Batch& batch, Size world) {
        for (const Place& place : places) {
            if (place.clip != current) changeClip(place.clip, batch, world);
            place.node->draw(batch);
        }
        changeClip(-1, batch, world);
    }

    std::vector<Node*> getNodes() const {
        std::vector<Node*> nodes;
        for (const Place& place : places) nodes.push_back(place.node);
        return nodes;
    }

 private:
    struct Place {
        Node* node;
        float globalZ;
        int clip;  // index in clips; -1: none
    };
    struct Clip {
        Node* node;
        int outer;
    };
    struct OpenClip {
        int clip;
        int level;  // as that of the one below when it draws nothing
    };

    void changeClip(int wanted, Batch& batch, Size world) {
        batch.flush(world);
        current = wanted;
        std::vector<int> chain;
        for (int clip = wanted; clip >= 0; clip = clips[clip].outer) chain.insert(chain.begin(), clip);
        size_t common = 0;
        while (common < chain.size() && common < open.size() && open[common].clip == chain[common]) ++common;

        const int levelBefore = open.empty() ? 0 : open.back().level;
        open.resize(common);
        int level = open.empty() ? 0 : open.back().level;
        if (level < levelBefore) clipping::lower(level, world);
        for (size_t i = common; i < chain.size(); ++i) {
            Node& node = *clips[chain[i]].node;
            Batch shapes;
            node.drawClip(shapes);
            if (!shapes.isEmpty()) clipping::raise(++level, shapes, node.isClipInverted(), world);
            open.push_back({chain[i], level});
        }
    }

    bool withHidden;
    bool anyGlobalZ = false;
    std::vector<Place> places;
    std::vector<Clip> clips;
    std::vector<OpenClip> open;
    int current = -1;
};

void NodeTree::draw(Node& root, Batch& batch, Size world) {
    Painter painter;
    painter.list(root);
    painter.sort();
    painter.draw(batch, world);
}

void NodeTree::collect(Node& root, Batch& batch) {
    Painter painter;
    painter.list(root);
    painter.drawUnclipped(batch);
}

std::vector<Node*> NodeTree::inDrawingOrder(Node& root) {
    Painter painter(true);
    painter.list(root);
    painter.sort();
    return painter.getNodes();
}

bool NodeTree::clipsAwayAt(Node& node, Vec2 world) {
    Batch shapes;
    node.drawClip(shapes);
    return !shapes.isEmpty() && shapes.covers(world) == node.isClipInverted();
}

}  // namespace engine
