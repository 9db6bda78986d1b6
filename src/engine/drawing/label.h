#pragma once

#include "engine/drawing/draw.h"

namespace engine {

// Writes a missing picture's name across the box of that size which stands for it. For the layer's own use.
void drawLabel(Batch&, Str picture, const Transform& world, Size, Color4 shown);

}  // namespace engine
