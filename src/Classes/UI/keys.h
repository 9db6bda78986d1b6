// The back key presses what lies open and leads back, as a finger would: widgets with "keys=back" (KeyMark). All else
// that keys do outside a fight is the ring's (KeyRing).
#pragma once

#include "engine/engine.h"

bool pressBack();                       // taps there; false when nothing leads back
bool liesInFront(const engine::Node&);  // of all that takes touches in the middle of the window

// While the node is on the stage. When there is nothing to go back from, and nothing lies over the node, it leaves.
void goBackByKey(engine::Node*, engine::Fn<> leave);
