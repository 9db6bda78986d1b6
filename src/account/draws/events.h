// What the account announces of the luck draw.
#pragma once

#include "core/event.h"

namespace qd {
struct MessageVendorBuy;
}

namespace qd::ev {

inline constexpr Ev<None> VendorInfoSuccess{"VendorInfoSuccess"};
inline constexpr Ev<MessageVendorBuy> VendorBuySuccess{"VendorBuySuccess"};
inline constexpr Ev<None> VendorFree{"VendorFree"};

}  // namespace qd::ev
