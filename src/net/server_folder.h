// The files by which games and the local server find each other in the folder of the store.
#pragma once

namespace ServerFile {
inline constexpr const char* owner = "/server.lock";    // the running server holds it alone
inline constexpr const char* port = "/server.port";     // of that server, or of the last one
inline constexpr const char* guests = "/games.lock";    // each running game has a share of it
inline constexpr const char* starting = "/start.lock";  // a game holds it while it looks for the server or starts it
}  // namespace ServerFile
