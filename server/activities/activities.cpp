/*
 * Decides which dailies and contests are on today, whether a player may fight a stage of one, and
 * what a win brings. A battle passes checkActivity first and winActivity once it is won. Both read
 * the stage's entry in the activity's table, and both share the player's Dailies: a win raises the
 * count that the next check compares with the limit. Contest points go on to addContestPoints,
 * whose answer then sets the gold.
 */
#include "activities/activities.h"

#include <algorithm>

#include "Classes/Template/FunctionOpenTemplate.h"
#include "account/names.h"
#include "activities/contests.h"
#include "modes/prizes.h"
#include "proto/activity_messages.h"

namespace server {

using namespace qd;

namespace {

constexpr size_t mostPartners = 8;
constexpr int goldInstance = 0;  // a daily's subType

// Only winActivity writes these. lastWin isn't cleared with a new day, so it may tell of an
// earlier one.
struct Dailies {
    static constexpr const char* kind = "dailies";
    std::map<uint32_t, DailyCount> wins;  // by activity
    std::map<uint32_t, int64_t> lastWin;
    STORED(Dailies, wins, lastWin)
};

// A daily goes by its weekday alone. For a contest this asks todaysContests, which may first send
// the last prizes and begin a new day, so the question can change state.
bool isOnToday(Turn& turn, const ActivityTemplate& activity) {
    return activity.isDaily() ? activity.weekday == weekdayOf(today()) : todaysContests(turn).contains(activity.tmplId);
}

// The level, score and gold ranges belong to the pair of activity and stage, so a stage that isn't
// in this activity's list is refused.
const ActivityStageTemplate& difficultyOf(const ActivityTemplate& activity, const StageTemplate& stage) {
    const auto found = std::ranges::find(activity.stageList, int(stage.tmplId), &ActivityStageTemplate::stageId);
    require(found != activity.stageList.end(), Refused::noSuchThing);
    return *found;
}

// Both ends of a range belong to it, and the first that fits decides. With a range of 200 to 299
// and a ratio of 2, 250 points give 500 gold; a score outside the ranges gives none.
int64_t goldFor(const ActivityStageTemplate& difficulty, int score) {
    for (const ScoreTransGold& range : difficulty.scoreTransGoldTable)
        if (score >= range.minScore && score <= range.maxScore) return int64_t(score * range.transRatio);
    return 0;
}

// Points beyond those for winning, such as for being quick.
int bonusPoints(const ActivityTemplate& activity, int seconds) {
    // Bonuses add up. With 10 points for 60 seconds and 5 for 120, a win in exactly 60 seconds
    // brings 15.
    int points = 0;
    for (const ExtraRewardTemplate& bonus : activity.bonusList)
        if (bonus.logicType == "FinishTime" && seconds <= bonus.param1) points += bonus.rewardScore;
    return points;
}

Deed deedOf(const ActivityTemplate& activity) {
    if (!activity.isDaily()) return Deed::competitionPlayed;
    return isCashOffice(activity) ? Deed::cashOfficePlayed : Deed::trainingYardPlayed;
}

// --- The operations ---

Json tellTimes(Turn& turn, Ask) {
    Dailies& dailies = turn.me.state<Dailies>();
    Json list = Json::array();
    for (const auto& [id, activity] : *TemplateManager<ActivityTemplate>::getInstance()) {
        if (!activity->isDaily() || !isOnToday(turn, *activity)) continue;
        const auto* wins = seek(dailies.wins, id);
        const auto* lastWin = seek(dailies.lastWin, id);
        // A daily that was never won is told with 0 wins and the present time.
        list.push_back({{"actId", id}, {"times", wins ? wins->get() : 0}, {"updateTime", lastWin ? *lastWin : now()}});
    }
    return {{"list", list}};
}

// All that is on today, for the notice board.
Json tellZones(Turn& turn, Ask) {
    Json list = Json::array();
    // Contests come first and dailies after them, and zoneId counts on from 1 through both.
    for (const bool daily : {false, true})
        for (const auto& [id, activity] : *TemplateManager<ActivityTemplate>::getInstance())
            if (activity->isDaily() == daily && isOnToday(turn, *activity))
                list.push_back({{"actId", id}, {"zoneId", list.size() + 1}, {"endTime", endOfContest(*activity)}});
    return {{"list", list}};
}

}  // namespace

bool isCashOffice(const ActivityTemplate& activity) { return activity.isDaily() && activity.subType == goldInstance; }

void checkActivity(Turn& turn, const ActivityTemplate& activity, const StageTemplate& stage) {
    const auto& difficulty = difficultyOf(activity, stage);
    if (const auto* feature = getTemplate<FunctionOpenTemplate>(activity.functionId))
        turn.me.requireOpen(feature->typeName);
    require(isOnToday(turn, activity), activityIsOver);
    require(turn.me.account.level >= difficulty.level, Refused::levelTooLow);
    // Wins are what is counted, so with a count of 3 the fourth battle is refused after three
    // wins. Contests have no such limit here.
    if (activity.isDaily())
        require(turn.me.state<Dailies>().wins[activity.tmplId].get() < activity.count, Refused::enoughForToday);
}

int winActivity(Turn& turn, const ActivityTemplate& activity, const StageTemplate& stage, int64_t begun, Ask ask,
                Outcome& outcome) {
    const ActivityStageTemplate& difficulty = difficultyOf(activity, stage);
    int points = difficulty.score + bonusPoints(activity, secondsFought(ask, begun));
    if (activity.isDaily()) {
        Dailies& dailies = turn.me.state<Dailies>();
        dailies.wins[activity.tmplId].add();
        dailies.lastWin[activity.tmplId] = now();
    } else {
        // The answer replaces the points: the favoured partner may have raised them, or they are 0
        // because that day's contest is over. The gold below follows from it.
        points = addContestPoints(turn.me, activity, dayOf(begun), points, ask.ids("partnerId", mostPartners));
    }
    outcome.bonus.money[FinanceName::gold] += goldFor(difficulty, points);
    turn.did(deedOf(activity));
    return points;
}

Feature activitiesFeature() {
    return {.name = "activities",
            .operations = {tell<MessageActExtraInfo>(tellTimes), tell<MessageActZone>(tellZones)}};
}

}  // namespace server
