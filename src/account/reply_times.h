#pragma once

#include <algorithm>
#include <cstdint>

namespace qd {

// A time from a reply, kept between 1970 and the year 10000, so that sums and milliseconds of it can't overflow.
inline int64_t calendarSeconds(int64_t seconds) { return std::clamp<int64_t>(seconds, 0, 253'402'300'800); }

}  // namespace qd
