#include "GameServer.h"

#include <httplib.h>

#include <algorithm>
#include <cctype>
#include <filesystem>

#include "announcements.h"
#include "base/files.h"
#include "base/log.h"
#include "base/md5.h"
#include "net/digest.h"
#include "net/packing.h"
#include "operations.h"
#include "proto/login_messages.h"
#include "proto/op_names.h"

namespace {

constexpr const char* thisComputer = "127.0.0.1";
constexpr int serverId = 1;
constexpr int platformReply = 200, gameLogin = 201, snapshot = 202;
constexpr size_t longestRequest = 1 << 20;
constexpr size_t mostGrowth = 30;  // a client unpacks no text that is larger than so many times its packed form

// A server may follow another on its port at once, but two never share it.
void reuseAddress(int socket) {
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
}

std::string unescape(const std::string& text) {
    std::string plain;
    for (size_t i = 0; i < text.size(); ++i) {
        const bool isCode =
            text[i] == '%' && i + 2 < text.size() && std::isxdigit(text[i + 1]) && std::isxdigit(text[i + 2]);
        plain += isCode ? char(std::stoi(text.substr(i + 1, 2), nullptr, 16)) : text[i];
        if (isCode) i += 2;
    }
    return plain;
}

std::map<std::string, std::string> readForm(const std::string& body) {
    std::map<std::string, std::string> form;
    for (size_t begin = 0; begin < body.size();) {
        const size_t end = std::min(body.find('&', begin), body.size());
        const std::string field = body.substr(begin, end - begin);
        const size_t equals = std::min(field.find('='), field.size());
        form[field.substr(0, equals)] = equals < field.size() ? unescape(field.substr(equals + 1)) : "";
        begin = end + 1;
    }
    return form;
}

std::string valueOf(const std::map<std::string, std::string>& form, const char* key) {
    const auto found = form.find(key);
    return found == form.end() ? "" : found->second;
}

std::string pack(const Json& reply) {
    const std::string text = reply.dump() + "\n";
    std::string body = packText(text);
    if (text.size() > mostGrowth * (body.size() - packedHeaderSize)) body = packTextLoosely(text);
    return body;
}

Json failure(int op, int error) { return {{"err", -error}, {"op", op}}; }

// These are handled by the game world, which a named object would keep them from.
bool isForTheWorld(int op) { return op == 240 || op == 248 || op == 1009 || op == 1010; }

Json success(int op, const Json& ask, const Json& answer) {
    Json reply = {{"err", 0}, {"op", op}, {"dest", isForTheWorld(op) ? Json("") : ask.value("dest", Json(""))}};
    reply.update(answer);
    return reply;
}

}  // namespace

GameServer::GameServer(Options options)
    : options_(std::move(options)),
      http_(std::make_unique<httplib::Server>()),
      accounts_(options_.players, options_.gifts) {
    // The body is read here: the library would take it for a form, and refuse a long one.
    http_->Post(".*", [this](const auto& request, httplib::Response& response, const httplib::ContentReader& read) {
        std::string body;
        const bool isWhole =
            read([&](const char* data, size_t size) { return body.append(data, size).size() <= longestRequest; });
        if (isWhole) response.set_content(answer(request.path, body), "application/octet-stream");
    });
    http_->set_socket_options(reuseAddress);
    http_->set_tcp_nodelay(true);
    http_->set_keep_alive_max_count(1);  // an idle connection would hold a thread, and delay the end
    if (!options_.updates.empty()) http_->set_mount_point("/packages", options_.updates);
    if (options_.port == 0)
        port_ = http_->bind_to_any_port(thisComputer);
    else if (http_->bind_to_port(thisComputer, options_.port))
        port_ = options_.port;
}

GameServer::~GameServer() {
    stop();
    if (thread_.joinable()) thread_.join();
}

void GameServer::start() {
    if (port_ < 0) return;
    thread_ = std::thread([this] { run(); });
    while (!http_->is_running()) std::this_thread::yield();  // or an early stop() would be lost
}

void GameServer::run() { http_->listen_after_bind(); }
void GameServer::stop() { http_->stop(); }

std::string GameServer::answer(const std::string& path, const std::string& body) {
    std::lock_guard lock(mutex_);
    if (path == "/game") return game(body);
    const Form form = readForm(body);
    try {
        if (path == "/platform") return platform(form).dump();
        if (path == "/servers") return servers(form).dump();
        if (path == "/notice") return notices().dump();
        if (path == "/update") return update(form);
        return "{}";  // a report
    } catch (const Refused& refused) {
        return failure(platformReply, refused.error).dump();
    } catch (const std::exception& problem) {
        base::logError("%s: %s", path.c_str(), problem.what());
        return failure(platformReply, Refused::unknown).dump();
    }
}

Json GameServer::platform(const Form& form) {
    const std::string user = valueOf(form, "user");
    const std::string sid = accounts_.login(user, valueOf(form, "password"));
    return {{"err", 0}, {"op", platformReply}, {"user", user}, {"sid", sid}, {"channelid", "local"}};
}

Json GameServer::serverRecord() const {
    return {{"serverId", serverId},
            {"gameServerId", serverId},
            {"gameServerName", "Lanternport"},
            {"host", thisComputer},
            {"port", std::to_string(port_)},
            {"socketPort", std::to_string(port_ + 1)},
            {"status", 1},
            {"isNew", 1}};
}

Json GameServer::servers(const Form& form) {
    const std::string& user = accounts_.userOf(valueOf(form, "sid"));
    Json reply = {{"err", 0}, {"op", platformReply}};
    if (form.count("list")) {
        reply["allList"] = {serverId};
        return reply;
    }
    reply["serverList"] = Json::array({serverRecord()});
    if (form.count("my")) {
        const Player& player = accounts_.load(user);
        const Json role = {
            {"name", player.data["account"]["name"]}, {"level", player.level()}, {"iconId", player.portrait()}};
        reply["accountList"] = Json::array({{{"gameServerId", serverId}, {"description", role}}});
    }
    return reply;
}

Json GameServer::notices() {
    const std::string text = base::Files::get().readText("server/notices.json");
    return {{"err", 0}, {"notice", text.empty() ? Json::array() : Json::parse(text)}};
}

// Clients read this answer by text search: the keys keep this order, without blanks.
std::string GameServer::update(const Form& form) {
    std::map<int, std::filesystem::path> packages;
    std::error_code none;
    for (const auto& file : std::filesystem::directory_iterator(options_.updates, none))
        if (file.path().extension() == ".zip") packages[std::atoi(file.path().stem().c_str())] = file.path();
    Json list = Json::array();
    for (const auto& [version, file] : packages) {
        if (version <= std::atoi(valueOf(form, "ver").c_str())) continue;
        list.push_back({{"ver", version},
                        {"res", file.filename().string()},
                        {"size", std::filesystem::file_size(file, none)},
                        {"sha256", sha256OfFile(file)}});
    }
    const std::string path = "http://" + std::string(thisComputer) + ":" + std::to_string(port_) + "/packages/";
    return Json({{"op", 1}, {"err", 0}, {"path", list.empty() ? "" : path}, {"list", list}}).dump();
}

// The game server.

std::string GameServer::game(const std::string& body) {
    std::string text;
    if (body.size() <= packedHeaderSize || !unpackText(std::string_view(body).substr(packedHeaderSize), text))
        return pack(failure(0, Refused::unknown));
    const Json ask = Json::parse(text, nullptr, false);
    const int op = ask.is_object() && ask.contains("op") && ask["op"].is_number() ? ask["op"].get<int>() : 0;
    Json reply;
    try {
        reply = play(ask);
    } catch (const Refused& refused) {
        reply = failure(op, refused.error);
    } catch (const std::exception& problem) {
        base::logError("request %s: %s", qd::opCodeLogName(op).c_str(), problem.what());
        reply = failure(op, Refused::unknown);
    }
    base::log("%s: %d", qd::opCodeLogName(op).c_str(), reply["err"].get<int>());
    return pack(reply);
}

Json GameServer::play(const Json& ask) {
    const int op = ask.at("op");
    if (op == gameLogin) return login(ask.at("passport"));

    const std::string user = ask.at("passportId");
    Player& player = accounts_.check(user, ask.at("sid"));
    try {
        player.passTime();
        if (op == snapshot) {
            Json data = player.data;
            data.update(announcementsAtLogin(player));
            accounts_.save(user);
            data["faceNow"] = player.portrait();
            data["sysTime"] = now();
            return {{"err", 0}, {"op", op}, {"data", data}};
        }
        const Operation* operation = findOperation(op);
        if (!operation) throw Refused{Refused::unknown};
        const Json reply = success(op, ask, operation->answer(player, ask));
        accounts_.save(user);
        return reply;
    } catch (...) {
        accounts_.forget(user);  // half a change is none
        throw;
    }
}

Json GameServer::login(const Json& passport) {
    const std::string user = passport.at("passportId");
    const std::string proof = base::md5(qd::loginSalt + user + std::to_string(passport.at("time").get<int64_t>()));
    std::string key = passport.at("key");
    std::ranges::transform(key, key.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    if (key != proof) throw Refused{Refused::loginAgain};
    const std::string sid = accounts_.enter(user);
    return {{"err", 0}, {"op", gameLogin}, {"svrId", serverId}, {"passport", {{"gId", user}, {"sid", sid}}}};
}
