#pragma once

#include "engine/node.h"

namespace engine {

// The mouse wheel: moves the scrolling view that a finger at this world point would move. Notches count up and to the
// right; either way moves a view that has only one.
void turnWheel(Node& scene, Vec2 at, Vec2 notches);

}  // namespace engine
