#include "HttpDoor.h"

#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <list>
#include <mutex>
#include <system_error>
#include <thread>

namespace {

using Clock = std::chrono::steady_clock;
using namespace std::chrono_literals;

constexpr int mostLines = 512, mostCallersAtOnce = 1024;
constexpr size_t longestRequest = 128 << 10;
constexpr auto timeToAsk = 5s, timeToTake = 30s, timeToEnd = 1s;

// A server may follow another on its port at once, but two never share it.
void reuseAddress(int socket) {
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
}

bool waitFor(int socket, short event, Clock::time_point deadline) {
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(deadline - Clock::now()).count();
    pollfd watched{socket, event, 0};
    return left > 0 && poll(&watched, 1, int(left)) > 0;
}

}  // namespace

// One request and its answer.
class HttpDoor::Line : public httplib::Stream {
 public:
    explicit Line(int handle) : handle(handle) {
        const int yes = 1;
        setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
    }
    ~Line() override { ::close(handle); }

    bool isAsking() const { return asking; }
    void hangUp() const { shutdown(handle, SHUT_RDWR); }

    ssize_t read(char* to, size_t size) override {
        if (taken == piece.size() && !receive()) return -1;
        size = piece.copy(to, size, taken);
        taken += size;
        return ssize_t(size);
    }

    ssize_t write(const char* from, size_t size) override {
        if (!waitFor(handle, POLLOUT, Clock::now() + timeToTake)) return -1;
        return send(handle, from, size, MSG_NOSIGNAL | MSG_DONTWAIT);
    }

    bool is_readable() const override { return taken < piece.size() || waitFor(handle, POLLIN, deadline); }
    bool is_writable() const override { return waitFor(handle, POLLOUT, Clock::now() + timeToTake); }
    void get_remote_ip_and_port(std::string&, int&) const override {}
    void get_local_ip_and_port(std::string&, int&) const override {}
    int socket() const override { return handle; }

 private:
    bool receive() {
        char more[4096];
        asking = true;
        const ssize_t size = waitFor(handle, POLLIN, deadline) ? recv(handle, more, sizeof more, 0) : -1;
        asking = false;
        if (size <= 0 || (received += size) > longestRequest) return false;
        piece.assign(more, size);
        taken = 0;
        return true;
    }

    const int handle;
    const Clock::time_point deadline = Clock::now() + timeToAsk;
    std::atomic<bool> asking = true;
    std::string piece;
    size_t taken = 0, received = 0;
};

// A thread for each, with those that have been open longest at the front.
class HttpDoor::Lines : public std::enable_shared_from_this<Lines> {
 public:
    void serve(const std::function<void()>& work) {
        std::unique_lock lock(mutex);
        while (running >= mostLines) {
            hangUp(false);
            ended.wait_for(lock, 10ms);
        }
        ++running;
        lock.unlock();
        const auto whole = [self = shared_from_this(), work] {
            work();
            std::lock_guard lock(self->mutex);
            --self->running;
            self->ended.notify_all();
        };
        try {
            std::thread(whole).detach();
        } catch (const std::system_error&) {
            whole();
        }
    }

    std::list<Line>::iterator open(int socket) {
        std::lock_guard lock(mutex);
        return lines.emplace(lines.end(), socket);
    }

    void close(std::list<Line>::iterator line) {
        std::lock_guard lock(mutex);
        lines.erase(line);
    }

    void end() {
        std::unique_lock lock(mutex);
        const auto isOver = [this] { return running == 0; };
        hangUp(true);
        if (ended.wait_for(lock, timeToEnd, isOver)) return;
        for (const Line& line : lines) line.hangUp();
        ended.wait(lock, isOver);
    }

 private:
    // Whoever still owes a request.
    void hangUp(bool all) {
        for (const Line& line : lines) {
            if (!line.isAsking()) continue;
            line.hangUp();
            if (!all) return;
        }
    }

    std::mutex mutex;
    std::condition_variable ended;
    std::list<Line> lines;
    int running = 0;
};

HttpDoor::HttpDoor() : lines(std::make_shared<Lines>()) {
    struct Queue : httplib::TaskQueue {
        explicit Queue(std::shared_ptr<Lines> lines) : lines(std::move(lines)) {}
        void enqueue(std::function<void()> work) override { lines->serve(work); }
        void shutdown() override { lines->end(); }
        const std::shared_ptr<Lines> lines;
    };
    new_task_queue = [this] { return new Queue(lines); };
    set_socket_options(reuseAddress);
}

HttpDoor::~HttpDoor() = default;

int HttpDoor::bind(const char* address, int wish) {
    if (wish < 0 || wish > 65535) return -1;
    const int port = wish == 0 ? bind_to_any_port(address) : bind_to_port(address, wish) ? wish : -1;
    if (port >= 0) ::listen(svr_sock_, mostCallersAtOnce);  // the library lets five wait
    return port;
}

bool HttpDoor::process_and_close_socket(int socket) {
    const auto line = lines->open(socket);
    bool isClosed = false;
    const bool isAnswered = process_request(*line, true, isClosed, nullptr);
    lines->close(line);
    return isAnswered;
}
