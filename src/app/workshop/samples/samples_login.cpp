#include "Classes/Scene/UpgradeUI.h"
#include "Classes/UI/MainScene/Login/LoginUI.h"
#include "Classes/UI/MainScene/Login/ServerUI.h"
#include "app/workshop/Tour.h"
#include "app/workshop/samples/samples.h"
#include "net/ServerManager.h"
#include "net/events.h"

namespace {

constexpr std::array harbourNames = {"Lanternport", "Gull Rock",    "Old Mole",  "Herring Bay",
                                     "Fog End",     "Tar Wharf",    "Saltmarsh", "Crab Sound",
                                     "Low Water",   "Anchor Point", "Far Light", "Eel Creek"};

// The local server is only one; a list is worth looking at with more.
void tellOfManyServers() {
    const auto reply = qd::MessagePlatformLogin::create(qd::MessageType::request);
    for (int id = 1; const char* name : harbourNames) {
        reply->allList.push_back(id);
        reply->serverList.push_back({.serverId = id,
                                     .gameServerId = id,
                                     .gameServerName = name,
                                     .status = id == 5 ? 3 : 1 + id % 3 / 2,
                                     .isNew = id > 9});
        ++id;
    }
    reply->accountList = {{1, "Marigold", 24, 1}, {2, "Pip", 9, 2}, {4, "Old Salt", 41, 3}, {11, "Wren", 2, 5}};
    ServerManager::destroyInstance();
    ServerManager* servers = ServerManager::getInstance();
    servers->getServerCountCallBack(reply);
    servers->getLastServerCallBack(reply);
    servers->getMyServerCallBack(reply);
    servers->getServerListCallBack(reply, 0);
}

template <class T>
T* addToScene() {
    T* screen = newWidget<T>();
    Director::get().getRunningScene()->addChild(screen);
    return screen;
}

void showUpdate() {
    auto* screen = addToScene<UpgradeUI>();
    screen->setCurInfo("100");
    screen->setNewInfo("102");
    screen->showDownload("101", 2'400'000);
    screen->showProgress(62, 2'400'000, 1'488'000);
}

void showChosenServer() {
    addToScene<LoginUI>()->runAction(
        sequence(delay(0.5f), call(tellOfManyServers), call([] { raise(qd::ev::platformLogin); })));
}

void showServers() {
    tellOfManyServers();
    place<ServerUI>();
}

void showPageOfServers() {
    showServers();
    const Vec2 entry = Tour::find("1 to 10")->toWorld({});
    for (const TouchType type : {TouchType::began, TouchType::ended}) Input::get().touch(type, entry);
}

// The small widgets, each with the server of that number.
template <class T>
void showWithServer() {
    tellOfManyServers();
    place<T>([](T& widget) { widget.setData(1); });
}

void showRowOfRoles() {
    tellOfManyServers();
    place<AccountRowUI>([](AccountRowUI& row) { row.setData({2, 4, 11}); });
}

}  // namespace

Samples loginSamples() {
    return {
        {"AccountHeadUI", showWithServer<AccountHeadUI>},
        {"AccountRowUI", showRowOfRoles},
        {"AccountUI", [] { place<AccountUI>(); }},
        {"LoginUI", [] { addToScene<LoginUI>(); }},
        {"LoginUI.server", showChosenServer},
        {"ServerInfoUI", showWithServer<ServerInfoUI>},
        {"ServerItemUI", [] { place<ServerItemUI>([](auto& entry) { entry.setHeading("STR_RECOMMEND"); }); }},
        {"ServerUI", showServers},
        {"ServerUI.page", showPageOfServers},
        {"UpgradeUI", showUpdate},
    };
}
