#include "rankings/boards.h"

#include <algorithm>

#include "core/GameObject.h"

namespace server {
namespace {

struct Count {
    static constexpr const char* kind = "count";
    int64_t time = 0;
    STORED(Count, time)
};

}  // namespace

// Of each player only these few values are read: a board names many.
Json tellPlaces(Turn& turn, const std::string& board, const char* scoreKey, int firstRank, int count) {
    turn.save();
    Json list = Json::array();
    for (const auto& row : turn.store.database().run(
             "SELECT who, value, json->>'name', json->>'faceNow', json->>'level', json->>'vipLevel' FROM"
             " (SELECT who, value, seq FROM score WHERE board = ? ORDER BY value DESC, seq LIMIT ? OFFSET ?)"
             " JOIN doc ON kind = ? AND id = who ORDER BY value DESC, seq",
             {board, count, firstRank - 1, Account::kind}))
        list.push_back({{"owner", int64_t(qd::GameObject::getObjectId(row[0]))},
                        {"rank", firstRank++},
                        {scoreKey, row.number(1)},
                        {"name", row[2]},
                        {"iconId", row.number(3)},
                        {"level", row.number(4)},
                        {"vipLevel", row.number(5)}});
    return list;
}

void keepBest(Player& player, const std::string& board, int64_t score) {
    Store& store = player.turn.store;
    const auto before = store.placeOf(board, player.id);
    if (!before || before->score < score) store.setScore(board, player.id, score);
}

void countTownsfolk(Turn& turn, const std::string& board, const FolkScore& score, int64_t end) {
    const int64_t time = std::min(end, now() - now() % secondsAnHour);
    int64_t& counted = turn.doc<Count>(board).time;
    if (counted == time) return;
    counted = time;
    uint32_t seed = 0;
    for (const std::string& accountId : turn.townsfolk()) {
        base::Random luck(++seed);
        if (const int64_t reached = score(turn.player(accountId), time, luck); reached > 0)
            turn.store.setScore(board, accountId, reached);
    }
}

}  // namespace server
