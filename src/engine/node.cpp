#include "engine/node.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/log.h"
#include "engine/director.h"
#include "engine/widgets/tree.h"

namespace engine {
namespace {

const std::string updateKey = "\x01update";

float radians(float degrees) { return degrees * std::numbers::pi_v<float> / 180; }

}  // namespace

// --- The tree ---

Node::Node() : inner(std::make_unique<Inner>()) {}

Node::~Node() {
    setGlobalZOrder(0);
    NodeTree::dropTimersAndActions(*this);
    for (const Ref<Node>& child : inner->children) NodeTree::setParent(*child, nullptr);
}

void Node::addChild(Node* child) { addChild(child, child ? child->getLocalZOrder() : 0); }

void Node::addChild(Node* child, int z) { addChild(child, z, child ? child->getTag() : -1); }

void Node::addChild(Node* child, int z, int tag) {
    Node* const home = holder();
    if (home != this) return home->addChild(child, z, tag);
    if (!child || child == this || child->getParent()) {
        checkFailed(__FILE__, __func__, __LINE__, child ? "the node has a parent already" : "no node to add");
        return;
    }
    const Ref<Node> held = child;
    child->setTag(tag);
    child->inner->z = z;
    inner->childrenSorted = inner->childrenSorted && (inner->children.empty() || inner->children.back()->inner->z <= z);
    inner->children.push_back(held);
    NodeTree::setParent(*child, this);
    if (inner->onStage && !inner->entering) NodeTree::enter(*child);
}

Node* Node::getParent() const { return inner->parent; }

void Node::removeChild(Node* child, bool cleanup) {
    Node* const home = holder();
    if (home != this) return home->removeChild(child, cleanup);
    const auto place = std::find(inner->children.begin(), inner->children.end(), child);
    if (!child || place == inner->children.end()) return;
    // The end of the frame frees it, for it may be in the middle of a call.
    child->retain();
    child->autorelease();
    if (child->isOnStage()) NodeTree::exit(*child);
    if (cleanup) NodeTree::cleanUp(*child);
    if (child->getParent() != this) return;  // its own callback removed it
    NodeTree::setParent(*child, nullptr);
    std::erase(inner->children, child);
}

void Node::removeAllChildren(bool cleanup) {
    for (const Ref<Node>& child : getChildren()) {
        if (Node* const parent = child->getParent()) parent->removeChild(child, cleanup);
    }
}

void Node::removeFromParentAndCleanup(bool cleanup) {
    if (inner->parent) inner->parent->removeChild(this, cleanup);
}

std::vector<Ref<Node>> Node::getChildren() const {
    Node* const home = const_cast<Node*>(this)->holder();
    if (home != this) return home->getChildren();
    NodeTree::sortChildren(*this);
    return inner->children;
}

Node* Node::getChildByName(Str name) const {
    Node* const home = const_cast<Node*>(this)->holder();
    for (const Ref<Node>& child : home->inner->children) {
        if (child->inner->name == name) return child;
    }
    return nullptr;
}

Node* Node::getChildByTag(int tag) const {
    Node* const home = const_cast<Node*>(this)->holder();
    for (const Ref<Node>& child : home->inner->children) {
        if (child->inner->tag == tag) return child;
    }
    return nullptr;
}

Node* Node::findPath(Str path) const {
    const Node* at = this;
    for (size_t start = 0; at && start <= path.size();) {
        const size_t end = std::min(path.find('/', start), path.size());
        at = at->getChildByName(path.substr(start, end - start));
        start = end + 1;
    }
    return const_cast<Node*>(at);
}

Node* Node::holder() { return this; }

// --- Place ---

Vec2 NodeTree::anchorInPoints(const Node& node) {
    const Node::Inner& inner = of(node);
    return {inner.anchor.x * inner.size.width, inner.anchor.y * inner.size.height};
}

// From the node's own space to its parent's.
Transform NodeTree::localTransform(const Node& node) {
    const Node::Inner& inner = of(node);
    const Vec2 scale = inner.scale;
    Transform turned{scale.x, 0, 0, scale.y};
    if (inner.rotation != 0) {
        const float sine = std::sin(radians(-inner.rotation));
        const float cosine = std::cos(radians(-inner.rotation));
        turned = Transform{cosine, sine, -sine, cosine} * turned;
    }
    const Vec2 corner = inner.position - turned.apply(anchorInPoints(node));
    turned.x = corner.x;
    turned.y = corner.y;
    return turned;
}

void NodeTree::forgetPlace(Node& node) {
    Node::Inner& inner = of(node);
    if (!inner.worldKnown) return;
    inner.worldKnown = false;
    inner.looksChanged = true;
    for (const Ref<Node>& child : inner.children) forgetPlace(*child);
    if (inner.companion) forgetPlace(*inner.companion);
}

void Node::setPosition(const Vec2& position) {
    if (inner->position == position) return;
    inner->position = position;
    NodeTree::forgetPlace(*this);
    placeChanged();
}

void Node::setPosition(float x, float y) { setPosition(Vec2(x, y)); }
Vec2 Node::getPosition() const { return inner->position; }
void Node::setX(float x) { setPosition(Vec2(x, inner->position.y)); }
float Node::getX() const { return inner->position.x; }
void Node::setY(float y) { setPosition(Vec2(inner->position.x, y)); }
float Node::getY() const { return inner->position.y; }

void Node::setScale(float scale) { setScale(scale, scale); }

void Node::setScale(float x, float y) {
    if (inner->scale == Vec2(x, y)) return;
    inner->scale = {x, y};
    NodeTree::forgetPlace(*this);
    placeChanged();
}

float Node::getScale() const { return inner->scale.x; }
void Node::setScaleX(float x) { setScale(x, inner->scale.y); }
float Node::getScaleX() const { return inner->scale.x; }
void Node::setScaleY(float y) { setScale(inner->scale.x, y); }
float Node::getScaleY() const { return inner->scale.y; }

void Node::setRotation(float degrees) {
    inner->rotation = degrees;
    NodeTree::forgetPlace(*this);
}

float Node::getRotation() const { return inner->rotation; }

void Node::setAnchorPoint(Vec2 anchor) {
    inner->anchor = anchor;
    NodeTree::forgetPlace(*this);
}

Vec2 Node::getAnchorPoint() const { return inner->anchor; }

void Node::setContentSize(const Size& size) {
    if (inner->size == size) return;
    inner->size = size;
    NodeTree::forgetPlace(*this);
}

Size Node::getContentSize() const { return inner->size; }

Vec2 Node::toWorld(Vec2 point) const { return getWorldTransform().apply(point); }
Vec2 Node::toLocal(Vec2 point) const { return getWorldTransform().inverse().apply(point); }
Vec2 Node::toWorldFromAnchor(Vec2 point) const { return toWorld(point + NodeTree::anchorInPoints(*this)); }

Rect Node::getBoundingBox() const {
    const Transform local = NodeTree::localTransform(*this);
    const Size size = inner->size;
    const Vec2 corners[4] = {local.apply({0, 0}), local.apply({size.width, 0}), local.apply({0, size.height}),
                             local.apply({size.width, size.height})};
    const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x, corners[3].x});
    const auto [bottom, top] = std::minmax({corners[0].y, corners[1].y, corners[2].y, corners[3].y});
    return {left, bottom, right - left, top - bottom};
}

const Transform& Node::getWorldTransform() const {
    if (!inner->worldKnown) {
        const Transform local = NodeTree::localTransform(*this);
        inner->world = inner->parent ? inner->parent->getWorldTransform() * local : local;
        inner->worldKnown = true;
    }
    return inner->world;
}

// --- Looks ---

void Node::setVisible(bool visible) { inner->visible = visible; }
bool Node::isVisible() const { return inner->visible; }

void Node::setOpacity(uint8_t opacity) {
    inner->opacity = opacity;
    inner->looksChanged = true;
}

uint8_t Node::getOpacity() const { return inner->opacity; }

void Node::setColor(Color3 color) {
    inner->color = color;
    inner->looksChanged = true;
}

Color3 Node::getColor() const { return inner->color; }

bool Node::isShown() const {
    if (!isOnStage()) return false;
    for (const Node* node = this; node; node = node->inner->parent) {
        if (!node->inner->visible) return false;
    }
    return true;
}

bool Node::isClippedAt(Vec2 world) const {
    for (Node* above = inner->parent; above; above = above->inner->parent) {
        if (!above->clipsChildren()) continue;
        if (const auto seen = NodeTree::seenThrough(*above); seen && !seen->contains(world)) return true;
    }
    return false;
}

Color4 Node::getShownColor() const {
    return premultiplied(inner->color, static_cast<uint8_t>(inner->opacity * inner->opacityAbove + 0.5f));
}

void Node::passOpacityOn() { inner->passesOpacity = true; }

void Node::setLocalZOrder(int z) {
    inner->z = z;
    if (inner->parent) inner->parent->inner->childrenSorted = false;
}

int Node::getLocalZOrder() const { return inner->z; }

void Node::setGlobalZOrder(float z) {
    NodeTree::nodesWithGlobalZ() += (z != 0) - (inner->globalZ != 0);
    inner->globalZ = z;
}

float Node::getGlobalZOrder() const { return inner->globalZ; }
void Node::setTag(int tag) { inner->tag = tag; }
int Node::getTag() const { return inner->tag; }
void Node::setName(Str name) { inner->name = name; }
Str Node::getName() const { return inner->name; }

void Node::draw(Batch&) {}
void Node::setProgram(Program* program) { inner->program = program; }
Program* Node::getProgram() const { return inner->program; }

// --- Life on the stage ---

void Node::onEnter() { resume(); }
void Node::onEnterTransitionDidFinish() {}
void Node::onExit() { pause(); }

void Node::pause() {
    inner->paused = true;
    NodeTree::updateTimers(*this);
}

void Node::resume() {
    inner->paused = false;
    NodeTree::updateTimers(*this);
}

bool Node::isOnStage() const { return inner->onStage; }
bool Node::isPaused() const { return inner->paused; }
std::string Node::describe() const { return "Node"; }

// --- Time ---

void Node::update(float) {}

void Node::scheduleUpdate() {
    schedule(updateKey, [this](float dt) { update(dt); });
}

void Node::unscheduleUpdate() { unschedule(updateKey); }

// The node's own timers hang on its inner part: whoever schedules on the node itself is never paused.
void Node::schedule(Str key, Fn<float> f, Every every) {
    const auto held = [this, f = std::move(f)](float dt) {
        const Ref<Node> self = this;
        f(dt);
    };
    Scheduler::get().schedule(inner.get(), key, held, every);
    NodeTree::updateTimers(*this);
}

void Node::unschedule(Str key) { Scheduler::get().unschedule(inner.get(), key); }
bool Node::isScheduled(Str key) const { return Scheduler::get().isScheduled(inner.get(), key); }

Action Node::runAction(Action action) {
    if (action) RunningActions::run(*this, action);
    return action;
}

void Node::stopAction(const Action& action) {
    if (!action) return;
    for (size_t i = 0; i < inner->actions.size(); ++i) {
        if (inner->actions[i].action == action) return RunningActions::stop(*this, i);
    }
}

void Node::stopActionByTag(int tag) { stopAction(getActionByTag(tag)); }

void Node::stopAllActions() {
    for (size_t i = 0; i < inner->actions.size(); ++i) RunningActions::stop(*this, i);
}

Action Node::getActionByTag(int tag) const {
    for (const Running& running : inner->actions) {
        if (running.action && running.action->getTag() == tag) return running.action;
    }
    return nullptr;
}

bool Node::hasActions() const {
    return std::any_of(inner->actions.begin(), inner->actions.end(), [](const Running& r) { return r.action; });
}

// --- Scenes and layers ---

Scene::Scene() { setContentSize(Director::get().getWindowSize()); }

Layer::Layer() { setContentSize(Director::get().getWindowSize()); }

ColorLayer* ColorLayer::create(Color4 color, Size size) {
    auto* layer = make<ColorLayer>();
    layer->setColor({color.r, color.g, color.b});
    layer->setOpacity(color.a);
    if (size != Size{}) layer->setContentSize(size);
    return layer;
}

void ColorLayer::draw(Batch& batch) {
    const Transform& world = getWorldTransform();
    const Size size = getContentSize();
    const Color4 color = getShownColor();
    const Vertex corners[4] = {{world.apply({0, 0}), {}, color},
                               {world.apply({0, size.height}), {}, color},
                               {world.apply({size.width, size.height}), {}, color},
                               {world.apply({size.width, 0}), {}, color}};
    batch.addQuad(nullptr, corners, Blend::normal, getProgram());
}

}  // namespace engine
