// Where callers arrive.
#pragma once

namespace server {

int listenAt(const char* address, int port);  // a socket that doesn't block, or -1; 0 is any free port
int portOf(int socket);

}  // namespace server
