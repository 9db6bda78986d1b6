#include "net/ServerManager.h"

#include <algorithm>

#include "Classes/Template/Row.h"
#include "base/seek.h"
#include "net/events.h"

using namespace qd;

namespace {

constexpr int pageSize = 10;

// Null unless it is a good reply to one of the questions about servers.
const MessagePlatformLogin* accept(const ServerMessage* reply) {
    return reply && reply->errorCode == 0 ? dynamic_cast<const MessagePlatformLogin*>(reply) : nullptr;
}

ServerData toServerData(const ServerTmp& told) {
    return {uint32_t(told.serverId),
            uint32_t(told.gameServerId),
            told.gameServerName,
            uint32_t(told.status),
            uint32_t(told.isNew),
            told.host,
            told.port,
            told.socketPort};
}

}  // namespace

ServerManager* ServerManager::getInstance() {
    if (!instance) instance = new ServerManager;
    return instance;
}

void ServerManager::destroyInstance() { delete std::exchange(instance, nullptr); }

void ServerManager::loadServerStateTemplates() {
    DataFile file("template/tpl_serverState.json", {.name = "tpl_serverState.json"});
    for (const auto& record : file.records()) {
        if (!file.enter(record)) continue;
        Row row(record, file);
        ServerStateTemplate state;
        row.integer("tmplId", state.tmplId);
        row.integer("R", state.R);
        row.integer("G", state.G);
        row.integer("B", state.B);
        row.text("stateName", state.stateName);
        states[state.tmplId] = state;
    }
}

// Replies.

void ServerManager::getServerCountCallBack(const ServerMessage* reply) {
    const auto* told = accept(reply);
    if (!told) return;
    allServers.insert(allServers.end(), told->allList.begin(), told->allList.end());
    std::ranges::sort(allServers);
    allServers.erase(std::ranges::unique(allServers).begin(), allServers.end());
    makePages();
}

void ServerManager::makePages() {
    pages.clear();
    for (const uint32_t id : allServers) {
        if (id == 0 || (!pages.empty() && int(id) <= pages.back().last)) continue;
        const int first = int(id - 1) / pageSize * pageSize + 1;
        pages.push_back({int(pages.size()), first, first + pageSize - 1});
    }
}

void ServerManager::getLastServerCallBack(const ServerMessage* reply) {
    if (const auto* told = accept(reply)) chooseFirst(createServers(*told));
}

void ServerManager::getMyServerCallBack(const ServerMessage* reply) {
    const auto* told = accept(reply);
    if (!told) return;
    accounts.insert(accounts.end(), told->accountList.begin(), told->accountList.end());
    createServers(*told);
}

void ServerManager::getNewServerCallBack(const ServerMessage* reply) {
    const auto* told = accept(reply);
    if (!told) return;
    const auto created = createServers(*told);
    newServers.insert(newServers.end(), created.begin(), created.end());
    chooseFirst(created);
}

void ServerManager::getServerListCallBack(const ServerMessage* reply, int page) {
    const auto* told = accept(reply);
    if (!told) return;
    received[page] = createServers(*told);
    raise(ev::subList, &page);
}

std::vector<uint32_t> ServerManager::createServers(const MessagePlatformLogin& reply) {
    std::vector<uint32_t> ids;
    for (const ServerTmp& told : reply.serverList) ids.push_back(createServer(toServerData(told)));
    return ids;
}

void ServerManager::chooseFirst(const std::vector<uint32_t>& servers) {
    if (lastServer == 0 && !servers.empty()) lastServer = chosenServer = servers.front();
}

uint32_t ServerManager::createServer(const ServerData& record) {
    servers.try_emplace(record.serverId, record);
    return record.serverId;
}

// Questions.

const ServerData* ServerManager::getServer(uint32_t serverId) const { return base::seek(servers, serverId); }
const ServerStateTemplate* ServerManager::getState(int stateId) const { return base::seek(states, stateId); }

std::vector<const AccountTmp*> ServerManager::getKnownAccounts() const {
    std::vector<const AccountTmp*> known;
    for (const AccountTmp& account : accounts)
        if (getServer(account.gameServerId)) known.push_back(&account);
    return known;
}

const AccountTmp* ServerManager::getAccount(uint32_t serverId) const {
    const auto newest = std::ranges::find(accounts.rbegin(), accounts.rend(), int(serverId), &AccountTmp::gameServerId);
    return newest == accounts.rend() ? nullptr : &*newest;
}

const AccountTmp* ServerManager::getAccountByIndex(size_t index) const {
    const auto known = getKnownAccounts();
    return index < known.size() ? known[index] : nullptr;
}

const PageData* ServerManager::getPageData(size_t page) const { return page < pages.size() ? &pages[page] : nullptr; }

std::vector<uint32_t> ServerManager::getServerList(int page) const {
    const auto* ids = base::seek(received, page);
    return ids ? *ids : std::vector<uint32_t>();
}

// The form in which a server is remembered.

std::string ServerManager::serverToString(const ServerData& server) {
    Body body;
    body.FIELDS(server.id, server.serverId, server.name, server.state, server.isNew, server.url, server.port,
                server.socketPort);
    return body.text();
}

uint32_t ServerManager::stringToServer(const std::string& text) {
    JsonText parsed(text.c_str());
    const In in = parsed.root();
    if (!in.at("socketPort")) return 0;
    ServerData server;
    in.REQUIRED(server.id, server.serverId);
    in.OPTIONAL(server.name);
    in.REQUIRED(server.state, server.isNew);
    in.OPTIONAL(server.url, server.port, server.socketPort);
    return createServer(server);
}
