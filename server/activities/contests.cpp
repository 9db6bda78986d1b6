/*
 * Runs the contests of each day: picks them by weekday, draws a favoured partner for each, keeps a
 * board of scores and writes to those on it when the day is past. No timer does this here; the
 * first call of todaysContests on a new day settles the old contests and begins the new. Contests
 * holds the day and partners for everybody, Parts a player's own points and claims. A won battle
 * goes through addContestPoints into both the player's part and the board. The operations ask
 * todaysContests first, because partIn trusts the day it finds.
 */
#include "activities/contests.h"

#include <algorithm>

#include "Classes/Template/StringTemplate.h"
#include "account/names.h"
#include "activities/activities.h"
#include "base/clock.h"
#include "base/text.h"
#include "frame/dice.h"
#include "guild/guild.h"
#include "mail/mail.h"
#include "modes/prizes.h"
#include "proto/activity_messages.h"

namespace server {

using namespace qd;

namespace {

constexpr int mostRows = 50;  // of a board at once
constexpr int mostRank = 1'000'000;

// The day whose contests are running, and for each contest its favoured partner, or 0 when none
// was drawn. A contest is on if it has an entry, whatever the partner.
struct Contests {
    static constexpr const char* kind = "contests";
    int64_t day = 0;
    std::map<uint32_t, uint32_t> partners;
    STORED(Contests, day, partners)
};

// A player's part in a contest.
struct Part {
    // Tells which day the points and claims belong to; partIn discards them when it differs.
    int64_t day = 0;
    int points = 0;
    std::set<int> claimed;  // rewards for points
    STORED(Part, day, points, claimed)
};

struct Parts {
    static constexpr const char* kind = "contestparts";
    std::map<uint32_t, Part> byContest;
    STORED(Parts, byContest)
};

// The day is in the name, so two runs of a contest never share a board: contest 12 on day 20000
// has "contest-12-20000".
std::string boardOf(uint32_t contest, int64_t day) {
    return "contest-" + std::to_string(contest) + "-" + std::to_string(day);
}

// The others play in their own time: each has a score for the day that goes by level and luck.
void fillBoard(Turn& turn, uint32_t contest, int64_t day) {
    constexpr int pointsALevel = 30;
    // The seed is made of the contest and the day, so the luck is the same whenever the board is
    // filled for them.
    base::Random luck(static_cast<uint32_t>(contest * 1000 + day));
    for (const std::string& person : turn.townsfolk()) {
        const int level = turn.player(person).account.level;
        // Luck gives 60 to 119 percent. At level 20 that is 600 points times the luck, so 360 to
        // 714.
        turn.store.setScore(boardOf(contest, day), person, level * pointsALevel * (60 + luck.next() % 60) / 100);
    }
}

// The rewards that the points have earned and nobody has claimed.
std::vector<int> rewardsWaiting(const Part& part, const ActivityTemplate& contest) {
    std::vector<int> waiting;
    // A step is earned when its value is just reached. With steps at 100, 200 and 300, 250 points
    // and the first claimed, only the second waits.
    for (const auto& [id, step] : contest.scoreList)
        if (step.value <= part.points && !part.claimed.contains(step.itemId)) waiting.push_back(step.itemId);
    return waiting;
}

// Whoever played is sent the place's prize, and with it what still waits.
void sendPrizes(Turn& turn, const ActivityTemplate& contest, int64_t day) {
    const std::string board = boardOf(contest.tmplId, day);
    for (const Store::Place& place : turn.store.places(board, 1, mostRank)) {
        Letter letter{.from = getUIString("UI_COMPETITION_JUDGE"),
                      .title = base::format(getUIString("UI_COMPETITION_PLACE"), {contest.name, place.rank}),
                      .text = getUIString("UI_COMPETITION_PRIZE")};
        // Both ends of a range of places belong to it, and prizes whose ranges overlap are added
        // together.
        for (const RankingBoardRewardTemplate& prize : contest.boardList)
            if (prize.min <= place.rank && place.rank <= prize.max) addPrize(letter.gift, prize.itemId);
        Player& player = turn.player(place.who);
        const Part* part = seek(player.state<Parts>().byContest, contest.tmplId);
        // The part may be of an earlier run, or missing for someone who has only a score on the
        // board. Rewards sent here needn't be marked as claimed, since partIn starts an empty part
        // once the day has moved on.
        if (part && part->day == day)
            for (const int reward : rewardsWaiting(*part, contest)) addPrize(letter.gift, reward);
        sendMail(player, letter);
    }
    // Last, because the places are read from this board.
    turn.store.eraseBoard(board);
}

uint32_t drawPartner(const ActivityTemplate& contest) {
    const HuntingPartner* drawn = drawByWeight(contest.huntingPartnerList);
    return drawn ? drawn->partnertmplId : 0;
}

void beginContests(Turn& turn, Contests& contests) {
    // Sets the new day and drops the old partners in one step, so prizes must have been sent
    // before.
    contests = {.day = today()};
    for (const auto& [id, activity] : *TemplateManager<ActivityTemplate>::getInstance()) {
        if (activity->isDaily() || activity->weekday != weekdayOf(contests.day)) continue;
        contests.partners[id] = drawPartner(*activity);
        fillBoard(turn, id, contests.day);
    }
}

const ActivityTemplate& askedContest(Turn& turn, Ask ask) {
    const auto& contest = ask.row<ActivityTemplate>("actId");
    require(todaysContests(turn).contains(contest.tmplId), activityIsOver);
    return contest;
}

// Takes the day from Contests as it stands and doesn't move it on. A part of another day is
// emptied, points and claims alike, before it is handed out.
Part& partIn(Player& player, uint32_t contest) {
    const int64_t day = player.turn.doc<Contests>().day;
    Part& part = player.state<Parts>().byContest[contest];
    if (part.day != day) part = {.day = day};
    return part;
}

// --- The operations ---

Json listContests(Turn& turn, Ask) {
    turn.me.requireOpen(FunctionName::competition);
    Json list = Json::array();
    for (const auto& [id, partner] : todaysContests(turn))
        list.push_back({{"actId", id},
                        {"zoneId", list.size() + 1},
                        {"endTime", endOfContest(existing(getTemplate<ActivityTemplate>(id)))}});
    return {{"list", list}};
}

Json tellStanding(Turn& turn, Ask ask) {
    turn.me.requireOpen(FunctionName::competition);
    const ActivityTemplate& rules = askedContest(turn, ask);
    const uint32_t contest = rules.tmplId;
    // Whoever hasn't scored today has no place and is told 0 points and unranked.
    const auto place = turn.store.placeOf(boardOf(contest, today()), turn.me.id);
    return {{"actId", contest},
            {"prizes", rewardsWaiting(partIn(turn.me, contest), rules).size()},
            {"score", place ? place->score : 0},
            {"ranking", place ? place->rank : MessageActMyInfo::unranked},
            {"partnerId", todaysContests(turn).at(contest)}};
}

Json tellBoard(Turn& turn, Ask ask) {
    const uint32_t contest = askedContest(turn, ask).tmplId;
    const int first = ask.number("min", 1, mostRank);
    // At most 50 rows: from place 51 on, the last may be 100. The store is asked for a number of
    // rows, hence the 1 added below.
    const int last = ask.number("max", first, first + mostRows - 1);
    Json rows = Json::array();
    for (const Store::Place& place : turn.store.places(boardOf(contest, today()), first, last - first + 1)) {
        Player& player = turn.player(place.who);
        const Guild* guild = guildOf(player);
        rows.push_back({{"ranking", place.rank},
                        {"score", place.score},
                        {"name", player.account.name},
                        {"sociatyName", guild ? guild->name : ""}});
    }
    return {{"actId", contest}, {"data", rows}};
}

Json tellClaimed(Turn& turn, Ask) {
    Json list = Json::array();
    for (const auto& [contest, partner] : todaysContests(turn))
        for (const int reward : partIn(turn.me, contest).claimed)
            list.push_back({{"actId", contest}, {"rewardId", reward}});
    return {{"list", list}};
}

Json claimReward(Turn& turn, Ask ask) {
    const ActivityTemplate& contest = askedContest(turn, ask);
    const int rewardId = ask.number("rewardId", 1, INT32_MAX);
    // The steps are searched by the reward they give, as that is the id the client sends.
    const auto step =
        std::ranges::find(contest.scoreList, rewardId, [](const auto& entry) { return entry.second.itemId; });
    require(step != contest.scoreList.end(), Refused::noSuchThing);
    Part& part = partIn(turn.me, contest.tmplId);
    // The order matters: the claim is entered only if the points suffice. A second claim finds the
    // entry there and is refused.
    require(part.points >= step->second.value && part.claimed.insert(rewardId).second, Refused::notNow);
    Reward reward;
    addPrize(reward, rewardId);
    return {{"rewardId", rewardId}, {"reward", givePrize(turn.me, reward)}};
}

}  // namespace

const std::map<uint32_t, uint32_t>& todaysContests(Turn& turn) {
    Contests& contests = turn.doc<Contests>();
    if (isPast(contests.day)) {
        // The old day and its partners are still needed here, and beginContests overwrites them.
        for (const auto& [id, partner] : contests.partners)
            if (const auto* ended = getTemplate<ActivityTemplate>(id)) sendPrizes(turn, *ended, contests.day);
        beginContests(turn, contests);
    }
    return contests.partners;
}

int64_t endOfContest(const ActivityTemplate& contest) { return startOfDay(today()) + contest.duration; }

int addContestPoints(Player& player, const ActivityTemplate& contest, int64_t day, int points,
                     const std::vector<std::string>& partners) {
    const Contests& contests = player.turn.doc<Contests>();
    // This reads the day without moving it on. A battle begun before midnight still counts until
    // something asks for the new day's contests; afterwards the days differ and it brings nothing.
    if (contests.day != day) return 0;
    // The contest must be one of that day's, for at throws when it has no entry.
    const uint32_t favoured = contests.partners.at(contest.tmplId);
    const auto bonus = std::ranges::find(contest.huntingPartnerList, int(favoured), &HuntingPartner::partnertmplId);
    const bool fought = std::ranges::any_of(partners, [&](const std::string& id) {
        const Partner* partner = seek(player.team().partners, id);
        return partner && partner->partnerId == favoured;
    });
    // The share is cut to whole points: 105 points with 15 percent become 120. It is added once,
    // however many of the fighters are the favoured partner.
    if (fought && bonus != contest.huntingPartnerList.end()) points += points * bonus->scoreAddPercent / 100;
    Part& part = partIn(player, contest.tmplId);
    part.points += points;
    // The board takes the day's total, while the answer is what this battle alone brought.
    player.turn.store.setScore(boardOf(contest.tmplId, part.day), player.id, part.points);
    return points;
}

Feature contestsFeature() {
    return {.name = "contests",
            .operations = {tell<MessageActCompetition>(listContests), tell<MessageActMyInfo>(tellStanding),
                           tell<MessageActBoard>(tellBoard), tell<MessageActScoreRewardInfo>(tellClaimed),
                           answer<MessageActGetScoreReward>(claimReward)},
            .found = [](Turn& turn) { todaysContests(turn); }};
}

}  // namespace server
