#pragma once

#include <optional>
#include <vector>

#include "engine/drawing/area.h"
#include "engine/node.h"

namespace engine {

// An action that runs on a node.
struct Running {
    Action action;  // empty once it is over
    double elapsed = 0;
    bool begun = false;
    int frame = 0;  // in which it was started: it waits for the next
};

struct alignas(64) Node::Inner {
    // What drawing reads of every node stands in one cache line.
    std::vector<Ref<Node>> children;
    Ref<Program> program;
    Node* parent = nullptr;
    float opacityAbove = 1;  // passed on by ancestors, as of the last drawing
    int z = 0;
    bool visible = true;
    bool looksChanged = true;  // place or colour, since the node itself took note
    bool childrenSorted = true;
    bool passesOpacity = false;
    bool worldKnown = false;  // then all ancestors' are known, too
    uint8_t opacity = 255;

    Color3 color;
    Transform world;
    float globalZ = 0;
    Vec2 position;
    Vec2 scale{1, 1};
    Vec2 anchor;
    Size size;
    float rotation = 0;

    Node* companion = nullptr;  // belongs to this node without being its child

    bool onStage = false;
    bool entering = false;  // onEnter() runs; children follow when it is over
    bool entered = false;   // with the whole tree
    bool paused = false;
    bool actionsHeld = false;  // by pauseRunningActions()
    int tag = -1;
    std::string name;
    std::vector<Running> actions;
    int actionsPlace = -1;  // in the list of nodes that run some

    bool isActive() const { return onStage && !paused; }  // timers, actions and listeners
};

// What the layer does with whole trees. For its own use.
struct NodeTree {
    static Node::Inner& of(const Node& node) { return *node.inner; }

    // A companion belongs to a node, and comes and goes with it, without being its child.
    static void setCompanion(Node&, Node* companion);
    static void setParent(Node&, Node*);
    static void sortChildren(const Node&);

    static Vec2 anchorInPoints(const Node&);
    static Transform localTransform(const Node&);
    static int& nodesWithGlobalZ();
    static void forgetPlace(Node&);

    // Whether what was drawn for the node last time is still right; asks once.
    static bool takeChange(Node& node) { return std::exchange(of(node).looksChanged, false); }

    static void enter(Node&);
    static void exit(Node&);
    static void cleanUp(Node&);
    static void dropTimersAndActions(Node&);
    // Tells the node's timers after a change of the stage or a pause.
    static void updateTimers(Node&);

    // The triangles of what is visible, sorted and clipped.
    static void collect(Node& root, Batch&);
    // All nodes in the order of drawing, hidden ones too.
    static std::vector<Node*> inDrawingOrder(Node& root);
    // Where a node's clip lets its children be seen; nothing when it doesn't clip.
    static std::optional<Area> seenThrough(Node&);

 private:
    static void enterTree(Node&);
    static void finishEntering(Node&);
};

// All actions that run now. For the layer's own use.
struct RunningActions {
    static void beginFrame();  // what is started from now on waits for the next
    static void step(float seconds);
    static void run(Node&, Action);
    static void stop(Node&, size_t index);
    static void forget(Node&);
    static bool mayRun(const Node& node) { return NodeTree::of(node).isActive() && !NodeTree::of(node).actionsHeld; }
};

}  // namespace engine
