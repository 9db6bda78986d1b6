#include "net/SDKHelper.h"

#include <algorithm>

#include "account/GameAccount.h"
#include "base/log.h"
#include "engine/system/host.h"
#include "engine/system/settings.h"
#include "net/NetHandler.h"
#include "net/host_texts.h"
#include "wire/settings.h"
#include "world/GameWorld.h"

using engine::HostActivity;
using engine::Secrets;
using engine::Settings;

namespace {

constexpr int paid = 11;

std::string chosenType = "GameSDKHelper";

void raise(const char* event) { base::Events::get().dispatch(event); }

// Whether the host has the method. Each call to the host begins here.
bool g_getStaticMethodInfo(host::Method method) {
    base::log("%s", host::JniMethodTable[method].name);
    base::log("%s", host::JniMethodTable[method].signature);
    return HostActivity::get().has(method);
}

void call(host::Method method) {
    if (g_getStaticMethodInfo(method)) HostActivity::get().call(method);
}
void callText(host::Method method, const std::string& text) {
    if (g_getStaticMethodInfo(method)) HostActivity::get().callText(method, text);
}
std::string askText(host::Method method) {
    return g_getStaticMethodInfo(method) ? HostActivity::get().askText(method) : "";
}
bool askFlag(host::Method method) { return g_getStaticMethodInfo(method) && HostActivity::get().askFlag(method); }

// Asks the game server, again and again, whether a payment has arrived.
void pollRecharge(bool anew) {
    if (qd::GameAccount* account = qd::getCurrentGameAccount()) account->updateRecharge(anew);
}

void registerSDKHelpers() {
    auto* helpers = SDKHelperManager::getInstance();
    helpers->addTemplate("GameSDKHelper", std::make_unique<GameSDKHelper>());
    helpers->addTemplate("PlayMoneySDKHelper", std::make_unique<PlayMoneySDKHelper>());
    helpers->addTemplate("GameAndroidSDKHelper", std::make_unique<GameAndroidSDKHelper>());
    helpers->addTemplate("PublisherAndroidSDKHelper", std::make_unique<PublisherAndroidSDKHelper>());
}

SDKHelper* findHelper() {
    registerSDKHelpers();
    if (SDKHelper* chosen = SDKHelperManager::getInstance()->getTemplate(chosenType)) return chosen;
    base::logError("config.json: there is no platform helper \"%s\"", chosenType.c_str());
    return SDKHelperManager::getInstance()->getTemplate("GameSDKHelper");
}

}  // namespace

void SDKHelper::setType(const std::string& name) { chosenType = name; }

SDKHelper* SDKHelper::getInstance() {
    static SDKHelper* const helper = [] {
        SDKHelper* found = findHelper();
        found->machineId = NetSettings::get().machineId;
        found->listenToHost();
        return found;
    }();
    return helper;
}

void SDKHelper::listenToHost() {
    listeners.add("restartGameEvent", [this](base::Event&) { restart(); });
    HostActivity& host = HostActivity::get();
    host.getPhoneInfoCB = [this](auto& model, auto& manufacturer, auto& version, auto& machine) {
        base::log("phoneInfo =%s,=%s", model.c_str(), manufacturer.c_str());
        phoneModel = model;
        phoneManufacturer = manufacturer;
        systemVersion = version;
        machineId = machine;
        init();
    };
    host.onRestartGame = [this] { onRestartGame(); };
    host.payCB = [this](int code) { payCB(code); };
}

void SDKHelper::accountLoginOut() { raise("accountLoginOutEvent"); }
void SDKHelper::gameLogin() { raise("gameLoginEvent"); }
void SDKHelper::pay(const qd::PayGoodsServerData&) { pollRecharge(false); }
void SDKHelper::playVideo() { raise("SDKHelperPlayVideoEvent"); }
void SDKHelper::gameQuit(bool inBattle) {
    if (askToQuit) askToQuit(inBattle);
}

void GameSDKHelper::accountLogin() { raise("accountLoginEvent"); }
void GameSDKHelper::showAccountUI() { raise("showAccountUIEvent"); }

void GameAndroidSDKHelper::restart() { call(host::restartApp); }
void GameAndroidSDKHelper::push() { callText(host::PlatformStartPush, host::pushInfo()); }
void GameAndroidSDKHelper::playVideo() { raise("DeviceSDKHelperPlayVideoEvent"); }

// With the publisher's SDK.

void PublisherAndroidSDKHelper::init() {
    NetHandler::getInstance()->sendBugReport(BugReportStep::sdkReady);
    call(host::PlatformInit);
}

void PublisherAndroidSDKHelper::initAccountLogin() { raise("DeviceSDKProAccountLoginUIEvent"); }
void PublisherAndroidSDKHelper::showAccountCenter() { call(host::PlatformAccountCenter); }
void PublisherAndroidSDKHelper::showWindowManager() {
    if (g_getStaticMethodInfo(host::PlatformShowWindowManager))
        HostActivity::get().callFlag(host::PlatformShowWindowManager, true);
}
void PublisherAndroidSDKHelper::sendPlatformRoleInfo() { callText(host::PlatformRoleInfo, host::roleInfo()); }
void PublisherAndroidSDKHelper::restart() { call(host::restartApp); }
std::string PublisherAndroidSDKHelper::getSDCardInfo() { return askText(host::PlatformGetSDCardInfo); }
std::string PublisherAndroidSDKHelper::getCapacitySize() { return askText(host::PlatformCapacitySize); }
bool PublisherAndroidSDKHelper::isWIFI() { return askFlag(host::PlatformIsWifi); }
void PublisherAndroidSDKHelper::push() { callText(host::PlatformStartPush, host::pushInfo()); }
void PublisherAndroidSDKHelper::playVideo() { raise("DeviceSDKHelperPlayVideoEvent"); }

void PublisherAndroidSDKHelper::pay(const qd::PayGoodsServerData& goods) {
    callText(host::PlatformPay, PayInfo::of(goods).toJson());
    SDKHelper::pay(goods);
}

void PublisherAndroidSDKHelper::payCB(int code) {
    if (code == paid) pollRecharge(true);
}

void PublisherAndroidSDKHelper::platformGameQuit() { call(host::PlatformExitGame); }

void PublisherAndroidSDKHelper::gameQuit(bool inBattle) {
    if (askFlag(host::ISPlatformExitGame))
        platformGameQuit();
    else
        SDKHelper::gameQuit(inBattle);
}

void PublisherAndroidSDKHelper::accountLogin() {
    takeStoredSwitch();
    if (status == switching) return loginToPlatform();
    if (status == loggedOut) showLoginUI();
}

void PublisherAndroidSDKHelper::showLoginUI() {
    call(host::PlatformLogin);
    waiting = true;
    HostActivity::get().loginCB = [this](int code, auto& uid, auto& token, auto& channelId, auto& gameId,
                                         auto& message) { onLogin({code, uid, token, channelId, gameId, message}); };
}

// A login that the game didn't ask for is a change of the account: the game starts anew with it.
void PublisherAndroidSDKHelper::onLogin(const LoginResultCBData& result) {
    NetHandler::getInstance()->sendBugReport(BugReportStep::sdkLogin, result.msg);
    last = result;
    if (result.code != LoginResultCBData::success) {
        status = loggedOut;
    } else if (waiting) {
        status = loggedIn;
        loginToPlatform();
    } else {
        status = switching;
        storeSwitch();
        restart();
    }
    waiting = false;
}

void PublisherAndroidSDKHelper::loginToPlatform() {
    std::string uid = last.uid;
    std::ranges::replace(uid, '-', '^');
    NetHandler::getInstance()->platformLogin(uid, last.channelId, last.gameId, last.token);
}

void PublisherAndroidSDKHelper::storeSwitch() const {
    Settings& settings = Settings::get();
    settings.set("switchUid", last.uid);
    settings.set("switchChannelid", last.channelId);
    settings.set("switchGameid", last.gameId);
    settings.flush();
    Secrets::get().store("switchToken", last.token);
}

void PublisherAndroidSDKHelper::takeStoredSwitch() {
    Settings& settings = Settings::get();
    const std::string uid = settings.getString("switchUid");
    if (uid.empty()) return;
    last.uid = uid;
    last.channelId = settings.getString("switchChannelid");
    last.gameId = settings.getString("switchGameid");
    last.token = Secrets::get().read("switchToken");
    status = switching;
    for (const char* key : {"switchUid", "switchChannelid", "switchGameid"}) settings.set(key, "");
    settings.flush();
    Secrets::get().remove("switchToken");
}
