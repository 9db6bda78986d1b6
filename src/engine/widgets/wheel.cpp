#include "engine/widgets/wheel.h"

#include <algorithm>
#include <ranges>

#include "engine/widgets/list.h"
#include "engine/widgets/tree.h"

namespace engine {

namespace {

constexpr float notchLength = 120;  // world points

bool takesTouchAt(const Widget& widget, Vec2 at) {
    return widget.isTouchEnabled() && widget.isEnabled() && widget.isShown() && !widget.isPaused() &&
           widget.isTouchedAt(at);
}

ScrollView* viewHolding(Node* node) {
    for (; node; node = node->getParent()) {
        auto* const view = dynamic_cast<ScrollView*>(node);
        if (view && view->isTouchEnabled() && view->isEnabled()) return view;
    }
    return nullptr;
}

ScrollView* viewAt(Node& scene, Vec2 at) {
    const std::vector<Node*> nodes = NodeTree::inDrawingOrder(scene);
    for (Node* const node : nodes | std::views::reverse) {
        auto* const widget = dynamic_cast<Widget*>(node);
        if (!widget || !takesTouchAt(*widget, at)) continue;
        ScrollView* const view = viewHolding(widget);
        if (view || widget->isSwallowTouches()) return view;
    }
    return nullptr;
}

// Towards the end of a view with one way.
float notchesOnward(Vec2 notches) { return notches.x - notches.y; }

void scroll(ScrollView& view, Vec2 notches) {
    const Size size = view.getContentSize();
    const Size content = view.getInnerContainerSize();
    const bool isLevel = view.getDirection() == Way::both && content.height <= size.height;
    if (view.getDirection() == Way::vertical) notches = {0, -notchesOnward(notches)};
    if (view.getDirection() == Way::horizontal || isLevel) notches = {notchesOnward(notches), 0};
    const Vec2 target = view.getContentOffset() - (view.toLocal(notches * notchLength) - view.toLocal({}));
    view.setContentOffset({std::clamp(target.x, size.width - content.width, 0.0f),
                           std::clamp(target.y, size.height - content.height, 0.0f)});
}

}  // namespace

void turnWheel(Node& scene, Vec2 at, Vec2 notches) {
    const Ref<ScrollView> view = viewAt(scene, at);
    if (!view || notches == Vec2()) return;
    if (auto* const pages = dynamic_cast<PageView*>(view.get())) {
        pages->scrollToPage(pages->getCurrentPage() + (notchesOnward(notches) > 0 ? 1 : -1));
    } else {
        scroll(*view.get(), notches);
    }
}

}  // namespace engine
