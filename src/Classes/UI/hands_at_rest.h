#pragma once

#include "engine/engine.h"

// A fight ends under hands that still fire, and what comes then mustn't be tapped away unread. Acts after so many
// seconds, and not before the player has held and pressed nothing for a moment. The node's end ends the waiting.
void onceHandsRest(engine::Node*, float seconds, engine::Fn<> act);
void coverUntilHandsRest(engine::Node* screen);  // for one that goes on when it is tapped anywhere

// What a press tells of a thing stays until the next one, wherever that is. For the thing's touch listener.
void tellUntilNextPress(engine::Widget& thing, engine::TouchType, const engine::Fn<bool>& tell);
bool stopTelling();  // false: nothing was told
