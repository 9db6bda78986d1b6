// What fighters do besides their spells: shoot and reload, stagger, fall and get up, flee and die.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/workshop/moves/TestStreet.h"

struct EverydayScene {
    std::string title;
    std::function<bool(TestStreet&)> play;  // false when it doesn't come about
};
std::vector<EverydayScene> everydayScenes();
