#include "app/workshop/samples/sample_account.h"

#include "Classes/Template/loaders.h"
#include "account/events.h"
#include "core/Platform.h"
#include "engine/engine.h"
#include "net/NetHandler.h"
#include "net/ServerManager.h"
#include "net/events.h"
#include "world/EngineGameWorld.h"

bool logInSampleAccount(ManualFrames& frames, const std::string& name) {
    engine::Director::get().replaceScene(engine::make<engine::Scene>());
    qd::EnginePlatform::initializeInstance(1, InitializeGameWorld);
    loadTexts();
    ServerManager::destroyInstance();  // a sample may have made some up

    NetHandler* net = NetHandler::getInstance();
    bool loggedIn = false;
    base::Listeners listeners;
    listeners.add(qd::ev::platformLogin,
                  [net](auto&) { net->login(ServerManager::getInstance()->chosenServer, "", "", "", ""); });
    listeners.add(qd::ev::login, [net](auto&) { net->gameInit(); });
    listeners.add(qd::ev::gameInit, [&loggedIn](auto&) { loggedIn = true; });
    net->platformLogin(name, "sample");
    return frames.passUntil([&loggedIn] { return loggedIn; });
}
