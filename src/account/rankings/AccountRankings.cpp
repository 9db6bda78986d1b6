/*
 * Feeds seven kinds of ranking replies into one board, which is made on first use and then kept,
 * so each reply replaces the list before it.
 */
#include "account/rankings/AccountRankings.h"

#include "account/GameAccount.h"
#include "proto/ranking_messages.h"
#include "proto/replies.h"
#include "world/GameWorld.h"

namespace qd {

GameRankBoard& AccountRankings::getRankBoard() {
    // create gives null only without an account, and here it gets the address of a member
    // reference, so the board can be dereferenced.
    if (!board) board = GameRankBoard::create(GameWorld::getInstance()->newId(ObjectKind::RankBoard), &account);
    return *board;
}

void AccountRankings::addReplies(Replies& replies) {
    replies.on(&AccountRankings::handle_rank<MessageClimbRank>);
    replies.on(&AccountRankings::handle_rank<MessageClimbRank2>);
    replies.on(&AccountRankings::handle_rank<MessageTeamStarRank>);
    replies.on(&AccountRankings::handle_rank<MessageTeamPowerRank>);
    replies.on(&AccountRankings::handle_rank<MessageGoldInstanceRank>);
    replies.on(&AccountRankings::handle_rank<MessageGoldInstanceRank2>);
    replies.on(&AccountRankings::handle_rank<MessageTeamLevelRank>);
}

}  // namespace qd
