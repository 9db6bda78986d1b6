// What the login screen hears from the platform and from its list of servers.
#pragma once

#include <cstdint>

#include "core/event.h"

namespace ev {

using qd::Ev;
using qd::None;

inline constexpr Ev<None> showAccountUIEvent{"showAccountUIEvent"};
inline constexpr Ev<None> accountLoginEvent{"accountLoginEvent"};  // with the remembered account
inline constexpr Ev<None> accountLoginOutEvent{"accountLoginOutEvent"};
inline constexpr Ev<None> platformShowsLogin{"DeviceSDKProAccountLoginUIEvent"};  // a screen of its own
inline constexpr Ev<None> gameLoginEvent{"gameLoginEvent"};

inline constexpr Ev<uint32_t> selectServer{"selectServer"};
inline constexpr Ev<None> accountList{"accountList"};
inline constexpr Ev<None> recommendList{"recommendList"};

}  // namespace ev
