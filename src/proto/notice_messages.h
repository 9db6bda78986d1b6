// What the game's operators tell all players.
#pragma once

#include "proto/account_record_readers.h"
#include "proto/message.h"

namespace qd {

// The scrolling announcements that are new since the last time.
struct MessageRevolvingLantern : Message<MessageRevolvingLantern, 2045> {
    std::vector<RevolvingLanternTmp> revolvingLantern;

    void read(In in) {
        for (const In notice : in.items("revolvingLantern")) revolvingLantern.push_back(readRevolvingLantern(notice));
    }
};

}  // namespace qd
