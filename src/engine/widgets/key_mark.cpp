#include "engine/widgets/key_mark.h"

#include <algorithm>

namespace engine {

void KeyMark::put(Node& widget, std::vector<int> keys) {
    for (const Ref<Node>& part : std::vector(widget.getChildren()))
        if (dynamic_cast<KeyMark*>(part.get())) part->removeFromParent();
    if (keys.empty()) return;
    KeyMark* mark = make<KeyMark>();
    mark->keys = std::move(keys);
    widget.addChild(mark);
}

bool KeyMark::names(const Node& widget, int key) {
    return std::ranges::any_of(widget.getChildren(), [key](const Ref<Node>& part) {
        const auto* mark = dynamic_cast<const KeyMark*>(part.get());
        return mark && std::ranges::count(mark->keys, key) > 0;
    });
}

}  // namespace engine
