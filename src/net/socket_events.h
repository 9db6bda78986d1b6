// What the connection to the survival server tells.
#pragma once

#include "core/event.h"

namespace qd::ev {

// The server knows this client: on the connection that finds an opponent, and on the match's.
inline constexpr Ev<None> socketSendHeaderCBConnectEvent{"socketSendHeaderCBConnectEvent"};
inline constexpr Ev<None> fightSocketSendHeaderCBConnectEvent{"fightSocketSendHeaderCBConnectEvent"};

inline constexpr Ev<None> SocketServerConnectFailEvent{"SocketServerConnectFailEvent"};
inline constexpr Ev<None> SocketDisConnectEvent{"SocketDisConnectEvent"};  // closed, whoever did it
inline constexpr Ev<None> SocketDisConnectPassiveEvent{
    "SocketDisConnectPassiveEvent"};                                                   // and the match is lost with it
inline constexpr Ev<None> showSocketInDisconnectEvent{"showSocketInDisconnectEvent"};  // a request was dropped

}  // namespace qd::ev
