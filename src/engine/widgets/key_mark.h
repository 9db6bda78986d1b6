#pragma once

#include <vector>

#include "engine/node.h"

namespace engine {

// Stands in a widget and names the keys that mean it: the codes of the layer's input. Layouts write "keys=back,enter".
struct KeyMark : Node {
    static void put(Node& widget, std::vector<int> keys);  // in place of the widget's last one; none takes it
    static void putEnter(Node& widget, bool on) { put(widget, on ? std::vector<int>{'\r'} : std::vector<int>()); }
    static constexpr int arrowsOnly = -1;  // each press takes something dear: nothing else leads the keys there
    static bool names(const Node& widget, int key);

    std::vector<int> keys;
};

}  // namespace engine
