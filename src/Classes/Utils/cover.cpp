#include "Classes/Utils/cover.h"

#include <algorithm>
#include <ranges>

#include "engine/widgets/tree.h"

using namespace engine;

namespace {

bool swallows(const Node& node, Vec2 point) {
    if (!sight::takesTouches(node)) return false;
    const auto& widget = static_cast<const Widget&>(node);
    return widget.isSwallowTouches() && widget.isTouchedAt(point);
}

}  // namespace

namespace sight {

std::vector<Node*> shownNodes() {
    Scene* scene = Director::get().getRunningScene();
    std::vector<Node*> nodes = scene ? NodeTree::inDrawingOrder(*scene) : std::vector<Node*>();
    std::erase_if(nodes, [](const Node* node) { return !node->isShown(); });
    return nodes;
}

Rect inWorld(const Node& node, const Rect& own) {
    const Vec2 a = node.toWorld({own.x, own.y});
    const Vec2 b = node.toWorld({own.x + own.width, own.y + own.height});
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::abs(a.x - b.x), std::abs(a.y - b.y)};
}

Vec2 middleOf(const Node& node) {
    const Size size = node.getContentSize();
    return node.toWorld({size.width / 2, size.height / 2});
}

bool isInWindow(Vec2 point) {
    const Size window = Director::get().getWindowSize();
    return Rect{0, 0, window.width, window.height}.contains(point);
}

bool isWithin(const Node* node, const Node& ancestor) {
    while (node && node != &ancestor) node = node->getParent();
    return node;
}

bool takesTouches(const Node& node) {
    const auto* widget = dynamic_cast<const Widget*>(&node);
    return widget && widget->isTouchEnabled() && widget->isEnabled() && !widget->isPaused();
}

Node* coverOf(const Node& node, Vec2 point, const std::vector<Node*>& shown) {
    for (Node* other : shown | std::views::reverse) {
        if (other == &node) break;
        if (swallows(*other, point) && !isWithin(other, node) && !isWithin(&node, *other)) return other;
    }
    return nullptr;
}

Node* takerAt(Vec2 point, const std::vector<Node*>& shown) {
    const auto front =
        std::ranges::find_if(shown | std::views::reverse, [point](const Node* node) { return swallows(*node, point); });
    return front == shown.rend() ? nullptr : *front;
}

bool isBehindAnother(const Node& node, Vec2 point, const std::vector<Node*>& shown) {
    const auto after = std::ranges::find(shown, &node);
    return std::any_of(after, shown.end(),
                       [&](const Node* other) { return other != &node && swallows(*other, point); });
}

std::optional<Vec2> openPlaceOf(const Widget& widget, const std::vector<Node*>& shown) {
    static constexpr float shares[] = {0.5f, 0.02f, 0.98f, 0.25f, 0.75f};
    const Size window = Director::get().getWindowSize();
    const Rect area = inWorld(widget, widget.getTouchArea());
    const Vec2 low{std::max(area.x, 0.0f), std::max(area.y, 0.0f)};
    const Vec2 high{std::min(area.x + area.width, window.width), std::min(area.y + area.height, window.height)};
    if (high.x < low.x || high.y < low.y) return {};
    for (const float up : shares) {
        for (const float right : shares) {
            const Vec2 place{low.x + (high.x - low.x) * right, low.y + (high.y - low.y) * up};
            if (!widget.isClippedAt(place) && !isBehindAnother(widget, place, shown)) return place;
        }
    }
    return {};
}

}  // namespace sight
