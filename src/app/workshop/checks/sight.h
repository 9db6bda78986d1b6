// What a player sees on the screen and can touch there, for tours and checks.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "Classes/Utils/cover.h"

namespace sight {

using engine::Node;

// The one in front, of those that are shown; null when there is none. A thing is named by its name in the layout, its
// class, or the text it shows; "a/b" is a b anywhere within an a.
Node* find(std::string_view thing);
const std::string& classOf(const Node&);
std::string pathOf(const Node&);   // the same kind of name
std::string textsOf(const Node&);  // all that it and its children show, with blanks between

// Those that take touches and lie open in the window.
std::vector<engine::Widget*> touchables();

}  // namespace sight
