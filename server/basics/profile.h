#pragma once

#include "frame/Turn.h"

namespace server {

struct GiftCodes {
    static constexpr const char* kind = "gift codes";
    std::map<std::string, int64_t> used;  // when, by code
    STORED(GiftCodes, used)
};

}  // namespace server
