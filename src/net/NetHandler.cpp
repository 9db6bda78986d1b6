#include "net/NetHandler.h"

#include "Classes/Template/IpTemplate.h"
#include "account/GameAccount.h"
#include "base/log.h"
#include "base/text.h"
#include "core/log.h"
#include "net/SDKHelper.h"
#include "net/ServerManager.h"
#include "net/events.h"
#include "proto/MessageGameInit.h"
#include "proto/login_messages.h"
#include "world/GameWorld.h"

using namespace qd;

namespace {

constexpr int loginNotices = 2;

template <class M>
Ref<M> makeRequest() {
    auto message = M::create(MessageType::request);
    message->copySessionFields();
    return message;
}

bool isSuccess(const ServerMessage* reply) { return reply && reply->errorCode == 0; }

}  // namespace

void NetHandler::create(const IpTemplate& endpoints) {
    NetHandler& net = *getInstance();
    net.serverUrl = endpoints.serverUrl;
    net.loginUrl = endpoints.loginUrl;
    net.gameUrl = endpoints.gameUrl;
    net.noticeUrl = endpoints.noticeUrl;
    net.reportUrl = endpoints.reportUrl;
}

NetHandler* NetHandler::getInstance() {
    if (!instance) instance = new NetHandler;
    return instance;
}

void NetHandler::destroyInstance() { delete std::exchange(instance, nullptr); }

// The platform account.

void NetHandler::platformLogin(const std::string& user, const std::string& password) {
    http.setUrl(serverUrl);
    base::log("serverUrl : %s", serverUrl.c_str());
    const auto message = makeRequest<MessagePlatformLogin>();
    message->user = user;
    message->password = password;
    message->packed = false;
    http.sendMessage(*message, [this](ServerMessage* reply) { platformLoginCallBack(reply); }, true);
}

void NetHandler::platformLogin(const std::string& user, const std::string& channelId, const std::string& gameId,
                               const std::string& token) {
    http.setUrl(serverUrl);
    base::log("serverUrl : %s", serverUrl.c_str());
    const auto message = makeRequest<MessagePlatformLogin>();
    message->sdkUser = user;
    message->channelId = channelId;
    message->gameId = gameId;
    message->token = token;
    message->packed = false;
    http.sendMessage(*message, [this](ServerMessage* reply) { platformLoginCallBack(reply); }, false);
}

void NetHandler::platformLoginCallBack(ServerMessage* reply) {
    const auto* account = dynamic_cast<MessagePlatformLogin*>(reply);
    if (!isSuccess(account)) return;
    if (auto* world = GameWorld::getInstance()) world->channelId = account->channelId;
    user = account->user;
    sendBugReport(BugReportStep::platformLoggedIn);
    startGetServerList(account->user, account->platformSid);
}

// The notices, then four questions about servers: each answer asks the next.

void NetHandler::startGetServerList(const std::string& user, const std::string& sid) {
    ServerManager::getInstance()->user = user;
    ServerManager::getInstance()->sid = sid;
    getLoginNotice();
}

void NetHandler::getLoginNotice() {
    base::log("getLoginNotice");
    http.setUrl(noticeUrl);
    base::log("noticeUrl : %s", noticeUrl.c_str());
    http.sendMessage(
        "type=" + std::to_string(loginNotices), [this](const char* text) { getNoticeCallBack(text); }, true);
}

void NetHandler::getNoticeCallBack(const char* text) {
    JsonText reply(text);
    int err = -1;
    ev::LoginNotices notices;
    if (reply.root().at("err").to(err) && err == 0)
        for (const In notice : reply.root().items("notice"))
            notices.emplace_back(notice.at("title").text(), notice.at("content").text());
    if (!notices.empty()) raise(ev::ShowLoginNotice, &notices);
    getServerCount();
}

void NetHandler::askLoginServer(auto fill, void (NetHandler::*callback)(ServerMessage*)) {
    const auto message = makeRequest<MessagePlatformLogin>();
    message->platformSid = ServerManager::getInstance()->sid;
    message->packed = false;
    fill(*message);
    http.setUrl(loginUrl);
    http.sendMessage(*message, [this, callback](ServerMessage* reply) { (this->*callback)(reply); }, true);
}

void NetHandler::getServerCount() {
    base::log("getServerCount");
    base::log("loginUrl : %s", loginUrl.c_str());
    askLoginServer([](auto& question) { question.list = "1"; }, &NetHandler::getServerCountCallBack);
}

void NetHandler::getServerCountCallBack(ServerMessage* reply) {
    if (!isSuccess(reply)) return;
    ServerManager::getInstance()->getServerCountCallBack(reply);
    getLastServer();
}

void NetHandler::getLastServer() {
    base::log("getLastServer");
    askLoginServer([](auto&) {}, &NetHandler::getLastServerCallBack);
}

void NetHandler::getLastServerCallBack(ServerMessage* reply) {
    if (!isSuccess(reply)) return;
    ServerManager::getInstance()->getLastServerCallBack(reply);
    getMyServer();
}

void NetHandler::getMyServer() {
    base::log("getMyServer");
    askLoginServer([](auto& question) { question.my = "1"; }, &NetHandler::getMyServerCallBack);
}

void NetHandler::getMyServerCallBack(ServerMessage* reply) {
    if (!isSuccess(reply)) return;
    ServerManager::getInstance()->getMyServerCallBack(reply);
    getNewServer();
}

void NetHandler::getNewServer() {
    base::log("getNewServer");
    askLoginServer([](auto& question) { question.best = "1"; }, &NetHandler::getNewServerCallBack);
}

void NetHandler::getNewServerCallBack(ServerMessage* reply) {
    if (!isSuccess(reply)) return;
    ServerManager::getInstance()->getNewServerCallBack(reply);
    raise(ev::platformLogin);
}

void NetHandler::getServerList(unsigned page) {
    DebugLog("getServerList page = %u", page);
    DebugLog("loginUrl : %s", loginUrl.c_str());
    auto* servers = ServerManager::getInstance();
    servers->currentPage = int(page);
    const PageData* range = servers->getPageData(page);
    askLoginServer(
        [range](auto& question) {
            question.from = range ? range->first : 0;
            question.to = range ? range->last : 0;
        },
        &NetHandler::getServerListCallBack);
}

void NetHandler::getServerListCallBack(ServerMessage* reply) {
    auto* servers = ServerManager::getInstance();
    servers->getServerListCallBack(reply, servers->currentPage);
}

// The game server.

void NetHandler::login(uint32_t serverId, const std::string& spId, const std::string& phoneModel,
                       const std::string& phoneManufacturer, const std::string& systemVersion) {
    const ServerData* server = ServerManager::getInstance()->getServer(serverId);
    if (!server || server->state == ServerManager::closed) return;
    const std::string url = base::format(gameUrl, {server->url, server->port});
    http.setUrl(url);
    DebugLog("gameUrl : %s", url.c_str());
    const auto message = makeRequest<MessageLogin>();
    message->passportId = user;
    message->svrId = server->serverId;
    message->spId = spId;
    message->phoneModel = phoneModel;
    message->phoneManufacturer = phoneManufacturer;
    message->systemVersion = systemVersion;
    message->machineId = SDKHelper::getInstance()->machineId;
    DebugLog("send game login message");
    http.sendMessage(*message, true);
}

void NetHandler::gameInit() {
    const auto message = makeRequest<MessageGameInit>();
    DebugLog("send game init message");
    http.sendMessage(*message, true);
}

void NetHandler::sendBugReport(BugReportStep step, const std::string& message) {
    std::string form = "step=" + std::to_string(int(step));
    const auto add = [&form](const char* key, const std::string& value) { form += key + encodeFormValue(value); };
    add("&machineId=", SDKHelper::getInstance()->machineId);
    add("&user=", user);
    add("&message=", message);
    const auto* world = GameWorld::getInstance();
    if (world && !world->channelId.empty()) add("&sfrom=", world->channelId);
    if (const auto* account = getCurrentGameAccount()) {
        add("&accountId=", account->getStringId());
        add("&level=", std::to_string(account->getLevel()));
    }
    base::log("reportUrl : %s", reportUrl.c_str());
    http.sendMessageNoCallBack(form, reportUrl);
}
