#pragma once

#include <vector>

#include "core/GameObject.h"

namespace qd {

class GameAccount;
struct RankData;

// The ranking board that was asked for last.
class GameRankBoard : public GameObject {
 public:
    using Rows = std::vector<Ref<RankData>>;

    static Ref<GameRankBoard> create(Id id, GameAccount* account);  // null without an account
    const char* getObjectTypeString() const override { return "GameRankBoard"; }

    void setRankList(int op, const Rows& rows, const Ref<RankData>& own);  // says so by "GetRankInfo"

    const Rows& getRankList() const { return rows; }        // the first on top
    const Ref<RankData>& getMyRank() const { return own; }  // null for a player who isn't on the board

    // --- Kept for other callers ---
    void clearRankList();

 private:
    using GameObject::GameObject;

    Rows rows;
    Ref<RankData> own;
};

}  // namespace qd
