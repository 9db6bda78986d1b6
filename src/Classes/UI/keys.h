// Keys press what lies open, as a finger would. The widget says which, in its layout or its style (KeyMark). Enter
// presses the yellow button of the front page, unless that pays gems or gold, gives something up or ends something.
#pragma once

#include <functional>
#include <optional>

#include "engine/engine.h"

// Where the front one lies that answers to the key, and of a list's rows the first; nothing when none lies open.
std::optional<engine::Vec2> placeForKey(int key);
bool pressByKey(int key);                         // taps there; false when it is nowhere
bool liesInFront(const engine::Node&);            // of all that takes touches in the middle of the window
std::optional<engine::Vec2> placeOfPaidAdvice();  // where the guide's hand points at what Enter leaves alone

// While the node is on the stage, Enter and Space press so, and the arrows lead the ring (KeyRing), whose thing they
// press then. A fight that goes on has its own use for them: then they are `taken`. What nothing answers to Enter may
// be done `otherwise`.
void goOnByKeys(engine::Node*, std::function<bool()> isTaken = {}, engine::Fn<> otherwise = {});

// While the node is on the stage, the back key presses so. When there is nothing to go back from, and nothing lies over
// this node, it leaves.
void goBackByKey(engine::Node*, engine::Fn<> leave);
