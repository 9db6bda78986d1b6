#include "GameServer.h"

#include <algorithm>
#include <cctype>
#include <filesystem>

#include "HttpDoor.h"
#include "base/files.h"
#include "base/log.h"
#include "base/md5.h"
#include "basics/announcements.h"
#include "frame/Accounts.h"
#include "frame/dice.h"
#include "payments/payments.h"
#include "pier/PierServer.h"
#include "proto/login_messages.h"
#include "proto/op_names.h"
#include "wire.h"
#include "wire/digest.h"
#include "wire/headers.h"

using server::Refused;
using server::require;
using server::valueOf;

namespace {

constexpr const char* thisComputer = "127.0.0.1";
constexpr const char* packagesPath = "/packages/";
constexpr int serverId = 1;

}  // namespace

GameServer::GameServer(Options options) : settings(std::move(options)), folderKey(server::randomSecret()) {
    http = std::make_unique<HttpDoor>(
        [this](const std::string& path, const std::string& body, const HttpDoor::Header& header) {
            return answer(path, body,
                          {header(HeaderName::platformSession), std::atoll(header(HeaderName::requestNumber).c_str()),
                           header(HeaderName::folderKey)});
        },
        [this](const std::string& path) {
            for (const auto& [version, file] : packages())
                if (path == packagesPath + file.filename().string()) return file.string();
            return std::string();
        });
    port = http->bind(thisComputer, settings.port);
    if (port >= 0) try {
            openTown();
        } catch (const Refused&) {  // who asks later may find room on the disk again
        }
}

void GameServer::openTown() {
    if (isOpen) return;
    const std::lock_guard lock(opening);
    if (isOpen) return;
    try {
        town = std::make_unique<server::Town>(settings.players, settings.gifts);
    } catch (const Refused& refused) {
        throw refused.error == Refused::cannotSave ? Refused{Refused::noRoomToOpen} : refused;
    }
    accounts = std::make_unique<server::Accounts>(*town);
    if (settings.isRehearsal) server::seedDice(1);
    pier = std::make_unique<server::PierServer>(*town, *accounts);
    const ServerSign last = ServerSign::ofLast(settings.players);  // games that stayed open know its pier
    const bool isBack = last.port == port && last.pierPort != 0;
    if (pier->bind(thisComputer, isBack ? last.pierPort : port + 1)) pier->start();
    if (sign) showPorts();
    isOpen = true;
}

void GameServer::showPorts() {
    sign.reset();
    sign.emplace(settings.players, ServerSign{port, pier ? pier->getPort() : 0, folderKey});
}

GameServer::~GameServer() { stop(); }

void GameServer::start() {
    if (port < 0) return;
    http->start();
    const std::lock_guard lock(opening);
    showPorts();
}

void GameServer::stop() {
    {
        const std::lock_guard lock(opening);
        sign.reset();  // while the ports are still ours
    }
    http->stop();
    if (pier) pier->stop();
}

std::string GameServer::answer(const std::string& path, const std::string& body, const Headers& headers) {
    if (path == "/game") return server::packReply(game(body, headers));
    const Form form = server::readForm(body);
    if (path == "/update") return update(form);
    const auto work = [&]() -> Json {
        openTown();
        if (path == "/platform") return platform(form, headers);
        if (path == "/servers") return servers(form);
        if (path == "/notice") return notices(headers.platformSid);
        if (path == "/store") return sell(form);
        if (path == "/luck") return loadDice(form);
        return {};  // a report
    };
    return server::replyOf(qd::MessagePlatformLogin::op, work).dump();
}

Json GameServer::platform(const Form& form, const Headers& headers) {
    const bool isAtHome = headers.folderKey == folderKey;
    const std::string sid = accounts->logIn(valueOf(form, "user"), valueOf(form, "password"), isAtHome);
    return {{"user", accounts->userOfPlatformSession(sid)}, {"sid", sid}, {"channelid", "local"}};
}

Json GameServer::serverRecord() const {
    return {{"serverId", serverId},
            {"gameServerId", serverId},
            {"gameServerName", "Lanternport"},
            {"host", thisComputer},
            {"port", std::to_string(port)},
            {"socketPort", std::to_string(pier->getPort())},
            {"status", 1},
            {"isNew", 0}};
}

Json GameServer::servers(const Form& form) {
    const std::string accountId = accounts->accountOfPlatformSession(valueOf(form, "sid"));
    if (form.count("list")) return {{"allList", Json::array({serverId})}};
    Json reply = {{"serverList", Json::array({serverRecord()})}};
    if (!form.count("my")) return reply;
    town->act(accountId, [&](server::Turn& turn) {
        const server::Account& account = turn.me.account;
        const Json role = {{"name", account.name}, {"level", account.level}, {"iconId", account.faceNow}};
        reply["accountList"] = Json::array({{{"gameServerId", serverId}, {"description", role}}});
    });
    return reply;
}

// What has happened to the store comes first.
Json GameServer::notices(const std::string& platformSid) {
    bool isNewcomer = true;
    if (!platformSid.empty())
        town->act(accounts->accountOfPlatformSession(platformSid),
                  [&isNewcomer](server::Turn& turn) { isNewcomer = !server::hasBeenInTown(turn.me); });
    Json list = Json::array();
    const Json mishaps = server::readServerFile("mishaps.json");
    if (const std::string mishap = town->mishap(); mishaps.contains(mishap)) list.push_back(mishaps[mishap]);
    for (const Json& notice : server::readServerFile("notices.json"))
        if (isNewcomer || !notice.value("forNewcomers", false)) list.push_back(notice);
    return {{"notice", list}};
}

std::map<int, std::filesystem::path> GameServer::packages() const {
    std::map<int, std::filesystem::path> found;
    std::error_code none;
    for (const auto& file : std::filesystem::directory_iterator(settings.updates, none))
        if (file.path().extension() == ".zip") found[std::atoi(file.path().stem().c_str())] = file.path();
    return found;
}

// Clients read this answer by text search: the keys keep this order, without blanks.
std::string GameServer::update(const Form& form) {
    nlohmann::ordered_json list = nlohmann::ordered_json::array();
    std::error_code none;
    for (const auto& [version, file] : packages()) {
        if (version <= std::atoi(valueOf(form, "ver").c_str())) continue;
        list.push_back({{"ver", version},
                        {"res", file.filename().string()},
                        {"size", std::filesystem::file_size(file, none)},
                        {"sha256", sha256OfFile(file)}});
    }
    const std::string path = "http://" + std::string(thisComputer) + ":" + std::to_string(port) + packagesPath;
    return nlohmann::ordered_json({{"op", 1}, {"err", 0}, {"path", list.empty() ? "" : path}, {"list", list}}).dump();
}

// The store for play money.
Json GameServer::sell(const Form& form) {
    const std::string accountId = accounts->accountOf(valueOf(form, "user"), valueOf(form, "sid"));
    const int goods = std::atoi(valueOf(form, "goods").c_str());
    town->act(accountId, [goods](server::Turn& turn) { server::sellForPlayMoney(turn, goods); });
    return {};
}

Json GameServer::loadDice(const Form& form) {
    require(settings.isRehearsal, Refused::nonsense);
    server::loadDice(valueOf(form, "is") == "kind");
    return {};
}

// The game server.

Json GameServer::game(const std::string& body, const Headers& headers) {
    const Json request = server::unpackRequest(body);
    const int op = server::opOf(request);
    const Json reply = server::replyOf(op, [&] {
        openTown();
        if (op == qd::MessageLogin::op) return enter(request, headers.platformSid);
        const server::Ask ask(request);
        const std::lock_guard noLoginMeanwhile(*town);
        return town->answer(accounts->accountOf(ask.text("passportId", 100), ask.text("sid", 100)), request,
                            headers.number);
    });
    base::log("%s: %d", qd::opCodeLogName(op).c_str(), reply["err"].get<int>());
    return reply;
}

// Every game knows the salt of the proof: it is the platform's session that shows whose password was given.
Json GameServer::enter(const Json& request, const std::string& platformSid) {
    const server::Ask passport = server::Ask(request).object("passport");
    const std::string user = passport.text("passportId", 100);
    std::string key = passport.text("key", 100);
    std::ranges::transform(key, key.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    const std::string time = std::to_string(passport.bigNumber("time", 0, INT64_MAX));
    require(key == base::md5(qd::loginSalt + user + time), Refused::loginAgain);
    return {{"svrId", serverId}, {"passport", {{"gId", user}, {"sid", accounts->enter(user, platformSid)}}}};
}
