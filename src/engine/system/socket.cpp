/*
 * Makes blocking IPv4 connections that one thread may close while another still uses them. The
 * mutex guards just the pointer to the Connection: send() and receive() take a share of it through
 * current() and then work without the lock, so a waiting receive() doesn't hold up the others.
 * close() takes the pointer away and shuts the socket down.
 */
#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>

#include "engine/system/net.h"

namespace engine {

// Closed when the last thread that uses it has left, so that its number can't come to mean another connection.
struct TcpSocket::Connection {
    int handle;
    explicit Connection(int handle) : handle(handle) {}
    ~Connection() { ::close(handle); }
};

TcpSocket::~TcpSocket() { close(); }

bool TcpSocket::connect(Str dottedAddress, int wantedPort, int seconds) {
    close();
    const bool isOwnServer = findOwnServer && dottedAddress == "127.0.0.1";
    // For this computer the server's port replaces the wanted one; if it is 0, the check below
    // ends with EINVAL.
    const int port = isOwnServer ? findOwnServer().socketPort : wantedPort;
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    if (port < 1 || port > 65535 || inet_pton(AF_INET, dottedAddress.c_str(), &address.sin_addr) != 1) {
        error = EINVAL;
        return false;
    }
    const int handle = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (handle < 0) {
        error = errno;
        return false;
    }
    auto made = std::make_shared<Connection>(handle);

    // Doesn't block while it connects, so that poll() can end the wait after the given seconds.
    // The old flags come back on success, since send() and receive() rely on blocking.
    const int flags = fcntl(handle, F_GETFL, 0);
    fcntl(handle, F_SETFL, flags | O_NONBLOCK);
    int result = ::connect(handle, reinterpret_cast<const sockaddr*>(&address), sizeof address) ? errno : 0;
    if (result == EINPROGRESS) {
        pollfd wait{handle, POLLOUT, 0};
        const int ready = ::poll(&wait, 1, seconds * 1000);
        socklen_t size = sizeof result;
        // Ready means just that the attempt is over; SO_ERROR tells whether it worked.
        if (ready > 0)
            getsockopt(handle, SOL_SOCKET, SO_ERROR, &result, &size);
        else
            result = ready == 0 ? ETIMEDOUT : errno;
    }
    if (!result && isOwnServer && findOwnServer().socketPort != port) result = ECONNREFUSED;  // a stranger
    error = result;
    // Leaving drops made, which closes the socket.
    if (result) return false;

    fcntl(handle, F_SETFL, flags);
    const int now = 1;
    setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &now, sizeof now);
    std::lock_guard lock(mutex);
    connection = std::move(made);
    return true;
}

std::shared_ptr<TcpSocket::Connection> TcpSocket::current() const {
    std::lock_guard lock(mutex);
    return connection;
}

// Stays true until close() or a new connect(), even if the peer has gone.
bool TcpSocket::isOpen() const { return current() != nullptr; }

int TcpSocket::lastError() const { return error; }

bool TcpSocket::send(const void* data, size_t size) {
    const auto used = current();
    const char* from = static_cast<const char*>(data);
    while (used && size > 0) {
        // May take less than asked, so the loop goes on with the rest. MSG_NOSIGNAL gives an error
        // in place of SIGPIPE, which by default ends the program.
        const ssize_t sent = ::send(used->handle, from, size, MSG_NOSIGNAL);
        if (sent < 0 && errno == EINTR) continue;
        if (sent <= 0) {
            error = errno;
            return false;
        }
        from += sent;
        size -= static_cast<size_t>(sent);
    }
    return used != nullptr;
}

int TcpSocket::receive(void* data, size_t size) {
    const auto used = current();
    if (!used) return -1;
    ssize_t received;
    do received = ::recv(used->handle, data, size, 0);
    while (received < 0 && errno == EINTR);
    if (received < 0) error = errno;
    return static_cast<int>(received);
}

void TcpSocket::close() {
    // Declared before the lock, so it is destroyed after the unlocking and the socket is closed
    // outside the mutex.
    std::shared_ptr<Connection> old;
    std::lock_guard lock(mutex);
    old.swap(connection);
    if (old) ::shutdown(old->handle, SHUT_RDWR);
}

}  // namespace engine
