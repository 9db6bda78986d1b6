#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

// What the reward pop-up lists.
struct GetRewardData {
    std::string title;  // translated
    std::vector<std::pair<uint32_t /*item template*/, uint16_t /*count*/>> itemRewards;
    std::vector<std::pair<uint32_t /*money template*/, uint64_t /*amount*/>> moneyRewards;
};
