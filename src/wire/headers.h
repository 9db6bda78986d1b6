// What a request to the game server says beside its body.
#pragma once

namespace HeaderName {
// Shows that this very client has given the player's password.
inline constexpr const char* platformSession = "X-Platform-Session";
// Counts the requests of a game. A resend keeps its number, and is answered as before instead of done again.
inline constexpr const char* requestNumber = "X-Request-Number";
// Shows that this client may read the folder of the store: the key is in the server's sign there.
inline constexpr const char* folderKey = "X-Folder-Key";
}  // namespace HeaderName
