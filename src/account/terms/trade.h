// What traders and the luck draw ask. The game and its server both look here.
#pragma once

#include <cstdint>

namespace qd {

struct GoodsTemplate;
struct ShopTemplate;
struct VendorTemplate;

// The value of the key or, while there is none, of the next lower one; 0 when not even 1 has one.
int64_t valueAtOrBelow(unsigned dictId, int key);
// Of the day's restock with this number, from 1. Null when there is none for sale.
const GoodsTemplate* restockPrice(const ShopTemplate& trader, int number);
int64_t drawPrice(const VendorTemplate& vendor, bool isTen);

// Count times price; the largest number where that would be more.
int64_t totalPrice(int64_t each, int64_t count);

}  // namespace qd
