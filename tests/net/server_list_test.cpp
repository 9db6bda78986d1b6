#include <gmock/gmock.h>

#include "base/files.h"
#include "net/ServerManager.h"

using namespace qd;
using testing::ElementsAre;
using testing::Pair;

namespace {

struct ServerList : testing::Test {
    ServerList() { base::Files::get().setSearchPaths({SOURCE_DIR "/content"}); }
    ~ServerList() override { ServerManager::destroyInstance(); }

    static ServerManager& servers() { return *ServerManager::getInstance(); }
    static Ref<ServerMessage> reply(const char* text) { return MessagePlatformLogin::createFormJson(text); }

    static std::vector<std::pair<int, int>> pagesOf(const char* text) {
        ServerManager::destroyInstance();
        servers().getServerCountCallBack(reply(text));
        std::vector<std::pair<int, int>> pages;
        while (const PageData* page = servers().getPageData(pages.size())) pages.emplace_back(page->first, page->last);
        return pages;
    }
};

TEST_F(ServerList, aPageForEachTenThatHoldsAServer) {
    EXPECT_THAT(pagesOf(R"({"allList":[3,12,25,7]})"), ElementsAre(Pair(1, 10), Pair(11, 20), Pair(21, 30)));
    EXPECT_THAT(pagesOf(R"({"allList":[1,35,40]})"), ElementsAre(Pair(1, 10), Pair(31, 40)));
}

TEST_F(ServerList, theFirstRecordStaysAndOnlyKnownServersCount) {
    servers().getLastServerCallBack(reply(R"({"serverList":[{"serverId":1,"gameServerId":7,"gameServerName":"Old",
        "host":"h","port":"1","status":1,"isNew":0}]})"));
    servers().getMyServerCallBack(reply(R"({"accountList":[{"gameServerId":9,"description":{"name":"Lost","level":1}},
        {"gameServerId":7,"description":{"name":"Mara","level":4}}]})"));
    servers().getNewServerCallBack(reply(R"({"serverList":[
        {"serverId":2,"gameServerId":8,"gameServerName":"New","host":"h","port":"2","status":1,"isNew":1},
        {"serverId":1,"gameServerId":7,"gameServerName":"Renamed","host":"h","port":"1","status":3,"isNew":1}]})"));
    EXPECT_EQ(servers().getChooseServer()->name, "Old");
    EXPECT_THAT(servers().getNewServers(), ElementsAre(8, 7));
    EXPECT_EQ(servers().getAccountCount(), 1u);
    EXPECT_EQ(servers().getAccountByIndex(0)->name, "Mara");
    EXPECT_FALSE(servers().getAccountByIndex(1));

    const std::string text = ServerManager::serverToString(*servers().getServer(7));
    EXPECT_EQ(text, R"({"id":1,"serverId":7,"name":"Old","state":1,"isNew":0,"url":"h","port":"1","socketPort":""})");
    ServerManager::destroyInstance();
    EXPECT_EQ(servers().stringToServer(R"({"serverId":7})"), 0u);
    EXPECT_EQ(servers().stringToServer(text), 7u);
    EXPECT_EQ(servers().getServer(7)->name, "Old");
}

}  // namespace
