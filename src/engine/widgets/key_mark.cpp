#include "engine/widgets/key_mark.h"

namespace engine {

void KeyMark::put(Node& widget, std::vector<int> keys) {
    for (const Ref<Node>& part : widget.getChildren())
        if (dynamic_cast<KeyMark*>(part.get())) part->removeFromParent();
    if (keys.empty()) return;
    KeyMark* mark = make<KeyMark>();
    mark->keys = std::move(keys);
    widget.addChild(mark);
}

}  // namespace engine
