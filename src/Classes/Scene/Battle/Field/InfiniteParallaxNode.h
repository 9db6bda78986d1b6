#pragma once

#include "engine/drawing/sprite.h"

// Layers without an end: each stands there twice, and the copy that has left the window goes to the other side.
class InfiniteParallaxNode : public engine::ParallaxNode {
 public:
    static constexpr int logicLayerTag = 99999;  // this layer stays where it is

    static InfiniteParallaxNode* create() { return engine::make<InfiniteParallaxNode>(); }
    void updatePosition();  // after each move
};
