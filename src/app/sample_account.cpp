#include "app/sample_account.h"

#include "Classes/Template/IpTemplate.h"
#include "Classes/Template/loaders.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "core/Platform.h"
#include "net/NetHandler.h"
#include "net/ServerManager.h"
#include "net/events.h"
#include "net/settings.h"
#include "rules/registration.h"
#include "world/EngineGameWorld.h"

namespace {

void startGame(int port) {
    NetSettings::load();
    LoadAllIpTemplates();
    for (std::string* url : {&ipTemplate.serverUrl, &ipTemplate.loginUrl, &ipTemplate.noticeUrl, &ipTemplate.reportUrl,
                             &ipTemplate.cdkeyUrl})
        url->replace(url->find(":8600"), 5, ":" + std::to_string(port));
    NetHandler::create(ipTemplate);
    qd::registerAllRules();
    qd::EnginePlatform::initializeInstance(1, InitializeGameWorld);
    loadTexts();
}

}  // namespace

bool logInSampleAccount(ManualFrames& frames, int port) {
    startGame(port);
    NetHandler* net = NetHandler::getInstance();
    bool loggedIn = false;
    base::Listeners listeners;
    listeners.add(qd::ev::platformLogin,
                  [net](auto&) { net->login(ServerManager::getInstance()->chosenServer, "", "", "", ""); });
    listeners.add(qd::ev::login, [net](auto&) { net->gameInit(); });
    listeners.add(qd::ev::gameInit, [&loggedIn](auto&) { loggedIn = true; });
    net->platformLogin("Marigold", "sample");
    return frames.passUntil([&loggedIn] { return loggedIn; });
}
