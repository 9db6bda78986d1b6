/*
 * Tracks which prizes of each fund have been reached and which collected. The tables fix the set
 * of funds and prizes once, in initFunds; later data from the server and new levels change those
 * entries but add none.
 */
#include "account/bonuses/GameFundManager.h"

#include <algorithm>

#include "Classes/Template/PayTemplate.h"
#include "base/seek.h"

namespace qd {

void GameFundPrize::reset(const GameFundPrize* told) {
    if (!told) return reset();
    // A record for another prize or fund is ignored, so an entry can't take on a foreign id.
    if (told->prizeTmplId == prizeTmplId && told->investTmplId == investTmplId) *this = *told;
}

void GameFundPrize::refreshPrizeStatus(int level) {
    const auto* row = getTemplate<InvestPrizeTemplate>(prizeTmplId);
    // Only ever sets the mark. For a row of level 20, level 20 sets it, while 19 leaves it as it
    // was.
    if (row && level >= row->level) isWin = true;
}

GameFundPrize* GameFund::getPrizeInfo(uint32_t prizeId) { return base::seek(prizes, prizeId); }

void GameFund::reset() {
    isOpen = false;
    for (auto& [id, prize] : prizes) prize.reset();
}

void GameFund::reset(const GameFund* told) {
    if (!told) return reset();
    if (told->investTmplId != investTmplId) return;
    isOpen = told->isOpen;
    // Goes through the prizes known here, not those told: a told prize without an entry is
    // dropped, and an entry that wasn't told is reset.
    for (auto& [id, prize] : prizes) {
        const auto known = told->prizes.find(id);
        prize.reset(known == told->prizes.end() ? nullptr : &known->second);
    }
}

void GameFund::refreshFundPrizeStatus(int level) {
    if (!isOpen) return;
    for (auto& [id, prize] : prizes) prize.refreshPrizeStatus(level);
}

bool GameFund::isGotAllPrize() const {
    // Also true for a fund without prizes.
    return std::ranges::all_of(prizes, [](const auto& entry) { return entry.second.isReward; });
}

int GameFund::getPrizeAbleNum() const {
    if (!isOpen) return 0;
    return int(
        std::ranges::count_if(prizes, [](const auto& entry) { return entry.second.isWin && !entry.second.isReward; }));
}

void GameFundManager::initFunds() {
    // A second run would assign fresh prizes over the old ones and lose their marks.
    if (!funds.empty()) return;
    for (const auto& [id, row] : *TemplateManager<InvestConfigTemplate>::getInstance()) {
        GameFund& fund = funds[id];
        fund.investTmplId = id;
        for (const unsigned prizeId : row->prizeList)
            fund.prizes[prizeId] = {.prizeTmplId = prizeId, .investTmplId = uint32_t(id)};
    }
}

GameFund* GameFundManager::getFundInfo(uint32_t fundId) { return base::seek(funds, fundId); }

void GameFundManager::refreshFundsStatus(int level) {
    for (auto& [id, fund] : funds) fund.refreshFundPrizeStatus(level);
}

}  // namespace qd
