#pragma once

#include "Classes/UI/MainScene/Router.h"

// The way into a battle and out of it.
void registerStageScreens();
void routeStages(Router on);
