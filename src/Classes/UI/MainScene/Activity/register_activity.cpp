#include "Classes/UI/MainScene/Activity/events.h"
#include "Classes/UI/MainScene/Route.h"
#include "account/activities/events.h"
#include "account/names.h"

void registerActivityScreens() {}

void routeActivity(Router on) {
    on(MsgName::enterCommonActivityPage).comesLater();
    on(MsgName::enterCompetitionActivityPage).needs(qd::FunctionName::competition).comesLater();
    on(qd::ev::showActCompetitionInfo).open("ActivityCompetitionUI");
    on(ev::EventCompetitionRankEntrancePage).open("CompetitionRankUI");
    on(ev::EventCompetitionRankRewardUIPage).open("CompetitionRankRewardUI");
}
