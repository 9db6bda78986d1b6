#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

#include "base/object.h"

namespace engine {

using namespace base;

// The game's own server on this computer. It may move, and somebody else may take over a port that it had.
struct OwnServer {
    int httpPort = 0;  // 0: it doesn't run
    int socketPort = 0;
    std::string header;  // of each request: what shows that the game belongs to it
};

// Once this is set, whatever is meant for this computer goes to that server alone, wherever it is just then. Any thread
// may call it.
inline std::function<OwnServer()> findOwnServer;

struct HttpRequest {
    std::string url;
    std::string body{};
    std::string method = "POST";
    std::vector<std::string> headers{};
    int connectSeconds = 0;  // 0: the client's default
    int totalSeconds = 0;
};

struct HttpResponse {
    bool ok = false;  // the server answered 200
    long code = -1;   // -1: no connection or no answer
    std::string error;
    std::string body;
};

// Requests run beside each other and answer on the main thread, in any order.
struct HttpClient {
    using Done = Fn<const HttpResponse&>;

    static HttpClient& get();

    void send(HttpRequest, Done = {});
    void setReadTimeout(int seconds);
    // The file appears under its name when all of it is there.
    void download(Str url, Str toFile, Fn<int64_t /*done*/, int64_t /*total*/> progress, Done);
    // Drops what is outstanding, its callbacks too.
    void shutDown();
    // How many answers are still to come, for those who wait until all is quiet.
    int getOutstanding() const;
    // Gets each answer in place of its callback, which it may hand over later, and changed. For rehearsals.
    Fn<HttpResponse&, Fn<> /*handOver*/> onAnswer;

    // Waits for the answer: background threads only.
    static HttpResponse perform(const HttpRequest&);

 private:
    HttpClient();
    ~HttpClient();
    struct Inner;
    Inner& running();

    std::shared_ptr<Inner> inner;  // shared with its thread and with answers on their way
    int readSeconds;
};

// A plain connection that blocks. One thread may wait in receive() while another sends or closes.
struct TcpSocket {
    TcpSocket() = default;
    TcpSocket(const TcpSocket&) = delete;
    TcpSocket& operator=(const TcpSocket&) = delete;
    ~TcpSocket();

    bool connect(Str dottedAddress, int port, int seconds = 10);
    bool isOpen() const;
    int lastError() const;
    bool send(const void* data, size_t size);  // all of it, or false
    int receive(void* data, size_t size);      // bytes read; 0: closed by the peer; below 0: error
    void close();                              // both directions; wakes a waiting receive

 private:
    struct Connection;
    std::shared_ptr<Connection> current() const;

    mutable std::mutex mutex;
    std::shared_ptr<Connection> connection;
    std::atomic<int> error{0};
};

}  // namespace engine
