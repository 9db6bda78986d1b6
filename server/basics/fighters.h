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
    int version = 0;  // before 1, a formation's -1 stood for the first fitted group, and -2 for none
    STORED(Formations, byNumber, version)
};

// Chips that are fitted while no others are go into battle without being asked. Gives the formations, as the login
// tells them.
Json takeChipsAlong(Player& player, int groupId);

}  // namespace server
