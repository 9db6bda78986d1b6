// Activities that last for a time. Each names the deeds that score in it ("sfrom") and what its steps ask for and give;
// the place that one has reached in the end wins a reward of its own.
#include "schedules/schedules.h"

#include <algorithm>

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "bag/bag.h"
#include "core/clock.h"
#include "frame/Feature.h"
#include "mail/mail.h"
#include "modes/prizes.h"
#include "proto/schedule_messages.h"
#include "rankings/boards.h"

namespace server {

using namespace qd;

namespace {

using Status = LimitActivityScheduleStatus;

// One run, of either kind. It is announced some days before it begins, and shown for some after its end.
struct Schedule {
    uint32_t id = 0;
    uint8_t kind = 0;
    const LimitActivityTemplate* activity = nullptr;
    int64_t start = 0, end = 0;
    int64_t shownFrom = 0, shownUntil = 0;

    int status() const { return now() < start ? Status::announced : now() < end ? Status::running : Status::over; }
    bool isRunning() const { return status() == Status::running; }
    bool isGone() const { return now() >= shownUntil; }
    bool isShown() const { return now() >= shownFrom && !isGone(); }
    std::string board() const { return "schedule " + std::to_string(id); }
};

Schedule scheduleOf(const OpenServerScheduleTemplate& row, int64_t foundingTime) {
    const int64_t start = foundingTime + row.startDay * secondsADay, end = start + row.duration * secondsADay;
    const int64_t shown = row.showDay * secondsADay;
    return {row.tmplId,    Status::openServer, getTemplate<LimitActivityTemplate>(row.actId), start, end,
            start - shown, end + shown};
}

Schedule scheduleOf(const LimitActivityScheduleTemplate& row) {
    const int64_t start = strToTime(row.startTime), end = strToTime(row.endTime);
    return {row.tmplId,
            Status::dated,
            getTemplate<LimitActivityTemplate>(row.actId),
            start,
            end,
            start - row.preLoad * secondsADay,
            end + row.showDay * secondsADay};
}

std::vector<Schedule> datedSchedules() {
    std::vector<Schedule> all;
    for (const auto& [id, row] : *TemplateManager<LimitActivityScheduleTemplate>::getInstance())
        if (row->canOpen) all.push_back(scheduleOf(*row));
    return all;
}

std::vector<Schedule> schedulesOf(Turn& turn) {
    std::vector<Schedule> all = datedSchedules();
    for (const auto& [id, row] : *TemplateManager<OpenServerScheduleTemplate>::getInstance())
        all.push_back(scheduleOf(*row, turn.foundingTime()));
    std::erase_if(all, [](const Schedule& schedule) { return !schedule.activity; });
    return all;
}

Schedule askedSchedule(Turn& turn, Ask ask) {
    const auto all = schedulesOf(turn);
    const auto found = std::ranges::find(all, uint32_t(ask.number("scheduleId", 1, INT32_MAX)), &Schedule::id);
    require(found != all.end() && found->isShown(), Refused::notNow);
    return *found;
}

// --- Scoring ---

struct Run {
    int64_t score = 0;
    std::map<int, int> collected;  // how often, by content
    bool hasRankReward = false;
    STORED(Run, score, collected, hasRankReward)
};

struct Runs {
    static constexpr const char* kind = "schedules";
    std::map<uint32_t, Run> bySchedule;
    STORED(Runs, bySchedule)
};

Run runOf(Player& player, const Schedule& schedule) {
    const Run* run = seek(player.state<Runs>().bySchedule, schedule.id);
    return run ? *run : Run{};
}

void score(Player& player, const Schedule& schedule, int64_t points) {
    constexpr int64_t mostPoints = INT32_MAX;  // what a reply can tell
    Run& run = player.state<Runs>().bySchedule[schedule.id];
    run.score = std::min(mostPoints, run.score + std::clamp<int64_t>(points, 0, mostPoints));
    player.turn.store.setScore(schedule.board(), player.id, run.score);
}

void scoreDeed(Player& player, const Done& done) {
    if (player.account.isTownsfolk) return;
    for (const Schedule& schedule : schedulesOf(player.turn))
        if (schedule.isRunning() && std::ranges::count(schedule.activity->sfrom, int(done.deed)))
            score(player, schedule, done.amount);
}

// What one of an item scores there; 0: it isn't wanted.
int64_t worthOf(const LimitActivityTemplate& activity, uint32_t itemId) {
    const auto* rank = getTemplate<ScoreRankTemplate>(activity.scoreRankId);
    const auto* dict = rank ? seek(rank->baseParams, std::string("dictId")) : nullptr;
    return dict ? getCommonDictValue(std::atoi(dict->c_str()), int(itemId)) : 0;
}

int64_t highestStep(const LimitActivityTemplate& activity) {
    int64_t highest = 0;
    for (const LimitActivityContent& step : activity.contentList) highest = std::max<int64_t>(highest, step.intParam1);
    return highest;
}

// The best of the townsfolk pass the highest step in the end, or within a week; most don't come near it.
void countTownsfolk(Turn& turn, const Schedule& schedule) {
    const int64_t length = std::min(schedule.end - schedule.start, 7 * secondsADay);
    const int64_t goal = highestStep(*schedule.activity);
    const auto scoreOf = [&](Player& person, int64_t time, base::Random& luck) {
        const int64_t zeal = person.account.level * person.account.level + luck.next() % 200;
        const int64_t passed = std::clamp<int64_t>(time - schedule.start, 0, length);
        return goal * zeal * passed / std::max<int64_t>(1, 1300 * length);
    };
    countTownsfolk(turn, schedule.board(), scoreOf, schedule.end);
}

// --- The operations ---

// How often the step's reward has been earned.
int timesEarned(const LimitActivityContent& step, int64_t score) {
    return step.intParam1 <= 0 ? 0 : int(std::min<int64_t>(step.maxTimes, score / step.intParam1));
}

Json tellSchedule(Player& player, const Schedule& schedule) {
    Json told = {{"scheduleId", schedule.id}, {"status", schedule.status()}, {"contentList", Json::array()}};
    if (schedule.activity->showType != "EnterScoreLimitActivity") return told;
    const Run run = runOf(player, schedule);
    for (const LimitActivityContent& step : schedule.activity->contentList) {
        const int* times = seek(run.collected, step.contentId);
        told["contentList"].push_back(
            {{"contentId", step.contentId}, {"maxTimes", timesEarned(step, run.score)}, {"times", times ? *times : 0}});
    }
    told["score"] = run.score;
    if (const auto place = player.turn.store.placeOf(schedule.board(), player.id)) told["currentRank"] = place->rank;
    if (!schedule.activity->allServersScore.empty()) {
        countTownsfolk(player.turn, schedule);
        told["totalScore"] = std::min<int64_t>(INT32_MAX, player.turn.store.sumOfScores(schedule.board()));
    }
    return told;
}

void addStep(Reward& reward, const LimitActivityContent& step) {
    for (const auto& item : step.itemList) reward.items[item.itemId] += item.amount;
    for (const auto& money : step.currencyList) reward.money[currencyName(money.type)] += money.amount;
}

// Null: the place wins nothing.
const ScoreRankReward* rewardOfPlace(const LimitActivityTemplate& activity, int rank) {
    const auto* tiers = getTemplate<ScoreRankTemplate>(activity.scoreRankId);
    if (!tiers) return nullptr;
    const auto& list = activity.isRank ? tiers->rewardList : tiers->allRewardList;
    const auto tier = std::ranges::find_if(
        list, [rank](const ScoreRankReward& tier) { return tier.minRank <= rank && rank <= tier.maxRank; });
    return tier == list.end() ? nullptr : &*tier;
}

// Of an activity that is over: what was earned and not claimed comes with the mail; the place's prize, once it can't be
// claimed any more.
void sendWhatWaits(Player& player, const Schedule& schedule) {
    auto& runs = player.state<Runs>().bySchedule;
    const auto run = runs.find(schedule.id);
    if (run == runs.end()) return;
    Letter letter{.from = getUIString("UI_COMPETITION_JUDGE"),
                  .title = schedule.activity->name,
                  .text = getUIString("UI_COMPETITION_PRIZE")};
    for (const LimitActivityContent& step : schedule.activity->contentList)
        for (int& times = run->second.collected[step.contentId]; times < timesEarned(step, run->second.score); ++times)
            addStep(letter.gift, step);
    if (schedule.isGone() && !std::exchange(run->second.hasRankReward, true)) {
        countTownsfolk(player.turn, schedule);
        const auto place = player.turn.store.placeOf(schedule.board(), player.id);
        const ScoreRankReward* tier = place ? rewardOfPlace(*schedule.activity, place->rank) : nullptr;
        if (tier) addPrize(letter.gift, tier->rewardId);
    }
    if (!letter.gift.items.empty() || !letter.gift.money.empty()) sendMail(player, letter);
}

Json tellSchedules(Turn& turn, Ask) {
    Json told = {{"openList", Json::array()}, {"limitList", Json::array()}, {"deleteList", Json::array()}};
    for (const Schedule& schedule : schedulesOf(turn)) {
        if (schedule.status() == Status::over) sendWhatWaits(turn.me, schedule);
        if (schedule.isGone()) told["deleteList"].push_back(schedule.id);
        if (schedule.isShown())
            told[schedule.kind == Status::dated ? "limitList" : "openList"].push_back(tellSchedule(turn.me, schedule));
    }
    return told;
}

Json collectStep(Turn& turn, Ask ask) {
    const Schedule schedule = askedSchedule(turn, ask);
    require(ask.number("actId", 1, INT32_MAX) == int(schedule.activity->tmplId), Refused::noSuchThing);
    const auto& steps = schedule.activity->contentList;
    const auto step = std::ranges::find(steps, ask.number("contentId", 0, INT32_MAX), &LimitActivityContent::contentId);
    require(step != steps.end(), Refused::noSuchThing);
    require(schedule.isRunning(), Refused::notNow);
    Run& run = turn.me.state<Runs>().bySchedule[schedule.id];
    require(run.collected[step->contentId]++ < timesEarned(*step, run.score), Refused::notNow);

    Reward reward;
    addStep(reward, *step);
    requireRoomForChips(turn.me, reward.items);
    const Json given = givePrize(turn.me, reward);
    return {{"itemList", given["item"]}, {"currencyList", given["finance"]}};
}

// --- The rankings ---

// What the player's place has won and still waits; null: nothing.
const ScoreRankReward* waitingReward(Player& player, const Schedule& schedule) {
    const auto place = player.turn.store.placeOf(schedule.board(), player.id);
    const bool waits = schedule.status() == Status::over && place && !runOf(player, schedule).hasRankReward;
    return waits ? rewardOfPlace(*schedule.activity, place->rank) : nullptr;
}

Json tellRanking(Turn& turn, Ask ask) {
    const Schedule schedule = askedSchedule(turn, ask);
    require(schedule.activity->isRank || schedule.activity->allServer, Refused::noSuchThing);
    countTownsfolk(turn, schedule);
    Json list = tellPlaces(turn, schedule.board(), "score");
    for (Json& line : list) line["serverId"] = 1;
    const auto own = turn.store.placeOf(schedule.board(), turn.me.id);
    return {{"scheduleId", schedule.id},
            {"list", list},
            {"info",
             {{"rank", own ? own->rank : 0},
              {"score", own ? own->score : 0},
              {"canReceived", waitingReward(turn.me, schedule) != nullptr}}},
            {"updateTime", std::min(now(), schedule.end)}};
}

Json collectRankReward(Turn& turn, Ask ask) {
    const Schedule schedule = askedSchedule(turn, ask);
    countTownsfolk(turn, schedule);
    const ScoreRankReward* tier = waitingReward(turn.me, schedule);
    require(tier, Refused::notNow);
    turn.me.state<Runs>().bySchedule[schedule.id].hasRankReward = true;
    Reward reward;
    addPrize(reward, tier->rewardId);
    requireRoomForChips(turn.me, reward.items);
    const Json given = turn.me.give(reward);
    return {{"scheduleId", schedule.id},
            {"itemList", given["items"]},
            {"finance", given["finance"]},
            {"superMoney", given["superMoney"]}};
}

}  // namespace

bool isDoubled(DoubleRewardType type) {
    return std::ranges::any_of(datedSchedules(), [type](const Schedule& schedule) {
        return schedule.activity && schedule.isRunning() &&
               schedule.activity->showType == "EnterLimitActivityDoubleReward" &&
               std::ranges::count(schedule.activity->contentList, int(type), &LimitActivityContent::intParam1);
    });
}

void handIn(Player& player, uint32_t itemId, int count) {
    require(isWanted(player.turn, itemId), Refused::notNow);
    for (const Schedule& schedule : schedulesOf(player.turn)) {
        const int64_t worth = schedule.isRunning() ? worthOf(*schedule.activity, itemId) : 0;
        if (worth > 0) score(player, schedule, worth * count);
    }
}

bool isWanted(Turn& turn, uint32_t itemId) {
    return std::ranges::any_of(schedulesOf(turn), [itemId](const Schedule& schedule) {
        return schedule.isRunning() && worthOf(*schedule.activity, itemId) > 0;
    });
}

Feature schedulesFeature() {
    return {.name = "schedules",
            .operations =
                {
                    tell<MessageLimitActivityGetInfo>(tellSchedules),
                    answer<MessageLimitActivityGetReward>(collectStep),
                    tell<MessageLimitActivityGetRank>(tellRanking),
                    tell<MessageGetCrossServersRank>(tellRanking),
                    answer<MessageLimitActivityGetRankReward>(collectRankReward),
                    answer<MessageGetCrossServersRankReward>(collectRankReward),
                },
            .onDeed = scoreDeed};
}

}  // namespace server
