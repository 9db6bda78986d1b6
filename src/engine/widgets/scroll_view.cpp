#include <algorithm>
#include <cmath>

#include "base/clock.h"
#include "base/text.h"
#include "engine/widgets/list.h"

namespace engine {
namespace {

constexpr float almostThere = 10;       // so near its goal it rests already
constexpr float pullResistance = 0.5f;  // past the ends
constexpr float returnSeconds = 0.25f;
constexpr float animatedSeconds = 0.15f;
constexpr float flingSeconds = 0.8f;
constexpr float flingReach = 0.18f;  // seconds that a released container would go on at its speed
constexpr int64_t sampleEveryNs = 4'000'000;
constexpr int64_t restsAfterNs = 100'000'000;  // a finger that lies still for so long throws nothing
const std::string glideKey = "\x01glide";

float distanceAlong(Way way, Vec2 path) {
    if (way == Way::both) return path.length();
    return std::abs(way == Way::vertical ? path.y : path.x);
}

struct Container : Node {
    Container() { passOpacityOn(); }
};

}  // namespace

ScrollView::ScrollView() {
    setTouchEnabled(true);
    setClipping(true);
    const Ref<Node> made = make<Container>();
    addChild(made);
    container = made;
}

Node* ScrollView::holder() { return container ? container.get() : this; }

void ScrollView::setDirection(Way direction) { way = direction; }
Way ScrollView::getDirection() const { return way; }
void ScrollView::setBounce(bool on) { bounce = on; }
Node* ScrollView::getInnerContainer() const { return container; }
Size ScrollView::getInnerContainerSize() const { return container->getContentSize(); }

void ScrollView::setInnerContainerSize(const Size& size) {
    inner = size;
    const Size view = getContentSize();
    container->setContentSize({std::max(view.width, size.width), std::max(view.height, size.height)});
    gliding.reset();
    moveContainer(startOffset());
}

void ScrollView::resizeContainer(const Size& size) {
    const Vec2 scrolled = getContentOffset() - startOffset();
    inner = size;
    const Size view = getContentSize();
    container->setContentSize({std::max(view.width, size.width), std::max(view.height, size.height)});
    moveContainer(clamped(startOffset() + scrolled));
}

void ScrollView::setContentSize(const Size& size) {
    if (size == getContentSize()) return;
    Panel::setContentSize(size);
    setInnerContainerSize(inner);
}

// --- Offsets ---

Vec2 ScrollView::getContentOffset() const { return container->getPosition(); }

Vec2 ScrollView::startOffset() const { return {0, getContentSize().height - getInnerContainerSize().height}; }

Vec2 ScrollView::clamped(Vec2 offset) const {
    const Size view = getContentSize();
    const Size content = getInnerContainerSize();
    return {std::clamp(offset.x, view.width - content.width, 0.0f),
            std::clamp(offset.y, view.height - content.height, 0.0f)};
}

Vec2 ScrollView::restingOffset(Vec2 target) const { return clamped(target); }

void ScrollView::moveContainer(Vec2 offset) {
    if (offset == getContentOffset()) return;
    container->setPosition(offset);
    onMoved();
}

void ScrollView::onMoved() {
    if (const auto told = onScroll) told(this);
}

void ScrollView::setContentOffset(Vec2 offset, bool animated) {
    if (animated) return glideTo(offset, animatedSeconds, true);
    gliding.reset();
    moveContainer(offset);
}

Vec2 ScrollView::getPercent() const {
    const Size view = getContentSize();
    const Size content = getInnerContainerSize();
    const Vec2 offset = getContentOffset();
    return {static_cast<float>(percentOf(-offset.x, content.width - view.width)),
            static_cast<float>(percentOf(offset.y - startOffset().y, content.height - view.height))};
}

void ScrollView::jumpToPercent(float x, float y) { scrollToPercent(x, y, 0); }

void ScrollView::scrollToPercent(float x, float y, float seconds, bool attenuated) {
    const Size view = getContentSize();
    const Size content = getInnerContainerSize();
    const Vec2 target{(view.width - content.width) * std::clamp(x, 0.0f, 100.0f) / 100,
                      startOffset().y * (1 - std::clamp(y, 0.0f, 100.0f) / 100)};
    if (seconds > 0)
        glideTo(target, seconds, attenuated);
    else
        setContentOffset(target);
}

void ScrollView::glideTo(Vec2 target, float seconds, bool attenuated) {
    gliding = Glide{getContentOffset(), target, seconds, attenuated};
    schedule(glideKey, [this](float dt) { glide(dt); });
}

void ScrollView::glide(float dt) {
    if (!gliding) return unschedule(glideKey);
    gliding->passed += dt;
    const float t = std::min(1.0f, gliding->passed / gliding->seconds);
    const float share = gliding->attenuated ? 1 - std::pow(1 - t, 3.0f) : t;
    const Vec2 offset = t < 1 ? gliding->from + (gliding->to - gliding->from) * share : gliding->to;
    if (t >= 1) gliding.reset();
    moveContainer(offset);
}

bool ScrollView::isRunning() const { return (getGoal() - getContentOffset()).length() > almostThere; }

// --- Fingers ---

void ScrollView::forward(TouchType type, Touch& t) {
    const Ref<ScrollView> self = this;
    follow(type, t, &onScroll);
}

ScrollView* ScrollView::follow(TouchType type, const Touch& t, const void* from) {
    ScrollView* const around = from != this || isSwallowTouches() ? scrollViewAround() : nullptr;
    if (type == TouchType::began) {
        if (reporter || !isTouchEnabled() || !isEnabled()) return nullptr;
        if (around) around->follow(type, t, this);
        grab(t, from);
        return nullptr;
    }
    if (from != reporter || t.finger != finger) return nullptr;

    if (type == TouchType::moved) {
        const bool isTaken = around && around->dragging;  // whoever begins first keeps the finger
        if (!dragging && !isTaken && distanceAlong(way, t.now - t.start) >= Touch::rolling) {
            dragging = true;
            onFingerLost();
        }
        drag(t);
        if (dragging) return this;
        return around ? around->follow(type, t, this) : nullptr;
    }
    if (around) around->follow(type, t, this);
    letGo(type == TouchType::ended);
    return nullptr;
}

void ScrollView::grab(const Touch& t, const void* from) {
    reporter = from;
    finger = t.finger;
    dragging = false;
    // A finger that stops a running view doesn't mean what lies under it.
    const bool runs = isRunning();
    stopped = gliding.has_value();
    gliding.reset();
    grabPoint = toLocal(t.now);
    grabOffset = sampleOffset = getContentOffset();
    sampleNs = Clock::get().steadyNs();
    speed = {};
    if (!runs && (from == this || from == &onScroll)) onFinger(t.now);
}

void ScrollView::drag(const Touch& t) {
    Vec2 offset = grabOffset + toLocal(t.now) - grabPoint;
    if (way == Way::vertical) offset.x = grabOffset.x;
    if (way == Way::horizontal) offset.y = grabOffset.y;
    const Vec2 inside = clamped(offset);
    offset = bounce ? inside + (offset - inside) * pullResistance : inside;

    const int64_t now = Clock::get().steadyNs();
    if (now - sampleNs >= sampleEveryNs) {
        speed = (offset - sampleOffset) * (1e9f / static_cast<float>(now - sampleNs));
        sampleNs = now;
        sampleOffset = offset;
    }
    if (!dragging) return;
    // It doesn't jump as the drag begins: until it has caught up, it goes twice as fast as the finger.
    const Vec2 left = offset - getContentOffset();
    const float step = 2 * (toLocal(t.now) - toLocal(t.previous)).length();
    moveContainer(left.length() > step ? getContentOffset() + left * (step / left.length()) : offset);
}

void ScrollView::letGo(bool lifted) {
    const bool tapped = lifted && !dragging && (reporter == this || reporter == &onScroll);
    const bool dragged = dragging;
    reporter = nullptr;
    dragging = false;
    if (tapped)
        onTap();
    else if (!dragged)
        onFingerLost();
    if (!dragged && (!stopped || gliding)) return;

    const Vec2 offset = getContentOffset();
    const bool thrown = lifted && Clock::get().steadyNs() - sampleNs < restsAfterNs;
    const Vec2 target = restingOffset(thrown ? offset + speed * flingReach : offset);
    if (target != offset)
        glideTo(target, clamped(offset) == offset && thrown ? flingSeconds : returnSeconds, true);
    else
        onMoved();
}

bool ScrollView::isHeldWithin(const Node* node) const {
    if (!reporter || reporter == this || reporter == &onScroll) return false;
    for (const Node* at = static_cast<const Widget*>(reporter); at; at = at->getParent()) {
        if (at == node) return true;
    }
    return false;
}

}  // namespace engine
