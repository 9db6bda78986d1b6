// The ranking boards. Each is an operation of its own; they differ in what a row tells beside the player.
#pragma once
#include "core/RefObject.h"
#include "proto/message.h"

namespace qd {

struct RankData : RefObject {
    uint32_t rank = 0;
    std::string name;
    uint32_t iconId = 0;
    uint32_t level = 0;
    int change = 0;  // places won since the last count; only the player's own row tells
};

struct ClimbRankData : RankData {
    uint32_t maxScore = 0;
};
struct GoldInstanceRankData : RankData {
    uint32_t maxScore = 0;
};
struct TeamPowerRankData : RankData {
    uint32_t value = 0;
};
struct TeamStarRankData : RankData {
    uint32_t value = 0;
};

// M is the message itself, so read() can take the key from M::listKey; a message that declares its
// own listKey hides the default "rank". Row sets which row type is built, yet rows are kept as
// Ref<RankData>, so a user of maxScore or value has to cast back to Row.
template <class M, int Op, class Row>
struct MessageRank : Message<M, Op> {
    std::vector<Ref<RankData>> entries;
    Ref<RankData> selfEntry;  // null for a player who isn't on the board

    static constexpr const char* listKey = "rank";

    void read(In in) {
        for (const In row : in.items(M::listKey)) entries.push_back(readRow(row));
        const In self = in.at("self");
        // A self without a name counts as not being on the board. Leaving here keeps selfEntry
        // null and spares readRow() from asking for required fields that aren't there.
        if (!self.at("name")) return;
        selfEntry = readRow(self);
        self.optional("change", selfEntry->change);
    }

 private:
    static Ref<RankData> readRow(In in) {
        const auto row = Ref<Row>::adopt(new Row);
        in.optionalText("name", row->name);
        in.required("level", row->level);
        in.required("rank", row->rank);
        in.required("iconId", row->iconId);
        // Decided at compile time by the members Row has: ClimbRankData asks for maxScore,
        // TeamStarRankData for value, and plain RankData, as in MessageTeamLevelRank, for neither.
        // A new row type with another field needs a line of its own here.
        if constexpr (requires { row->maxScore; }) in.required("maxScore", row->maxScore);
        if constexpr (requires { row->value; }) in.required("value", row->value);
        return row;
    }
};

struct MessageClimbRank : MessageRank<MessageClimbRank, 2026, ClimbRankData> {
    static constexpr const char* listKey = "climbTowerRank";
};
struct MessageClimbRank2 : MessageRank<MessageClimbRank2, 2028, ClimbRankData> {
    static constexpr const char* listKey = "climbTowerRank";
};
struct MessageTeamStarRank : MessageRank<MessageTeamStarRank, 2040, TeamStarRankData> {};
struct MessageTeamPowerRank : MessageRank<MessageTeamPowerRank, 2041, TeamPowerRankData> {};
struct MessageGoldInstanceRank : MessageRank<MessageGoldInstanceRank, 2042, GoldInstanceRankData> {};
struct MessageGoldInstanceRank2 : MessageRank<MessageGoldInstanceRank2, 2043, GoldInstanceRankData> {};
struct MessageTeamLevelRank : MessageRank<MessageTeamLevelRank, 2044, RankData> {};

}  // namespace qd
