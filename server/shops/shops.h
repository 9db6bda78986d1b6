// What traders and the mall have in common, and how a timed trader comes.
#pragma once

#include "Classes/Template/ShopTemplate.h"
#include "frame/Feature.h"

namespace server {

// Call after a patrol: the day's first brings the night barge. Answers the trader who has come, or 0.
uint32_t callTimedTrader(Player& player);

inline constexpr int waresAreGone = 491, cannotCarryMore = 492, forPatronsOnly = 493, allWaresAreThere = 494;

// What lies on a trader's counter or a random shelf.
struct Stock {
    struct Ware {
        uint32_t goodsId = 0;
        int amount = 1;
        uint32_t type = 1;
        bool sold = false;
        STORED(Ware, goodsId, amount, type, sold)
    };

    // Draws new wares from the assortment if one of the trader's times has passed since the last were drawn.
    void keepFresh(const qd::ShopTemplate& trader, const Json& assortment);
    void restock(const Json& assortment);
    void sellRestock(Player& player, const qd::ShopTemplate& trader, const Json& assortment);  // if any ware is missing

    std::vector<Ware> wares;
    int64_t stockedAt = 0;
    DailyCount restocks;  // those paid for
    int64_t restockedAt = 0;
    STORED(Stock, wares, stockedAt, restocks, restockedAt)
};

// All of them or, where the player has no room, a refusal.
Json handOver(Player& player, uint32_t itemId, int64_t count);

}  // namespace server
