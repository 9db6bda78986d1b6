#pragma once

// The screens between the start pictures and the town.
void registerLoginScreens();
