#include "pier/PierServer.h"

#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cctype>
#include <cerrno>
#include <chrono>
#include <vector>

#include "listening.h"
#include "wire.h"
#include "wire/packing.h"

namespace server {

namespace {

constexpr size_t mostPeers = 256;
constexpr size_t mostUnread = 1 << 20;  // bytes that a peer leaves lying
constexpr int mostFrames = 200;         // in a second: no game says more
constexpr std::chrono::seconds timeToGreet{10}, longestQuiet{120};
constexpr int tick = 50;  // ms, while somebody waits for something

using Time = std::chrono::steady_clock;

enum class Frame { whole, partial, nonsense };

// What has come of a frame waits for the rest.
Frame takeFrame(std::string& received, std::string& body) {
    if (received.size() < packedHeaderSize) return Frame::partial;
    const std::string_view header = std::string_view(received).substr(0, packedHeaderSize);
    const bool isNumber = std::ranges::all_of(header, [](unsigned char c) { return std::isdigit(c); });
    const size_t length = isNumber ? readPackedLength(header) : 0;
    if (length == 0 || length > longestBody) return Frame::nonsense;
    if (received.size() < packedHeaderSize + length) return Frame::partial;
    body = received.substr(packedHeaderSize, length);
    received.erase(0, packedHeaderSize + length);
    return Frame::whole;
}

}  // namespace

PierServer::~PierServer() {
    stop();
    for (const int handle : {listener, wakeUp[0], wakeUp[1]})
        if (handle >= 0) close(handle);
}

bool PierServer::bind(const char* address, int wish) {
    listener = listenAt(address, wish);
    if (listener < 0) listener = listenAt(address, 0);
    if (listener < 0) return false;
    arena.wire = {.say = [this](int number, int op, int err,
                                const Json& keys) { say(number, {op, "", 0, 0, "", err, keys.dump()}); },
                  .hangUp =
                      [this](int number) {
                          if (Peer* peer = seek(peers, number)) peer->isLeaving = true;
                      },
                  .address = address,
                  .port = portOf(listener)};
    return pipe2(wakeUp, O_CLOEXEC) == 0;
}

void PierServer::start() {
    thread = std::thread([this] { run(); });
}

void PierServer::stop() {
    if (!thread.joinable()) return;
    isEnding = true;
    [[maybe_unused]] const auto written = write(wakeUp[1], "", 1);
    thread.join();
}

void PierServer::run() {
    while (!isEnding) {
        std::vector<pollfd> watched = {{wakeUp[0], POLLIN, 0}, {listener, POLLIN, 0}};
        std::vector<int> numbers;
        for (const auto& [number, peer] : peers) {
            watched.push_back({peer.socket, short(POLLIN | (peer.out.empty() ? 0 : POLLOUT)), 0});
            numbers.push_back(number);
        }
        poll(watched.data(), watched.size(), peers.empty() && !arena.isBusy() ? -1 : tick);
        arena.passTime();
        if (watched[1].revents) accept();
        for (size_t i = 0; i < numbers.size(); ++i)
            if (watched[i + 2].revents & ~POLLOUT) receive(numbers[i], peers[numbers[i]]);
        seeOff();
    }
    arena.close();
    for (auto& [number, peer] : peers) {
        flush(peer);
        close(peer.socket);
    }
}

void PierServer::accept() {
    const int socket = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
    if (socket < 0) return;
    if (peers.size() >= mostPeers) {  // whoever has said least about himself for longest makes room
        const auto stranger = std::ranges::find_if(
            peers, [this](const auto& entry) { return !entry.second.isLeaving && !arena.knows(entry.first); });
        if (stranger == peers.end()) {
            close(socket);
            return;
        }
        stranger->second.isLeaving = true;
    }
    const int yes = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    peers[++lastNumber] = {.socket = socket, .heardAt = Time::now()};
}

void PierServer::receive(int number, Peer& peer) {
    char piece[16384];
    const ssize_t size = recv(peer.socket, piece, sizeof piece, 0);
    if (size < 0 && (errno == EAGAIN || errno == EINTR)) return;
    if (size <= 0) {
        peer.isLeaving = true;
        return;
    }
    peer.heardAt = Time::now();
    peer.in.append(piece, size);
    std::string body;
    for (Frame frame; !peer.isLeaving && (frame = takeFrame(peer.in, body)) != Frame::partial;)
        if (frame == Frame::nonsense || isFlooding(peer) || !understand(number, peer, unpackJson(body)))
            peer.isLeaving = true;
}

// Its rival would have to read it all.
bool PierServer::isFlooding(Peer& peer) {
    if (peer.heardAt - peer.countedFrom >= std::chrono::seconds(1)) {
        peer.countedFrom = peer.heardAt;
        peer.frames = 0;
    }
    return ++peer.frames > mostFrames;
}

// False for what no game says.
bool PierServer::understand(int number, Peer& peer, const Json& line) {
    if (!line.is_array() || line.empty()) return false;
    if (!peer.isGreeted) {
        peer.isGreeted = line[0] == "connect";
        if (peer.isGreeted) say(number, {"connect", 0, 0, "pier-" + std::to_string(number)});
        return peer.isGreeted;
    }
    if (line.size() < 7 || !line[0].is_number_integer() || !line[6].is_string()) return false;
    const Json keys = parseJson(line[6]);
    if (!keys.is_object()) return false;
    arena.answer(number, line[0], keys);
    return true;
}

void PierServer::say(int number, const Json& line) {
    if (Peer* peer = seek(peers, number)) peer->out += packReply(line);
}

void PierServer::flush(Peer& peer) {
    const ssize_t sent = peer.out.empty() ? 0 : send(peer.socket, peer.out.data(), peer.out.size(), MSG_NOSIGNAL);
    if (sent > 0) peer.out.erase(0, sent);
    if (peer.out.size() > mostUnread) peer.isLeaving = true;
}

// The last one who leaves may have something to say to those who stay.
void PierServer::seeOff() {
    for (bool isAnyoneLeaving = true; isAnyoneLeaving;) {
        isAnyoneLeaving = false;
        for (auto& [number, peer] : peers) {
            const auto quiet = Time::now() - peer.heardAt;
            peer.isLeaving |= quiet > (peer.isGreeted ? longestQuiet : timeToGreet);
            flush(peer);
        }
        const auto leaving = std::ranges::find_if(peers, [](const auto& entry) { return entry.second.isLeaving; });
        if (leaving == peers.end()) continue;
        isAnyoneLeaving = true;
        const int number = leaving->first;
        close(leaving->second.socket);
        peers.erase(leaving);
        arena.lose(number);
    }
}

}  // namespace server
