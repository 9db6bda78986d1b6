/*
 * Looks up and computes what traders and draws ask, with care for keys that are missing and
 * products that are too large.
 */
#include "account/terms/trade.h"

#include <algorithm>
#include <cmath>

#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ShopTemplate.h"

namespace qd {

int64_t valueAtOrBelow(unsigned dictId, int key) {
    constexpr int highestKey = 10'000;  // a reply may name any number
    const auto* dict = getTemplate<CommonDictTemplate>(dictId);
    // With values at 1 and 5, key 7 tries 7 and 6 and takes that of 5. The cap bounds the steps of
    // this loop, so entries above it are never read. A stored 0 counts as a value and ends the
    // search.
    for (key = std::min(key, highestKey); dict && key >= 1; --key)
        if (const AnyValue& value = dict->getValue(unsigned(key)); !value.isNull()) return value.getLongValue();
    return 0;
}

const GoodsTemplate* restockPrice(const ShopTemplate& trader, int number) {
    return getTemplate<GoodsTemplate>(unsigned(valueAtOrBelow(trader.refreshDict, number)));
}

int64_t drawPrice(const VendorTemplate& vendor, bool isTen) {
    // The discount is the factor that is left to pay: 280 at 0.9 makes 2520. Rounding matters, as
    // a factor stored slightly below 0.9 would otherwise give 2519.
    return isTen ? std::llround(vendor.consumeFinanceCount * 10.0 * vendor.tenVendDiscount)
                 : vendor.consumeFinanceCount;
}

int64_t totalPrice(int64_t each, int64_t count) {
    if (each <= 0 || count <= 0) return 0;
    // Dividing first finds the overflow before it happens, and the check above has ruled out a
    // count of 0.
    return each > INT64_MAX / count ? INT64_MAX : each * count;
}

}  // namespace qd
