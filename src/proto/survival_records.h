#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qd {

struct FinanceInfo {
    uint32_t moneyTmplId = 0;
    int64_t value = 0;
};

// How the player stands, and how a match ended.
struct SurvivalEndData {
    enum Ending { decided = 0, opponentLeft = 1 };  // whoever wins in another way than these has not won

    std::string winnerId;
    int type = decided;
    int grade = 0;
    int star = 0;
    int gradeBefore = 0;  // -1: not known
    int starBefore = 0;
    int winStreak = 0;
    int dailyScore = 0;
    int season = 0;
    int lastMatchCostId = 0;
    int64_t lastMatchId = 0;
    int64_t lastConfirmMatchId = 0;  // whose result the player has seen
    std::vector<FinanceInfo> financeList;
    bool resultReady = false;  // from a match that has just ended
    bool isWin = false;
};

}  // namespace qd
