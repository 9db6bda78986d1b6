// The boxes with words that a piece shows beside its hand.
#pragma once

#include <string>

#include "engine/engine.h"

struct GuideRemindUI {
    static engine::Node* create(int direction, const std::string& text);  // direction 1: the head is mirrored
};

struct GuideMessageUI {
    static engine::Node* create(const std::string& text);
};
