#include "HttpDoor.h"

#include <fcntl.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>

#include <stdexcept>
#include <string_view>

#include "listening.h"
#include "wire.h"

namespace {

constexpr unsigned mostLines = 512, mostThreads = 2 * mostLines;  // those hung up take a moment to go
constexpr unsigned longestQuiet = 30;                             // seconds
constexpr std::chrono::seconds longestLine{60};

MHD_Result reply(MHD_Connection* connection, unsigned status, MHD_Response* response) {
    MHD_add_response_header(response, MHD_HTTP_HEADER_CONNECTION, "close");
    const MHD_Result isTaken = MHD_queue_response(connection, status, response);
    MHD_destroy_response(response);
    return isTaken;
}

MHD_Result replyText(MHD_Connection* connection, unsigned status, std::string text = "") {
    return reply(connection, status, MHD_create_response_from_buffer(text.size(), text.data(), MHD_RESPMEM_MUST_COPY));
}

// It goes out from the disk, and only as fast as it is read.
MHD_Result replyFile(MHD_Connection* connection, const std::string& path) {
    const int file = path.empty() ? -1 : open(path.c_str(), O_RDONLY | O_CLOEXEC);
    struct stat about {};
    if (file < 0 || fstat(file, &about) != 0) return replyText(connection, MHD_HTTP_NOT_FOUND);
    return reply(connection, MHD_HTTP_OK, MHD_create_response_from_fd64(about.st_size, file));
}

}  // namespace

int HttpDoor::bind(const char* address, int wish) {
    listener = server::listenAt(address, wish);
    return listener < 0 ? -1 : server::portOf(listener);
}

void HttpDoor::start() {
    constexpr auto threads = MHD_USE_THREAD_PER_CONNECTION | MHD_USE_INTERNAL_POLLING_THREAD | MHD_USE_POLL;
    constexpr auto closeAtOnce = MHD_USE_ITC;  // else a line's end waits for the next caller
    daemon = MHD_start_daemon(threads | closeAtOnce, 0, nullptr, nullptr, hear, this, MHD_OPTION_LISTEN_SOCKET,
                              listener, MHD_OPTION_NOTIFY_CONNECTION, notice, this, MHD_OPTION_CONNECTION_LIMIT,
                              mostThreads, MHD_OPTION_CONNECTION_TIMEOUT, longestQuiet, MHD_OPTION_END);
    if (!daemon) throw std::runtime_error("no thread for the HTTP server");
}

void HttpDoor::stop() {
    if (daemon)
        MHD_stop_daemon(std::exchange(daemon, nullptr));  // closes the listener, too
    else if (listener >= 0)
        close(listener);
    listener = -1;
}

// Hangs up whoever takes too long, and the first of the others if there are too many.
void HttpDoor::makeRoom() {
    const auto latest = std::chrono::steady_clock::now() - longestLine;
    bool isFull = lines.size() >= mostLines;
    for (Line& line : lines) {
        if (!isFull && line.began > latest) return;
        if (!line.isAwaited.exchange(false)) continue;
        shutdown(line.socket, SHUT_RDWR);
        isFull = false;
    }
}

// A line has been opened, or is about to be closed.
void HttpDoor::notice(void* self, MHD_Connection* connection, void** line, MHD_ConnectionNotificationCode what) {
    HttpDoor& door = *static_cast<HttpDoor*>(self);
    const std::lock_guard lock(door.mutex);
    if (what == MHD_CONNECTION_NOTIFY_STARTED) {
        door.makeRoom();
        *line = &door.lines.emplace_back(
            MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd);
    } else {
        door.lines.remove_if([line](const Line& each) { return &each == *line; });
    }
}

// Called with the headers, then with each piece of the body, and at last with none. MHD_NO hangs up.
MHD_Result HttpDoor::hear(void* self, MHD_Connection* connection, const char* path, const char* method, const char*,
                          const char* piece, size_t* size, void** isBegun) try {
    Line& line =
        *static_cast<Line*>(MHD_get_connection_info(connection, MHD_CONNECTION_INFO_SOCKET_CONTEXT)->socket_context);
    const bool isPost = std::string_view(method) == "POST";
    if (!isPost && std::string_view(method) != "GET") return replyText(connection, MHD_HTTP_BAD_REQUEST);
    if (!std::exchange(*isBegun, self)) return MHD_YES;
    if (*size > 0) {
        line.body.append(piece, std::exchange(*size, 0));
        return line.body.size() <= server::longestBody ? MHD_YES : MHD_NO;
    }
    if (!line.isAwaited.exchange(false)) return MHD_NO;  // it has been hung up
    const MHD_Result isTaken = static_cast<HttpDoor*>(self)->answer(connection, path, line.body, isPost);
    line.isAwaited = true;
    return isTaken;
} catch (...) {
    return replyText(connection, MHD_HTTP_INTERNAL_SERVER_ERROR);
}

MHD_Result HttpDoor::answer(MHD_Connection* connection, const std::string& path, const std::string& body, bool isPost) {
    if (!isPost) return replyFile(connection, get(path));
    return replyText(connection, MHD_HTTP_OK, post(path, body, [connection](const char* name) {
                         const char* value = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, name);
                         return std::string(value ? value : "");
                     }));
}
