// The honour board: seven rankings of the whole town, by what everybody really did. The townsfolk's level says how far
// they climb and what they earn.
#include "rankings/rankings.h"

#include <algorithm>

#include "collection/collection.h"
#include "frame/Feature.h"
#include "proto/ranking_messages.h"
#include "rankings/boards.h"

namespace server {

using namespace qd;

namespace {

// --- What the townsfolk reach ---

constexpr int towerLevel = 10, cashOfficeLevel = 8;

int64_t towerScoreOf(Player& person, int64_t, base::Random& luck) {
    const int floors = std::min(10, (person.account.level - towerLevel) / 2 + 1);
    return floors <= 0 ? 0 : floors * (50 * floors + 100) + luck.next() % (4 * person.account.level * floors);
}

int64_t cashOfficeGoldOf(Player& person, int64_t, base::Random& luck) {
    const int level = person.account.level;
    const int forTheDifficulty = level < 16 ? 6000 : level < 24 ? 12000 : 20000;
    return level < cashOfficeLevel ? 0 : forTheDifficulty + level * 60 + luck.next() % 800;
}

// Everyone has an hour of the day at which they play, and some days are better than others.
template <int64_t (*best)(Player&, int64_t, base::Random&)>
int64_t reachedToday(Player& person, int64_t time, base::Random& luck) {
    base::Random dayLuck(uint32_t(today()) * 1000 + luck.next() % 1000);
    const int64_t hour = dayLuck.next() % 20;
    const int64_t share = 60 + dayLuck.next() % 40;
    return time < startOfDay(today()) + hour * secondsAnHour ? 0 : best(person, time, luck) * share / 100;
}

// --- The boards ---

int64_t levelOf(Player& player) { return player.account.level; }

// As their pages tell it: the collection makes each of them stronger.
int64_t teamPowerOf(Player& player) {
    const auto fighters = 1 + std::ssize(player.fightingPartners());
    return player.teamPower() + fighters * collectPower(player);
}
int64_t teamPowerNow(Player& person, int64_t, base::Random&) { return teamPowerOf(person); }

int64_t teamStarsOf(Player& player) {
    int64_t stars = 0;
    for (const auto& [gId, hero] : player.team().heroes) stars += hero.status == 1 ? hero.star : 0;
    for (const Partner* partner : player.fightingPartners()) stars += partner->star;
    return stars;
}

// It goes either by what a player is now, or by the best that was done, ever or today.
struct Ranking {
    const char* board;  // its name in the store
    const char* scoreKey = "value";
    int64_t (*current)(Player&) = nullptr;
    Deed deed{};
    bool isDaily = false;
    int64_t (*reached)(Player&, int64_t, base::Random&) = nullptr;  // by the townsfolk
};

const Ranking level{.board = "level", .scoreKey = "score", .current = levelOf};
const Ranking power{.board = "power", .current = teamPowerOf, .reached = teamPowerNow};
const Ranking stars{.board = "stars", .current = teamStarsOf};
const Ranking tower{.board = "tower", .scoreKey = "maxScore", .deed = Deed::towerScored, .reached = towerScoreOf};
const Ranking towerToday{.board = "tower today",
                         .scoreKey = "maxScore",
                         .deed = Deed::towerScored,
                         .isDaily = true,
                         .reached = reachedToday<towerScoreOf>};
const Ranking cashOffice{
    .board = "cash office", .scoreKey = "maxScore", .deed = Deed::cashOfficeScored, .reached = cashOfficeGoldOf};
const Ranking cashOfficeToday{.board = "cash office today",
                              .scoreKey = "maxScore",
                              .deed = Deed::cashOfficeScored,
                              .isDaily = true,
                              .reached = reachedToday<cashOfficeGoldOf>};
const Ranking* const allRankings[] = {&level, &power, &stars, &tower, &towerToday, &cashOffice, &cashOfficeToday};

struct RankingDay {
    static constexpr const char* kind = "ranking day";
    int64_t day = 0;
    STORED(RankingDay, day)
};

// A daily board is empty when its day begins.
void beginDay(Turn& turn, const Ranking& ranking) {
    if (!ranking.isDaily) return;
    int64_t& day = turn.doc<RankingDay>(ranking.board).day;
    if (day == today()) return;
    day = today();
    turn.store.eraseBoard(ranking.board);
}

void enter(Player& player, const Ranking& ranking) {
    if (ranking.current) player.turn.store.setScore(ranking.board, player.id, ranking.current(player));
}

void scoreDeed(Player& player, const Done& done) {
    const bool isGrowth = done.deed == Deed::powerChanged || done.deed == Deed::levelGained ||
                          done.deed == Deed::starGained || done.deed == Deed::partnerJoined;
    for (const Ranking* ranking : allRankings) {
        if (isGrowth) enter(player, *ranking);
        if (ranking->current || done.deed != ranking->deed) continue;
        beginDay(player.turn, *ranking);
        keepBest(player, ranking->board, done.amount);
    }
}

// --- One's own place ---

// Where a player stood on each board when an hour began.
struct Places {
    static constexpr const char* kind = "places";
    struct Place {
        int64_t hour = 0;
        int before = 0;
        int latest = 0;
        STORED(Place, hour, before, latest)
    };
    std::map<std::string, Place> byBoard;
    STORED(Places, byBoard)
};

int placesWon(Player& player, const Ranking& ranking, int rank) {
    Places::Place& place = player.state<Places>().byBoard[ranking.board];
    const int64_t hour = now() / secondsAnHour;
    if (place.hour != hour) place = {hour, place.latest ? place.latest : rank, rank};
    place.latest = rank;
    return place.before - rank;
}

template <const Ranking& ranking, class Reply>
Json tellRanking(Turn& turn, Ask) {
    beginDay(turn, ranking);
    enter(turn.me, ranking);
    if (ranking.reached) countTownsfolk(turn, ranking.board, ranking.reached);
    Json told = {{Reply::listKey, tellPlaces(turn, ranking.board, ranking.scoreKey)}};
    if (const auto own = turn.store.placeOf(ranking.board, turn.me.id))
        told["self"] = {{"rank", own->rank},
                        {"name", turn.me.account.name},
                        {"iconId", turn.me.account.faceNow},
                        {"level", turn.me.account.level},
                        {ranking.scoreKey, own->score},
                        {"change", placesWon(turn.me, ranking, own->rank)}};
    return told;
}

template <const Ranking& ranking, class Reply>
Operation telling() {
    return tell<Reply>(tellRanking<ranking, Reply>);
}

void enterTownsfolk(Turn& turn) {
    for (const std::string& person : turn.townsfolk())
        for (const Ranking* ranking : allRankings) enter(turn.player(person), *ranking);
}

}  // namespace

int towerRankOf(Player& player) {
    countTownsfolk(player.turn, tower.board, tower.reached);
    const auto place = player.turn.store.placeOf(tower.board, player.id);
    return place ? place->rank : 0;
}

Feature rankingsFeature() {
    return {.name = "rankings",
            .operations =
                {
                    telling<tower, MessageClimbRank>(),
                    telling<towerToday, MessageClimbRank2>(),
                    telling<stars, MessageTeamStarRank>(),
                    telling<power, MessageTeamPowerRank>(),
                    telling<cashOffice, MessageGoldInstanceRank>(),
                    telling<cashOfficeToday, MessageGoldInstanceRank2>(),
                    telling<level, MessageTeamLevelRank>(),
                },
            .onDeed = scoreDeed,
            .found = enterTownsfolk};
}

}  // namespace server
