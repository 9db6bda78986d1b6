#pragma once

#include <vector>

#include "engine/node.h"

namespace engine {

// Stands in a widget, or alone at a place to tap, and names the keys that press it: the codes of the layer's input.
// Layouts write "keys=back,enter" and, for what its style has otherwise, "keys=none".
struct KeyMark : Node {
    static void put(Node& widget, std::vector<int> keys);  // in place of the widget's last one
    static void take(Node& widget);
    static bool isOn(const Node& widget);             // not on a part of it
    static void putEnter(Node& widget, bool on);      // else no key does; a row or a picture is only left to the ring
    static bool isLeftToFingers(const Node& widget);  // it, or a part of it, has one without keys

    std::vector<int> keys;
};

}  // namespace engine
