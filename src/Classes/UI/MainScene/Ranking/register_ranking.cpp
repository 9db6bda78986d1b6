#include "Classes/UI/MainScene/Ranking/events.h"
#include "Classes/UI/MainScene/Route.h"

void registerRankingScreens() {}

void routeRanking(Router on) { on(ev::EventRankingListEntrancePage).open("RankMainUI"); }
