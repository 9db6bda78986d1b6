#pragma once

// The item slot and the lists of rewards.
void registerItemScreens();
