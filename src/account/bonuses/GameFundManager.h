#pragma once

#include <cstdint>
#include <unordered_map>

#include "proto/account_records.h"

namespace qd {

// The funds that the tables know, bought or not.
class GameFundManager {
 public:
    void initFunds();  // once
    GameFund* getFundInfo(uint32_t fundId);
    void refreshFundsStatus(int level);  // a higher level reaches more payouts

 private:
    std::unordered_map<uint32_t, GameFund> funds;
};

}  // namespace qd
