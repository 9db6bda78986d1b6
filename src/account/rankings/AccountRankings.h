/*
 * Gives the account a single ranking board and one handler template for its replies, whose static
 * op tells listeners which ranking the board now shows.
 */
#pragma once

#include "account/AccountFeature.h"
#include "account/rankings/GameRankBoard.h"

namespace qd {

// The ranking boards, one at a time.
class AccountRankings : public AccountFeature {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);

    GameRankBoard& getRankBoard();

    template <class Reply>
    void handle_rank(Reply& reply) {
        getRankBoard().setRankList(Reply::op, reply.entries, reply.selfEntry);
    }

 private:
    Ref<GameRankBoard> board;
};

}  // namespace qd
