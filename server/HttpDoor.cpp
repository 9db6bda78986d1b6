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

constexpr size_t mostLines = 512;
constexpr unsigned longestQuiet = 30;  // seconds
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
    struct stat about{};
    if (file < 0 || fstat(file, &about) != 0) return replyText(connection, MHD_HTTP_NOT_FOUND);
    return reply(connection, MHD_HTTP_OK, MHD_create_response_from_fd64(about.st_size, file));
}

}  // namespace

int HttpDoor::bind(const char* address, int wish) {
    listener = server::listenAt(address, wish);
    return listener < 0 ? -1 : server::portOf(listener);
}

void HttpDoor::start() {
    daemon = MHD_start_daemon(MHD_USE_EPOLL_INTERNAL_THREAD | MHD_ALLOW_SUSPEND_RESUME, 0, nullptr, nullptr, hear, this,
                              MHD_OPTION_LISTEN_SOCKET, listener, MHD_OPTION_NOTIFY_CONNECTION, notice, this,
                              MHD_OPTION_CONNECTION_TIMEOUT, longestQuiet, MHD_OPTION_END);
    if (!daemon) throw std::runtime_error("no thread for the HTTP server");
}

void HttpDoor::stop() {
    clerks.end();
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
        if (!std::exchange(line.isAwaited, false)) continue;
        shutdown(line.socket, SHUT_RDWR);
        isFull = false;
    }
}

// A line has been opened, or is about to be closed.
void HttpDoor::notice(void* self, MHD_Connection* connection, void** line, MHD_ConnectionNotificationCode what) {
    HttpDoor& door = *static_cast<HttpDoor*>(self);
    if (what == MHD_CONNECTION_NOTIFY_STARTED) {
        door.makeRoom();
        *line = &door.lines.emplace_back(
            MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd);
    } else {
        door.lines.remove_if([line](const Line& each) { return &each == *line; });
    }
}

// Called with the headers, with each piece of the body, and then with none until it is answered. MHD_NO hangs up.
MHD_Result HttpDoor::hear(void* self, MHD_Connection* connection, const char* path, const char* method, const char*,
                          const char* piece, size_t* size, void** isBegun) try {
    HttpDoor& door = *static_cast<HttpDoor*>(self);
    Line& line =
        *static_cast<Line*>(MHD_get_connection_info(connection, MHD_CONNECTION_INFO_SOCKET_CONTEXT)->socket_context);
    const bool isGet = std::string_view(method) == "GET";
    if (!isGet && std::string_view(method) != "POST") return replyText(connection, MHD_HTTP_BAD_REQUEST);
    if (!std::exchange(*isBegun, self)) return MHD_YES;
    if (*size > 0) {
        line.text.append(piece, std::exchange(*size, 0));
        return line.text.size() <= server::longestBody ? MHD_YES : MHD_NO;
    }
    if (isGet) return replyFile(connection, door.get(path));
    if (line.status) {
        line.isAwaited = true;
        return replyText(connection, line.status, line.text);
    }
    // Asked for an answer once more, the library no longer listens: else it takes whoever has closed his half for gone.
    if (!std::exchange(line.isWhole, true)) return MHD_YES;
    if (!std::exchange(line.isAwaited, false)) return MHD_NO;  // it has been hung up
    MHD_suspend_connection(connection);
    if (!door.clerks.take([&door, &line, connection, path = std::string(path)] {
            door.answer(connection, path, line);
            MHD_resume_connection(connection);
        }))
        MHD_resume_connection(connection);
    return MHD_YES;
} catch (...) {
    return replyText(connection, MHD_HTTP_INTERNAL_SERVER_ERROR);
}

void HttpDoor::answer(MHD_Connection* connection, const std::string& path, Line& line) const {
    const auto header = [connection](const char* name) {
        const char* value = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, name);
        return std::string(value ? value : "");
    };
    try {
        line.text = post(path, line.text, header);
        line.status = MHD_HTTP_OK;
    } catch (...) {
        line.text.clear();
        line.status = MHD_HTTP_INTERNAL_SERVER_ERROR;
    }
}
