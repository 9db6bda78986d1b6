#include "Classes/Utils/cover.h"

#include <algorithm>
#include <ranges>

#include "engine/widgets/tree.h"

using namespace engine;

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
        if (!takesTouches(*other) || isWithin(other, node) || isWithin(&node, *other)) continue;
        const auto* widget = static_cast<Widget*>(other);
        if (widget->isSwallowTouches() && widget->isTouchedAt(point)) return other;
    }
    return nullptr;
}

}  // namespace sight
