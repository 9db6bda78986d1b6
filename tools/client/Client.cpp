#include "client/Client.h"

#include <thread>

#include "Classes/Template/IpTemplate.h"
#include "Classes/Template/loaders.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "base/scheduler.h"
#include "core/Platform.h"
#include "engine/system/net.h"
#include "net/NetHandler.h"
#include "net/ServerManager.h"
#include "net/events.h"
#include "rules/automatic/auto_fight.h"
#include "rules/registration.h"
#include "wire/settings.h"
#include "world/EngineGameWorld.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/strategies.h"

using namespace qd;

namespace {

constexpr int frameMs = 16;
constexpr int longestBattleMs = 600'000;
constexpr int quietFrames = 3;  // a reply is booked in one frame, and may cause a request in the next

GameWorld& world() { return *GameWorld::getInstance(); }
bool isAsking() { return engine::HttpClient::get().getOutstanding() > 0; }

IpTemplate endpointsOn(int port) {
    LoadAllIpTemplates();
    IpTemplate endpoints = ipTemplate;
    if (port == 0) return endpoints;
    for (std::string* url : {&endpoints.serverUrl, &endpoints.loginUrl, &endpoints.noticeUrl, &endpoints.reportUrl}) {
        const size_t colon = url->rfind(':');
        url->replace(colon + 1, url->find('/', colon) - colon - 1, std::to_string(port));
    }
    return endpoints;
}

}  // namespace

Client::Client(int port) : clock(base::Clock::get().wallMs()) {
    base::Clock::set(&clock);
    NetSettings::load();
    registerAllRules();
    if (!GameWorld::getInstance()) loadTexts();
    EnginePlatform::initializeInstance(1, InitializeGameWorld);
    NetHandler::create(endpointsOn(port));
    listen();
    listenToTroubles();
}

Client::~Client() {
    leaveStage();
    NetHandler::destroyInstance();
    ServerManager::destroyInstance();
    world().removeAllGameObject();
    world().accountId = 0;
    base::Clock::set(nullptr);
}

void Client::listen() {
    listeners.add(ev::platformLogin, [this](base::Event&) { hasServers = true; });
    listeners.add(ev::login, [](base::Event&) { net().gameInit(); });
    listeners.add(ev::gameInit, [this](base::Event&) {
        hasAccount = true;
        getCurrentGameAccount()->updateEnergy(true);
        getCurrentGameAccount()->updateVigour(true);
    });
    listeners.add(ev::frequencyServerEnergy, [](base::Event&) { net().getEnergy(); });
    listeners.add(ev::frequencyServerVigour, [](base::Event&) { net().getVigour(); });
    listeners.on<StageEndMsg>(ev::stageEnd, [this](StageEndMsg* end) { reward = *end; });
}

void Client::listenToTroubles() {
    listeners.on<std::string>(ev::ShowSysMsg, [this](std::string* text) { complaints.push_back(*text); });
    listeners.add(ev::ShowNoNetwork, [this](base::Event&) { complaints.push_back("The server doesn't answer."); });
    listeners.add(ev::ShowTimeOut, [this](base::Event&) { complaints.push_back("The server is in trouble."); });
    listeners.on<std::string>(ev::ShowNotSaved, [this](std::string* reason) { complaints.push_back(*reason); });
    listeners.add(ev::ExitInstance, [this](base::Event&) { complaints.push_back("The result was refused."); });
}

// Time stands still while the server thinks, so that a run doesn't depend on how fast it is.
void Client::settle() {
    for (int quiet = 0; quiet < quietFrames; ++quiet) {
        for (; isAsking(); quiet = 0) {
            std::this_thread::sleep_for(std::chrono::microseconds(200));
            base::runMainThreadQueue();
        }
        director.step(frameMs);
    }
}

void Client::passTime(double seconds) {
    director.step(int(seconds * 1000));
    settle();
}

bool Client::logIn(const std::string& user, const std::string& password) {
    hasServers = false;
    net().platformLogin(user, password);
    settle();
    return hasServers;
}

bool Client::enterGame() {
    hasAccount = false;
    net().login(ServerManager::getInstance()->chosenServer, world().channelId, "", "", "");
    settle();
    return hasAccount;
}

bool Client::startStage(uint32_t stageId) {
    leaveStage();
    reward.reset();
    const BattleEntranceData battle{.logicName = "OrdinaryBattleEntranceLogic", .stageId = stageId};
    world().setBattleEntranceData(battle);
    Strategies<BattleEntranceLogic>::getInstance().getTemplate(battle.logicName)->enterInstance(battle);
    settle();
    return director.getInstance();
}

bool Client::fight() {
    const GameInstance* battle = director.getInstance();
    if (!battle) return false;
    GameAvatar& avatar = *battle->getAvatar();
    if (!avatar.blackBoard) giveAutomaticFighting(avatar);
    avatar.setAutoFight(true);
    for (int ms = 0; ms < longestBattleMs && !director.isOver(); ms += frameMs) {
        director.step(frameMs);
        if (isAsking()) settle();
    }
    won = battle->getState() == INSTANCE_WON;
    return director.isOver();
}

void Client::leaveStage() {
    if (director.getInstance()) director.close();
}
