#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"

// Makes all screen classes known by their names, and reads the tables they draw from.
void registerScreens();

// The names of all classes that have a layout, in order.
std::vector<std::string> screenNames();
bool isScreen(const std::string& name);

// A scene with nothing but this screen, filled as whoever opens it in the game would.
engine::Scene* sceneOfScreen(const std::string& name);
