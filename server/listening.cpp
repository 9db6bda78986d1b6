#include "listening.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cstdint>

namespace server {

// A server may follow another on its port at once, but two never share it.
int listenAt(const char* address, int port) {
    if (port < 0 || port > UINT16_MAX) return -1;
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0), yes = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    const sockaddr_in place{.sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {inet_addr(address)}};
    if (bind(listener, reinterpret_cast<const sockaddr*>(&place), sizeof place) == 0 &&
        listen(listener, SOMAXCONN) == 0)
        return listener;
    if (listener >= 0) close(listener);
    return -1;
}

int portOf(int socket) {
    sockaddr_in place{};
    socklen_t size = sizeof place;
    getsockname(socket, reinterpret_cast<sockaddr*>(&place), &size);
    return ntohs(place.sin_port);
}

}  // namespace server
