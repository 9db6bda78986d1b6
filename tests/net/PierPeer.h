#pragma once

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <deque>
#include <memory>
#include <string>

#include "frame/json.h"
#include "wire/packing.h"

// One end of a connection at the pier that sends whatever bytes it is told to, and waits five seconds for an answer.
class PierPeer {
 public:
    explicit PierPeer(int port) : PierPeer(Taken{::socket(AF_INET, SOCK_STREAM, 0)}) {
        sockaddr_in address{
            .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}};
        if (connect(socket, reinterpret_cast<sockaddr*>(&address), sizeof address) != 0) hangUp();
    }
    ~PierPeer() { hangUp(); }
    PierPeer(const PierPeer&) = delete;

    // Takes over a connection that somebody else has opened.
    static std::unique_ptr<PierPeer> accept(int listener) {
        return std::unique_ptr<PierPeer>(new PierPeer(Taken{::accept(listener, nullptr, nullptr)}));
    }

    static std::string frameOf(const std::string& text) { return packText(text); }
    static std::string greeting() { return frameOf(R"(["connect",1,-1,"Client","1.0.0"])"); }
    static std::string request(int op, const Json& keys) {
        return frameOf(Json({op, "", 1, 0, "", "", keys.dump()}).dump());
    }

    void send(std::string_view bytes) {
        while (!bytes.empty()) {
            const ssize_t sent = ::send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
            if (sent <= 0) return;
            bytes.remove_prefix(sent);
        }
    }
    void ask(int op, const Json& keys = Json::object()) { send(request(op, keys)); }

    // A frame's body as it came; empty when the other side has closed, or says nothing.
    std::string hearBody() {
        std::string header, body;
        return receive(packedHeaderSize, header) && receive(readPackedLength(header), body) ? body : "";
    }
    // The next line; null when there is none.
    Json hear() {
        for (std::string text; lines.empty();) {
            if (!unpackText(hearBody(), text)) return {};
            for (size_t begin = 0, end; (end = text.find('\n', begin)) != text.npos; begin = end + 1)
                lines.push_back(Json::parse(text.substr(begin, end - begin)));
        }
        const Json line = lines.front();
        lines.pop_front();
        return line;
    }
    // The keys of the next line with this op, and its "err"; null as above.
    Json hear(int op) {
        for (Json line = hear(); !line.is_null(); line = hear()) {
            if (line[0] != op) continue;
            Json keys = Json::parse(line[6].get<std::string>());
            keys["err"] = line[5];
            return keys;
        }
        return {};
    }
    bool isClosed() {  // by the other side
        char byte;
        return recv(socket, &byte, 1, 0) == 0;
    }
    void hangUp() {
        if (socket >= 0) close(std::exchange(socket, -1));
    }

 private:
    struct Taken {
        int socket;
    };
    explicit PierPeer(Taken taken) : socket(taken.socket) {
        const timeval patience{5, 0};
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    }

    bool receive(size_t size, std::string& bytes) {
        bytes.resize(size);
        for (size_t have = 0; have < size;) {
            const ssize_t got = recv(socket, bytes.data() + have, size - have, 0);
            if (got <= 0) return false;
            have += got;
        }
        return true;
    }

    int socket;
    std::deque<Json> lines;
};
