// Keys press what lies open, as a finger would. The widget says which, in its layout or its style (KeyMark). Enter
// presses the yellow button of the front page, unless that pays gems or gold, gives something up or ends something.
#pragma once

#include <functional>

#include "engine/engine.h"

// Presses the front one that answers to the key, and of a list's rows the first; false when none lies open.
bool pressByKey(int key);

// While the node is on the stage, Enter and Space press so. Space doesn't while it fires. What nothing answers to Enter
// may be done `otherwise`.
void goOnByKeys(engine::Node*, std::function<bool()> isFiring = {}, engine::Fn<> otherwise = {});

// While the node is on the stage, the back key presses so. When there is nothing to go back from, and nothing lies over
// this node, it leaves.
void goBackByKey(engine::Node*, engine::Fn<> leave);
