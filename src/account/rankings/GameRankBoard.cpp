/*
 * Holds one ranking list and the player's own row, and announces each new list once it is sorted.
 */
#include "account/rankings/GameRankBoard.h"

#include <algorithm>

#include "account/rankings/events.h"
#include "core/Platform.h"
#include "proto/ranking_messages.h"

namespace qd {

Ref<GameRankBoard> GameRankBoard::create(Id id, GameAccount* account) {
    if (!account) return nullptr;
    auto board = Ref<GameRankBoard>::adopt(new GameRankBoard(id));
    // The event container is set before the board is handed out, since setRankList emits on the
    // board.
    board->setEventContainer(Platform::getInstance()->createEventContainer());
    return board;
}

void GameRankBoard::clearRankList() {
    rows.clear();
    own = nullptr;
}

void GameRankBoard::setRankList(int op, const Rows& told, const Ref<RankData>& toldOwn) {
    rows = told;
    own = toldOwn;
    // Being stable, the sort leaves rows of equal rank in the order told.
    std::ranges::stable_sort(rows, {}, [](const Ref<RankData>& row) { return row->rank; });
    emit(*this, ev::GetRankInfo, op);
}

}  // namespace qd
