/*
 * Shows the activity screens of the main scene, filled with made-up schedules, and hands them out
 * as a table of named samples. The data takes the way of a server reply: schedule() builds the
 * message, passes it to the account's own handler and then reads one schedule back by its id. The
 * show functions give that schedule to a list, a page or a ranking. The shared state is the
 * account, and since schedule() fills it again at each call, the samples here don't depend on the
 * order in which they are opened.
 */
#include "Classes/UI/MainScene/Schedule/ExchangeItemsUI.h"
#include "Classes/UI/MainScene/Schedule/LimitActivityUI.h"
#include "Classes/UI/MainScene/Schedule/NormalActivityUI.h"
#include "Classes/UI/MainScene/Schedule/ScoreActivityRankUI.h"
#include "Classes/UI/MainScene/Schedule/ScoreActivityUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/schedules/AccountSchedules.h"
#include "app/workshop/samples/samples.h"
#include "proto/schedule_messages.h"

namespace {

using Schedule = qd::LimitActivityScheduleStatus;

// These ids serve both as keys in the reply below and as arguments of the samples, so a new id
// needs its own entry in that reply.
constexpr uint32_t firstRegatta = 1, marketWeek = 2, festival = 4, harbourRegatta = 101, moonlightPay = 102;

// As on the server's second day, some way up the steps.
const Schedule& schedule(uint32_t id) {
    // The id must be one of the five constants above, because the pointer that the lookup yields
    // is dereferenced without a check. What comes back is a reference to that looked-up schedule,
    // not a copy.
    const auto reply = qd::MessageLimitActivityGetInfo::create(qd::MessageType::reply);
    // The pairs at the end are the steps. In the first regatta, the festival and the harbour
    // regatta they run through {1, 1}, {1, 0} and {0, 0}, so one page shows all three kinds of
    // step. The market week has no {1, 1}, and the last entry names no steps at all.
    reply->openList = {
        {Schedule::openServer, firstRegatta, Schedule::over, 14, 0, 6, {{1, {1, 1}}, {2, {1, 0}}, {3, {0, 0}}}},
        {Schedule::openServer, marketWeek, Schedule::running, 7200, 0, 0, {{1, {1, 0}}, {2, {0, 0}}, {3, {0, 0}}}},
        {Schedule::openServer,
         festival,
         Schedule::running,
         23,
         4816,
         12,
         {{1, {1, 1}}, {2, {1, 0}}, {3, {0, 0}}, {4, {0, 0}}}}};
    reply->limitList = {{Schedule::dated,
                         harbourRegatta,
                         Schedule::running,
                         264,
                         0,
                         17,
                         {{1, {1, 1}}, {2, {1, 0}}, {3, {0, 0}}, {4, {0, 0}}}},
                        {Schedule::dated, moonlightPay, Schedule::running}};
    account().schedules().handle_getLimitActivityInfo(*reply);
    return *account().schedules().getScheduleStatusById(id);
}

// The page comes from the main scene, which isn't here.
template <int kind, uint32_t first>
void showList() {
    // Run once ahead of the screen, so that the account already holds the schedules when the list
    // is made and told its kind. Both values are template parameters, which lets the lambda use
    // them without a capture and lets the table name the function directly.
    schedule(first);
    showFilled<LimitActivityUI>([](LimitActivityUI& list) {
        list.setLimitActivityType(kind);
        auto* page = newWidget<ScoreActivityUI>();
        page->setLimitActivityScheduleStatus(&schedule(first));
        list.getChild("bg/item")->addChild(page);
    });
}

// The id decides the look of the page: the samples pass a running schedule with a first step at
// {1, 1}, one that is over, and one without such a step.
void showScore(uint32_t id) {
    place<ScoreActivityUI>([id](ScoreActivityUI& page) { page.setLimitActivityScheduleStatus(&schedule(id)); });
}

// A rank of 0 is what the unranked sample passes, together with false for canReceived. The list of
// players stays the same in both cases.
void showRanking(uint32_t id, uint32_t rank, bool canReceived) {
    showFilled<ScoreActivityRankUI>([=](ScoreActivityRankUI& ranking) {
        std::vector<qd::LimitActivityRankInfo> players;
        // Integer division makes the scores fall quickly and then flatten: place 1 gets icon 2,
        // level 49 and score 700, place 40 gets icon 1, level 10 and score 17. The icons stay
        // within 1 to 8, and the two names alternate.
        for (int place = 1; place <= 40; ++place)
            players.push_back({.rank = place,
                               .iconId = 1 + place % 8,
                               .level = 50 - place,
                               .score = 700 / place,
                               .name = place % 2 ? "Amber Petrel" : "Brass Heron"});
        ranking.setLimitActivityScheduleStatus(&schedule(id));
        ranking.setRankData(rank, 14, 1'800'000'000, players, canReceived);
    });
}

}  // namespace

Samples scheduleSamples() {
    return {
        {"ExchangeItemsUI",
         [] {
             // The popup takes only an id, yet the call to schedule() matters, since it puts the
             // festival into the account first.
             showFilled<ExchangeItemsUI>(
                 [](ExchangeItemsUI& popup) { popup.setSchedule(schedule(festival).scheduleId); });
         }},
        {"LimitActivityUI", showList<Schedule::openServer, marketWeek>},
        {"LimitActivityUI.dated", showList<Schedule::dated, harbourRegatta>},
        {"LimitActivityItemUI",
         [] { place<LimitActivityItemUI>([](auto& bill) { bill.setLimitActivityData(schedule(festival)); }); }},
        {"NormalActivityUI",
         [] {
             place<NormalActivityUI>([](NormalActivityUI& page) {
                 page.setTitle("Moonlight pay");
                 page.setTime("2026-12-20 05:00:00", "2027-01-10 05:00:00");
                 // The text comes from the template of the schedule, while the title and the times
                 // are written out here.
                 page.setDesc(schedule(moonlightPay).getActTmpl()->description);
             });
         }},
        {"ScoreActivityUI", [] { showScore(festival); }},
        {"ScoreActivityUI.over", [] { showScore(firstRegatta); }},
        {"ScoreActivityUI.plain", [] { showScore(marketWeek); }},
        {"ScoreActivityRankUI", [] { showRanking(firstRegatta, 6, true); }},
        {"ScoreActivityRankUI.unranked", [] { showRanking(harbourRegatta, 0, false); }},
    };
}
