#include "Relay.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include "wire/headers.h"
#include "wire/packing.h"

namespace {

bool receiveMore(int connection, std::string& text) {
    char piece[4096];
    const ssize_t size = recv(connection, piece, sizeof piece, 0);
    if (size > 0) text.append(piece, size);
    return size > 0;
}

std::string headerOf(const std::string& head, const std::string& name) {
    const size_t line = head.find(name + ": ");
    if (line == head.npos) return "";
    const size_t value = line + name.size() + 2;
    return head.substr(value, head.find('\r', value) - value);
}

bool receiveRequest(int connection, std::string& path, std::string& body, GameServer::Headers& headers) {
    std::string text;
    while (text.find("\r\n\r\n") == text.npos)
        if (!receiveMore(connection, text)) return false;
    const size_t slash = text.find('/');
    path = text.substr(slash, text.find(' ', slash) - slash);
    const size_t length = std::stoul(headerOf(text, "Content-Length"));
    headers = {headerOf(text, HeaderName::platformSession),
               std::atoll(headerOf(text, HeaderName::requestNumber).c_str())};
    body = text.substr(text.find("\r\n\r\n") + 4);
    while (body.size() < length)
        if (!receiveMore(connection, body)) return false;
    return true;
}

}  // namespace

Relay::Relay(GameServer& server) : server(server), socket(::socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    auto* any = reinterpret_cast<sockaddr*>(&address);
    if (bind(this->socket, any, size) || listen(this->socket, 16) || getsockname(this->socket, any, &size)) return;
    port = ntohs(address.sin_port);
    listener = std::thread([this] {
        std::vector<std::jthread> conversations;
        for (int connection; (connection = accept(this->socket, nullptr, nullptr)) >= 0;)
            conversations.emplace_back([this, connection] {
                serve(connection);
                close(connection);
            });
    });
}

Relay::~Relay() {
    shutdown(socket, SHUT_RDWR);
    if (listener.joinable()) listener.join();
    close(socket);
}

std::string Relay::http(const std::string& body, int status) {
    return "HTTP/1.1 " + std::to_string(status) +
           " \r\nConnection: close\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}

std::string Relay::packed(const std::string& json) { return http(packTextLoosely(json + "\n")); }

void Relay::behave(Behaviour behaviour) {
    std::lock_guard lock(mutex);
    this->behaviour = std::move(behaviour);
}

void Relay::misbehaveAt(int op, Behaviour behaviour) {
    behave([=](const Exchange& exchange) { return exchange.op == op ? behaviour(exchange) : passOn(exchange); });
}

std::vector<std::string> Relay::takeRequests() {
    std::lock_guard lock(mutex);
    return std::exchange(requests, {});
}

void Relay::serve(int connection) {
    Exchange exchange;
    std::string body;
    GameServer::Headers headers;
    if (!receiveRequest(connection, exchange.path, body, headers)) return;
    exchange.request = body;
    if (exchange.path == "/game" && unpackText(body.substr(packedHeaderSize), exchange.request))
        exchange.op = Json::parse(exchange.request)["op"];
    exchange.askServer = [&] { return askServer(exchange.path, body, headers); };
    exchange.waitForHangUp = [connection] {
        for (std::string ignored; receiveMore(connection, ignored);) {
        }
    };
    Behaviour behaviour;
    {
        std::lock_guard lock(mutex);
        if (exchange.path != "/report") requests.push_back(exchange.path + " " + exchange.request);
        behaviour = this->behaviour;
    }
    const std::string answer = behaviour(exchange);
    send(connection, answer.data(), answer.size(), MSG_NOSIGNAL);
}

// The list of servers leads back to the relay.
std::string Relay::askServer(const std::string& path, const std::string& body, const GameServer::Headers& headers) {
    const std::string answer = server.answer(path, body, headers);
    if (path != "/servers") return answer;
    Json list = Json::parse(answer);
    if (list.contains("serverList")) list["serverList"][0]["port"] = std::to_string(port);
    return list.dump();
}
