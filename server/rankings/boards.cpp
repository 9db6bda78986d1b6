#include "rankings/boards.h"

#include <algorithm>

#include "core/GameObject.h"

namespace server {
namespace {

constexpr int placesTold = 50;

struct Count {
    static constexpr const char* kind = "count";
    int64_t time = 0;
    STORED(Count, time)
};

}  // namespace

Json tellPlace(Turn& turn, const Store::Place& place, const char* scoreKey) {
    const Account& account = turn.player(place.who).account;
    return {{"owner", int64_t(qd::GameObject::getObjectId(place.who))},
            {"rank", place.rank},
            {"name", account.name},
            {"iconId", account.faceNow},
            {"level", account.level},
            {"vipLevel", account.vipLevel},
            {scoreKey, place.score}};
}

Json tellBest(Turn& turn, const std::string& board, const char* scoreKey) {
    Json list = Json::array();
    for (const Store::Place& place : turn.store.places(board, 1, placesTold))
        list.push_back(tellPlace(turn, place, scoreKey));
    return list;
}

void keepBest(Player& player, const std::string& board, int64_t score) {
    Store& store = player.turn.store;
    const auto before = store.placeOf(board, player.id);
    if (!before || before->score < score) store.setScore(board, player.id, score);
}

int64_t countTownsfolk(Turn& turn, const std::string& board, const FolkScore& score, int64_t end) {
    const int64_t time = std::min(end, now() - now() % secondsAnHour);
    int64_t& counted = turn.doc<Count>(board).time;
    if (counted == time) return time;
    counted = time;
    uint32_t seed = 0;
    for (const std::string& accountId : turn.townsfolk()) {
        base::Random luck(++seed);
        if (const int64_t reached = score(turn.player(accountId), time, luck); reached > 0)
            turn.store.setScore(board, accountId, reached);
    }
    return time;
}

}  // namespace server
