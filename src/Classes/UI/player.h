// The player's account and the way to the server, for screens. Whoever looks into the account includes its header, and
// that of the feature.
#pragma once

#include "net/NetHandler.h"

namespace qd {
class GameAccount;
GameAccount* getCurrentGameAccount();
}  // namespace qd

// Only behind the login, where there is one.
inline qd::GameAccount& account() { return *qd::getCurrentGameAccount(); }
