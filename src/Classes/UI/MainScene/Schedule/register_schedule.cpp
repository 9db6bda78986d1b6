#include "Classes/UI/MainScene/Route.h"
#include "Classes/UI/MainScene/Schedule/events.h"
#include "account/schedules/events.h"

void registerScheduleScreens() {}

void routeSchedule(Router on) {
    on(ev::enterOpenServerUI).open("LimitActivityUI");
    on(ev::enterLimitActivityUI).open("LimitActivityUI");
    on(MsgName::enterExchangeItemsUI).open("ExchangeItemsUI");
    on(MsgName::enterScoreActivityRankUI).skipTo(qd::ev::GetLimitActivityGetRankFinished);
    on(qd::ev::GetLimitActivityGetRankFinished).open("ScoreActivityRankUI");
    on(qd::ev::GetCrossServersRankFinished).open("ScoreActivityRankUI");
}
