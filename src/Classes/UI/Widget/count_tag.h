// The one way to show a number on a frame: a tag in its corner that grows with the number.
#pragma once

#include "engine/engine.h"

enum class CountTone {
    plain,
    none,  // red: there is nothing of it
    money
};

// Writes the number and hangs the tag behind it. The text's anchor says from which corner it grows.
void showCountTag(engine::Text*, engine::Str number, CountTone = CountTone::plain);
