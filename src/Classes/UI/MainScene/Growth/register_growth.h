#pragma once

// The widgets that the screens of heroes, partners, weapons and chips share.
void registerGrowthWidgets();
