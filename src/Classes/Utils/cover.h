// Who gets a touch, and who lies in front.
#pragma once

#include <optional>
#include <vector>

#include "engine/engine.h"

namespace sight {

using engine::Node;

engine::Rect inWorld(const Node&, const engine::Rect& own);
engine::Vec2 middleOf(const Node&);
bool isInWindow(engine::Vec2 point);

std::vector<Node*> shownNodes();                        // in the order of drawing
bool isWithin(const Node* node, const Node& ancestor);  // or is it
bool takesTouches(const Node&);
// The widget in front of a node that would swallow a touch at this point; null when there is none.
Node* coverOf(const Node&, engine::Vec2 point, const std::vector<Node*>& shown);
// The one in front of all that would.
Node* takerAt(engine::Vec2 point, const std::vector<Node*>& shown);
// Something drawn later would, be it a part of the node itself.
bool isBehindAnother(const Node&, engine::Vec2 point, const std::vector<Node*>& shown);
// Where a finger would reach it: in its middle or near its edge, for a shade has its panel before it.
std::optional<engine::Vec2> openPlaceOf(const engine::Widget&, const std::vector<Node*>& shown);

}  // namespace sight
