#include "engine/widgets/key_mark.h"

#include <algorithm>

#include "engine/widgets/widget.h"

namespace engine {

void KeyMark::take(Node& widget) {
    for (const Ref<Node>& part : std::vector(widget.getChildren()))
        if (dynamic_cast<KeyMark*>(part.get())) part->removeFromParent();
}

bool KeyMark::isOn(const Node& widget) {
    const auto isMark = [](const Ref<Node>& part) { return dynamic_cast<const KeyMark*>(part.get()); };
    return std::ranges::any_of(widget.getChildren(), isMark);
}

void KeyMark::put(Node& widget, std::vector<int> keys) {
    take(widget);
    KeyMark* mark = make<KeyMark>();
    mark->keys = std::move(keys);
    widget.addChild(mark);
}

void KeyMark::putEnter(Node& widget, bool on) {
    if (!on && !dynamic_cast<Button*>(&widget)) return take(widget);
    put(widget, on ? std::vector<int>{'\r'} : std::vector<int>());
}

bool KeyMark::isLeftToFingers(const Node& node) {
    return std::ranges::any_of(node.getChildren(), [](const Ref<Node>& part) {
        const auto* mark = dynamic_cast<const KeyMark*>(part.get());
        return mark ? mark->keys.empty() : part->isVisible() && isLeftToFingers(*part);
    });
}

}  // namespace engine
