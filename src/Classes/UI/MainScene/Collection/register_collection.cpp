#include "Classes/UI/MainScene/Collection/events.h"
#include "Classes/UI/MainScene/Route.h"

void registerCollectionScreens() {}

void routeCollection(Router on) { on(MsgName::enterCollectPage).open("CollectUI"); }
