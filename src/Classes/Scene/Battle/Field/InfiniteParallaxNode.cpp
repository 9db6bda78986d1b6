#include "Classes/Scene/Battle/Field/InfiniteParallaxNode.h"

#include "base/text.h"

void InfiniteParallaxNode::updatePosition() {
    constexpr float margin = 10;
    for (const auto& layer : getChildren()) {
        if (layer->getTag() == logicLayerTag) continue;
        const auto x = static_cast<float>(base::ratio(toWorld(layer->getPosition()).x, getScaleX()));
        const float width = layer->getContentSize().width;
        if (x + width < -margin) {
            offsetOf(layer).x += 2 * width;
        } else if (x > width - margin) {
            offsetOf(layer).x -= 2 * width;
        }
    }
    placeChanged();
}
