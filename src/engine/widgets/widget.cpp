#include "engine/widgets/widget.h"

#include <algorithm>
#include <cmath>

#include "engine/director.h"
#include "engine/drawing/text.h"
#include "engine/widgets/list.h"
#include "engine/widgets/tree.h"

namespace engine {

Widget::Widget() {
    setAnchorPoint({0.5f, 0.5f});
    passOpacityOn();
}

Widget::~Widget() { NodeTree::setCompanion(*this, nullptr); }

void Widget::setTouchListener(TouchHandler handler) {
    setTouchEnabled(handler != nullptr);
    onTouch = std::move(handler);
}

void Widget::setClickListener(ClickHandler handler) {
    if (handler) setTouchEnabled(true);
    onClick = std::move(handler);
}

void Widget::setEditorListener(EditorHandler handler) { onEditor = std::move(handler); }

void Widget::setTouchEnabled(bool touchable) {
    if (touchable == isTouchEnabled()) return;
    if (!touchable) {
        Input::get().remove(listener);
        listener = nullptr;
        return lift();
    }
    listener = Ref<TouchListener>::adopt(new TouchListener);
    listener->onTouchBegan = [this](Touch& t) { return touchBegan(t); };
    listener->onTouchMoved = [this](Touch& t) { touchMoved(t); };
    listener->onTouchEnded = [this](Touch& t) {
        // When the finger has stayed, it is the widget that has moved away.
        touchOver(t, t.stays() || isTouchedAt(t.now) ? TouchType::ended : TouchType::cancelled);
    };
    listener->onTouchCancelled = [this](Touch& t) { touchOver(t, TouchType::cancelled); };
    listener->setSwallowTouches(swallows);
    Input::get().add(listener, this);
}

bool Widget::isTouchEnabled() const { return listener != nullptr; }

void Widget::setSwallowTouches(bool swallow) {
    swallows = swallow;
    if (listener) listener->setSwallowTouches(swallow);
}

bool Widget::isSwallowTouches() const { return swallows; }

void Widget::setEnabled(bool on) {
    if (enabled == on) return;
    enabled = on;
    onWidgetState();
}

bool Widget::isEnabled() const { return enabled; }

void Widget::setHighlighted(bool on) {
    if (highlighted == on) return;
    highlighted = on;
    onWidgetState();
}

bool Widget::isHighlighted() const { return highlighted; }

bool Widget::isPressed() const { return highlighted || (finger >= 0 && !lost); }

Rect Widget::getTouchArea() const {
    const Size size = getContentSize();
    const Transform& place = getWorldTransform();
    const float scale = std::sqrt(std::abs(place.a * place.d - place.b * place.c));
    const float least = isForFingers() && scale > 0 && size.width > 0 ? leastTouchArea / scale : 0;
    const Size area{std::max(size.width, least), std::max(size.height, least)};
    return {(size.width - area.width) / 2, (size.height - area.height) / 2, area.width, area.height};
}

bool Widget::isTouchedAt(Vec2 world) const {
    const Transform& place = getWorldTransform();
    if (place.a * place.d == place.b * place.c) return false;  // flattened: nothing to hit
    return getTouchArea().contains(toLocal(world)) && !isClippedAt(world);
}

// --- Touches ---

bool Widget::touchBegan(Touch& t) {
    if (!enabled || finger >= 0 || !isShown() || !isTouchedAt(t.now)) return false;
    if (t.isStray) return true;
    const Ref<Widget> self = this;
    touch = t;
    finger = t.finger;
    lost = false;
    onWidgetState();
    if (ScrollView* view = scroller()) view->follow(TouchType::began, t, this);
    tell(TouchType::began);
    return true;
}

void Widget::touchMoved(Touch& t) {
    if (t.finger != finger) return;
    const Ref<Widget> self = this;
    touch = t;
    ScrollView* const view = scroller();
    ScrollView* const dragged = view ? view->follow(TouchType::moved, t, this) : nullptr;
    if (lost) return;
    if (!dragged || dragged == this) return tell(TouchType::moved);
    lost = true;
    onWidgetState();
    tell(TouchType::cancelled);
}

void Widget::touchOver(Touch& t, TouchType type) {
    if (t.finger != finger) return;
    const Ref<Widget> self = this;
    touch = t;
    const bool mine = !lost;
    if (ScrollView* view = scroller()) view->follow(type, t, this);
    finger = -1;
    onWidgetState();
    if (mine) tell(type);
}

// The rest of the touch won't be heard: the widget leaves the stage, pauses or takes no touches any more.
void Widget::lift() {
    if (finger < 0) return;
    if (ScrollView* view = scroller()) view->follow(TouchType::cancelled, touch, this);
    finger = -1;
    onWidgetState();
}

// A listener may replace or remove itself, or the widget.
void Widget::tell(TouchType type) {
    onWidgetTouch(type);
    if (type == TouchType::ended && onAnyClick && (onTouch || onClick || onEditor)) onAnyClick(this);
    if (const TouchHandler handler = onTouch) handler(this, type);
    if (type != TouchType::ended) return;
    if (const ClickHandler handler = onClick) handler(this);
}

void Widget::tellEditorListener(int what) {
    if (const EditorHandler handler = onEditor) handler(this, what);
}

ScrollView* Widget::scrollViewAround() const {
    for (Node* above = getParent(); above; above = above->getParent()) {
        if (auto* view = dynamic_cast<ScrollView*>(above)) return view;
    }
    return nullptr;
}

void Widget::pause() {
    Node::pause();
    lift();
}

// --- Parts ---

void Widget::addPart(Node* part) {
    if (!parts) {
        parts = make<Node>();
        NodeTree::setCompanion(*this, parts);
    }
    parts->addChild(part);
}

void Widget::removePart(Node* part) {
    if (part) parts->removeChild(part);
}

void Widget::draw(Batch& batch) {
    if (!parts) return;
    const auto& own = NodeTree::of(*this);
    const float opacity = own.opacityAbove * static_cast<float>(own.opacity) / 255;
    for (const Ref<Node>& part : NodeTree::of(*parts).children) {
        auto& inner = NodeTree::of(*part);
        if (inner.opacityAbove != opacity) inner.looksChanged = true;
        inner.opacityAbove = opacity;
        if (inner.visible) part->draw(batch);
    }
}

// --- Panel ---

Panel::Panel() { setAnchorPoint({0, 0}); }

void Panel::setBackground(Color3 color, uint8_t opacity) {
    background = color;
    backgroundOpacity = opacity;
}

void Panel::setClipping(bool clip) { clipping = clip; }
bool Panel::isClipping() const { return clipping; }

void Panel::fill(Batch& batch, Color4 color) const {
    const Transform& world = getWorldTransform();
    const auto [width, height] = getContentSize();
    const Size window = Director::get().getWindowSize();
    // An upright one ends with the window: a driver that draws in software has a quick way only for what it sees whole.
    const auto corner = [&](float x, float y) -> Vertex {
        const Vec2 at = world.apply({x, y});
        if (world.b != 0 || world.c != 0) return {at, {}, color};
        return {{std::clamp(at.x, 0.0f, window.width), std::clamp(at.y, 0.0f, window.height)}, {}, color};
    };
    const Vertex corners[4] = {corner(0, 0), corner(0, height), corner(width, height), corner(width, 0)};
    batch.addQuad(nullptr, corners);
}

void Panel::draw(Batch& batch) {
    if (backgroundOpacity) fill(batch, premultiplied(background, backgroundOpacity * getShownColor().a / 255));
    Widget::draw(batch);
}

bool Panel::clipsChildren() const { return clipping; }
void Panel::drawClip(Batch& batch) { fill(batch, {}); }

}  // namespace engine
