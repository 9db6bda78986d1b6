#pragma once

#include "frame/Turn.h"

namespace server {

// How often gems have bought a currency.
struct Purchase {
    DailyCount count;
    int64_t time = 0;  // of the last
    STORED(Purchase, count, time)
};

struct Purchases {
    static constexpr const char* kind = "purchases";
    std::map<unsigned, Purchase> byCurrency;
    STORED(Purchases, byCurrency)
};

}  // namespace server
