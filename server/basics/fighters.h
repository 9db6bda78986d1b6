#pragma once

#include "frame/Turn.h"

namespace server {

// Who goes into the battles of one mode.
struct Formation {
    int number = 0;
    std::string avatarId;
    std::vector<std::string> partnerId;  // one a slot, empty for a free one
    int chipGroupId = -1;
    STORED(Formation, number, avatarId, partnerId, chipGroupId)
};

struct Formations {
    static constexpr const char* kind = "formations";
    std::map<int, Formation> byNumber;
    int chipGroupId = -1;  // for the stages of the map, whose fighters know their places themselves
    STORED(Formations, byNumber, chipGroupId)
};

}  // namespace server
