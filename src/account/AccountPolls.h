#pragma once

#include "account/PollTimer.h"

namespace qd {

struct AccountPolls {
    PollTimer energy, vigour, mail, chatMsg, revolvingLantern, recharge, battleHeartbeat;
    int64_t energyRecoverTime = 0;  // server seconds; 0: not told
    int64_t vigourRecoverTime = 0;
    int rechargeQueryCount = 0;
};

}  // namespace qd
