#pragma once

// Makes all screen classes known by their names.
void registerScreens();
