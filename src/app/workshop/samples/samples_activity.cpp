/*
 * Opens the activity screens with made-up zones and a made-up contest. The contest is written into
 * the sample account by contestAtPlace, and a screen then gets either the contest itself or just
 * the ids that go with it. Times are counted from the server's clock, so they lie equally far off
 * whenever a sample is opened.
 */
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/UI/MainScene/Activity/ActivityChooseUI.h"
#include "Classes/UI/MainScene/Activity/ActivityCommonUI.h"
#include "Classes/UI/MainScene/Activity/ActivityCompetitionChooseUI.h"
#include "Classes/UI/MainScene/Activity/ActivityCompetitionUI.h"
#include "Classes/UI/MainScene/Activity/CompetitionChooseUI.h"
#include "Classes/UI/MainScene/Activity/CompetitionRankUI.h"
#include "Classes/UI/MainScene/Activity/DailyChooseUI.h"
#include "Classes/UI/MainScene/Activity/competition_rewards.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/activities/AccountActivities.h"
#include "app/workshop/samples/samples.h"
#include "core/clock.h"

namespace {

// The first two are bases for a weekday: 21 to 27 and 31 to 37, Sunday first. Used bare, as in
// showDaily, they are Sunday's.
constexpr uint32_t cashOffice = 21, trainingYard = 31, purseHunt = 1, bigGun = 3, wick = 2;

// The 1420 seconds keep the time off the full hour: 9 gives 9 h 23 min 40 s from now. A negative
// count still lies in the past, as -1 gives -3600 + 1420 = -2180 seconds.
int64_t inHours(int hours) { return qd::serverSeconds() + hours * 3600 + 1420; }

// Today's weekday for the dailies, whatever day it is.
std::vector<qd::ActZone> zonesOfToday() {
    std::vector<qd::ActZone> zones = {{purseHunt, 1, inHours(53)}, {bigGun, 3, inHours(9)}};
    // localtime_r wants seconds, and the clock counts in milliseconds.
    const time_t now = qd::GetCurrentTime() / 1000;
    tm local{};
    localtime_r(&now, &local);
    // tm_wday runs from 0 on Sunday to 6, so on a Wednesday these two are 24 and 34.
    zones.push_back({cashOffice + local.tm_wday, 2, 0});
    zones.push_back({trainingYard + local.tm_wday, 4, 0});
    return zones;
}

// Answers a reference to the activity that createActivity gave, so a caller may take its address.
// What it changes stays in the account after the sample.
qd::GameActivity& contestAtPlace(int ranking, int score) {
    qd::GameActivity& contest = *account().activities().createActivity(purseHunt);
    contest.endTime = inHours(9);
    contest.ranking = ranking;
    contest.score = score;
    for (int rank = 1; rank <= 10; ++rank) {
        constexpr const char* names[] = {"Amber Petrel", "Brass Heron", "Sly Puffin", "Foggy Keel", "Swift Candle"};
        // Points fall by 90 a rank, from 1310 at the first to 500 at the tenth. The five names
        // come round twice, starting with the second, and ranks 3, 6 and 9 have an empty last
        // field, to show a row without that text.
        contest.pushBoard({rank, uint32_t(1400 - rank * 90), names[rank % 5], rank % 3 ? "Soup Watch" : ""});
    }
    return contest;
}

// The contest is put in the account before the page opens, as the page is handed nothing but two
// ids.
void showContest(int ranking, int score) {
    contestAtPlace(ranking, score);
    showFilled<ActivityCompetitionUI>([](auto& page) { page.setData(purseHunt, wick); });
}

void showDaily(uint32_t activity) {
    showFilled<ActivityCommonUI>([activity](auto& page) {
        page.entranceLogicName = "ActivityBattleEntranceLogic";
        page.setActivityTemplate(activity);
    });
}

}  // namespace

// Sample::show is a plain function pointer, so these lambdas can't capture. What they need is a
// constant of this file or written out in the call.
Samples activitySamples() {
    return {
        {"ActivityChooseUI", [] { showFilled<ActivityChooseUI>([](auto& board) { board.setData(zonesOfToday()); }); }},
        {"ActivityCommonUI", [] { showDaily(trainingYard); }},
        {"ActivityCommonUI.gold", [] { showDaily(cashOffice); }},
        {"ActivityCompetitionUI", [] { showContest(7, 620); }},
        {"ActivityCompetitionUI.first", [] { showContest(1, 2600); }},
        {"ActivityCompetitionChooseUI",
         [] {
             showFilled<ActivityCompetitionChooseUI>(
                 [](auto& page) { page.setData(qd::getTemplate<qd::ActivityTemplate>(purseHunt), wick, false); });
         }},
        {"CompetitionChooseUI",
         [] {
             // One contest with its time still to come and one whose time passed some 36 minutes
             // ago.
             showFilled<CompetitionChooseUI>(
                 [](auto& list) { list.setData({{purseHunt, 1, inHours(9)}, {bigGun, 2, inHours(-1)}}); });
         }},
        {"CompetitionRankUI",
         [] {
             contestAtPlace(7, 620);
             showFilled<CompetitionRankUI>([](auto& board) { board.setData(contestAtPlace(7, 620)); });
         }},
        {"CompetitionRankRewardUI",
         [] { showFilled<CompetitionRankRewardUI>([](auto& prizes) { prizes.setData(contestAtPlace(7, 620)); }); }},
        {"CompetitionAccRewardUI",
         [] {
             showFilled<CompetitionAccRewardUI>(
                 [](auto& prizes) { prizes.setData({{purseHunt, 86}}, &contestAtPlace(7, 620)); });
         }},
        {"DailyChooseUI",
         [] { showFilled<DailyChooseUI>([](auto& posters) { posters.setData({cashOffice, trainingYard}); }); }},
    };
}
