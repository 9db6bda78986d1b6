#pragma once

#include "Classes/UI/MainScene/Ranking/RankItem.h"
#include "net/NetHandler.h"

// How a board is asked for, and what its rows look like. The operation is its name everywhere.
struct RankBoard {
    int op;
    void (NetHandler::*request)();
    BaseRankItem* (*newRow)();
};

template <class Row>
BaseRankItem* newRankRow() {
    return newWidget<Row>();
}

inline constexpr RankBoard rankBoards[] = {
    {2026, &NetHandler::climbRank, newRankRow<ClimbRankItem>},
    {2028, &NetHandler::climbRank2, newRankRow<ClimbRankItem>},
    {2040, &NetHandler::teamStarRank, newRankRow<StarRankItem>},
    {2041, &NetHandler::teamPowerRank, newRankRow<ClimbRankItem>},
    {2042, &NetHandler::goldInstanceRank, newRankRow<ClimbRankItem>},
    {2043, &NetHandler::goldInstanceRank2, newRankRow<ClimbRankItem>},
    {2044, &NetHandler::teamLevelRank, newRankRow<LevelRankItem>},
};

inline const RankBoard* findRankBoard(int op) {
    for (const RankBoard& board : rankBoards)
        if (board.op == op) return &board;
    return nullptr;
}
