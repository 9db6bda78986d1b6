#pragma once

#include <map>
#include <string>
#include <vector>

#include "proto/login_messages.h"

struct ServerData {
    uint32_t id = 0;
    uint32_t serverId = 0;  // by which it is stored and chosen
    std::string name;
    uint32_t state = 0;
    uint32_t isNew = 0;
    std::string url, port, socketPort;
};

// A server's state as the screens show it.
struct ServerStateTemplate {
    int tmplId = 0;
    std::string stateName;
    uint8_t R = 0, G = 0, B = 0;
};

// One page of the list: a block of ten ids that holds at least one server.
struct PageData {
    int page = 0;
    int first = 0, last = 0;
};

// What the login server tells about the game servers, the player's roles on them, and which one is chosen.
class ServerManager {
 public:
    static constexpr uint32_t closed = 3;

    static ServerManager* getInstance();
    static void destroyInstance();

    // Replies, in the order in which a login asks. One that failed changes nothing.
    void getServerCountCallBack(const qd::ServerMessage* reply);  // all ids
    void getLastServerCallBack(const qd::ServerMessage* reply);
    void getMyServerCallBack(const qd::ServerMessage* reply);
    void getNewServerCallBack(const qd::ServerMessage* reply);
    void getServerListCallBack(const qd::ServerMessage* reply, int page);  // raises "subList"

    // A server that is known already keeps its first record.
    uint32_t createServer(const ServerData& record);

    const ServerData* getServer(uint32_t serverId) const;
    const std::map<uint32_t, ServerData>& getServers() const { return servers; }
    const ServerData* getLastServer() const { return getServer(lastServer); }
    const ServerData* getChooseServer() const { return getServer(chosenServer); }
    const ServerStateTemplate* getState(int stateId) const;

    // Only roles on servers that are known count.
    const qd::AccountTmp* getAccount(uint32_t serverId) const;
    size_t getAccountCount() const { return getKnownAccounts().size(); }
    const qd::AccountTmp* getAccountByIndex(size_t index) const;

    size_t getServerCount() const { return allServers.size(); }
    const std::vector<uint32_t>& getNewServers() const { return newServers; }
    size_t getPageCount() const { return pages.size(); }
    const PageData* getPageData(size_t page) const;
    bool getPage(int page) const { return received.count(page) > 0; }  // whether its servers have come
    std::vector<uint32_t> getServerList(int page) const;

    static std::string serverToString(const ServerData& server);
    uint32_t stringToServer(const std::string& text);  // 0 when the text describes none

    uint32_t lastServer = 0, chosenServer = 0;  // 0: none
    std::string sid;                            // of the platform login
    std::string user;                           // the name that it let in, as the platform spells it
    int currentPage = 0;

 private:
    ServerManager() { loadServerStateTemplates(); }
    void loadServerStateTemplates();
    std::vector<uint32_t> createServers(const qd::MessagePlatformLogin& reply);
    void chooseFirst(const std::vector<uint32_t>& servers);
    void makePages();
    std::vector<const qd::AccountTmp*> getKnownAccounts() const;

    static inline ServerManager* instance = nullptr;

    std::map<int, ServerStateTemplate> states;
    std::map<uint32_t, ServerData> servers;
    std::vector<uint32_t> newServers;
    std::map<int, std::vector<uint32_t>> received;  // ids by page
    std::vector<qd::AccountTmp> accounts;
    std::vector<PageData> pages;
    std::vector<uint32_t> allServers;
};
