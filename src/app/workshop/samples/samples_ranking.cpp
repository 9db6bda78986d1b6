#include "Classes/UI/MainScene/Ranking/RankMainUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/rankings/AccountRankings.h"
#include "app/workshop/samples/samples.h"
#include "proto/ranking_messages.h"

namespace {

using qd::RankData;

template <class Row>
qd::Ref<RankData> row(uint32_t rank, const char* name, uint32_t level, uint32_t value, int change = 0) {
    const auto made = qd::Ref<Row>::adopt(new Row);
    made->rank = rank;
    made->name = name;
    made->iconId = 1 + rank % 8;
    made->level = level;
    made->change = change;
    if constexpr (requires { made->value; }) made->value = value;
    if constexpr (requires { made->maxScore; }) made->maxScore = value;
    return made;
}

template <class Row>
void fillBoard(int op, uint32_t best, const qd::Ref<RankData>& own) {
    std::vector<qd::Ref<RankData>> rows;
    const char* names[] = {"Amber Petrel", "Brass Heron", "Sly Puffin", "Foggy Keel", "Swift Sandpiper"};
    for (uint32_t rank = 1; rank <= 40; ++rank)
        rows.push_back(row<Row>(rank, names[rank % 5], 60 - rank, best - best * rank / 50));
    account().rankings().getRankBoard().setRankList(op, rows, own);
}

template <class Row>
void showBoard(int op, uint32_t best, const qd::Ref<RankData>& own) {
    openScreen<RankMainUI>([=](RankMainUI& screen) {
        screen.setData(op);
        screen.show();
        fillBoard<Row>(op, best, own);
    });
}

}  // namespace

Samples rankingSamples() {
    return {
        {"RankMainUI",
         [] {
             showBoard<qd::TeamPowerRankData>(2041, 14860, row<qd::TeamPowerRankData>(14, "Brisk Wren", 32, 6420, 3));
         }},
        {"RankMainUI.stars",
         [] { showBoard<qd::TeamStarRankData>(2040, 45, row<qd::TeamStarRankData>(2, "Brisk Wren", 32, 21, -2)); }},
        {"RankMainUI.level", [] { showBoard<RankData>(2044, 0, row<RankData>(1207, "Brisk Wren", 1, 0)); }},
        {"RankMainUI.empty",
         [] {
             openScreen<RankMainUI>([](RankMainUI& screen) {
                 screen.setData(2043);
                 screen.show();
                 account().rankings().getRankBoard().setRankList(2043, {}, nullptr);
             });
         }},
    };
}
