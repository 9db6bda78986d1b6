// What the transports tell the screens. Texts are valid during the dispatch.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "core/event.h"
#include "proto/ServerMessage.h"

// How the player leaves a battle, or begins it again.
struct LeaveRequest {
    bool ended = false;  // the server knows the end already; else the stage is reported as lost
    bool cancelled = false;
};

namespace qd::ev {

using LoginNotices = std::vector<std::pair<std::string, std::string>>;  // title, content

inline constexpr Ev<None> ShowNetWait{"ShowNetWait"};
inline constexpr Ev<None> HideNetWait{"HideNetWait"};
inline constexpr Ev<None> ShowNoNetwork{"ShowNoNetwork"};
inline constexpr Ev<None> ShowTimeOut{"ShowTimeOut"};
inline constexpr Ev<None> SendingAgain{"SendingAgain"};  // what failed; who can bring the server back does so now
inline constexpr Ev<std::string> ShowNotSaved{"ShowNotSaved"};   // why the server can't write
inline constexpr Ev<LeaveRequest> ExitInstance{"ExitInstance"};  // without data nothing is reported
inline constexpr Ev<None> CheckChipCapacity{"CheckChipCapacity"};

inline constexpr Ev<LoginNotices> ShowLoginNotice{"ShowLoginNotice"};
inline constexpr Ev<None> platformLogin{"platformLogin"};  // the list of servers is complete
inline constexpr Ev<int> subList{"subList"};               // a page of it has come

}  // namespace qd::ev
