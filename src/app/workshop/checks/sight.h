// What a player sees on the screen and can touch there, for tours and checks.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/engine.h"

namespace sight {

using engine::Node;

// The one in front, of those that are shown; null when there is none. A thing is named by its name in the layout, its
// class, or the text it shows; "a/b" is a b anywhere within an a.
Node* find(std::string_view thing);
std::string pathOf(const Node&);   // the same kind of name
std::string textsOf(const Node&);  // all that it and its children show, with blanks between

std::vector<Node*> shownNodes();  // in the order of drawing
engine::Rect inWorld(const Node&, const engine::Rect& own);
engine::Vec2 middleOf(const Node&);
bool isWithin(const Node* node, const Node& ancestor);  // or is it

bool takesTouches(const Node&);
// The widget in front of a node that would swallow a touch at this point; null when there is none.
Node* coverOf(const Node&, engine::Vec2 point, const std::vector<Node*>& shown);
// Those that take touches and lie open in the window.
std::vector<engine::Widget*> touchables();

}  // namespace sight
