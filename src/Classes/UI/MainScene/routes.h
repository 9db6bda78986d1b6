#pragma once

#include "Classes/UI/MainScene/Router.h"

// Where each event leads while the main scene is on the stage. No screen opens another area's screen itself: it raises
// one of these.
void addRoutes(Router on);
