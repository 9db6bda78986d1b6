#include "app/AppDelegate.h"

#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "Classes/Scene/Config.h"
#include "Classes/Scene/LoadingSence.h"
#include "Classes/Scene/StartSence.h"
#include "Classes/Scene/UpgradeManager.h"
#include "Classes/Template/IpTemplate.h"
#include "Classes/Template/UpgradeTemplate.h"
#include "Classes/UI/Dialog/NetUI.h"
#include "Classes/UI/Dialog/quit_dialog.h"
#include "Classes/UI/MainScene/Login/LoginUI.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/sounds.h"
#include "Classes/Utils/EventHandleManager.h"
#include "app/screens.h"
#include "core/Platform.h"
#include "core/clock.h"
#include "net/NetHandler.h"
#include "net/SDKHelper.h"
#include "rules/modes/battle_course.h"
#include "rules/registration.h"
#include "wire/settings.h"
#include "world/EngineGameWorld.h"
#include "world/strategies.h"

namespace {

constexpr Size designSize{1920, 1080};
constexpr int updateTimeoutSeconds = 30;

// These systems draw compressed pictures wrongly.
bool needsPlainTextures(const std::string& systemVersion) {
    return systemVersion.starts_with("4.0") || systemVersion.starts_with("4.1");
}

void prepareWindow() {
    Director& director = Director::get();
    const Config& config = *Config::getInstance();
    if (!director.hasWindow()) {
        director.createWindow("My Game", config.screenWidth * config.designScale,
                              config.screenHeight * config.designScale);
    }
    director.setDesignSize(designSize);
    Widget::leastTouchArea = 2 * 48;
    director.setFrameInterval(1.0 / 60);
}

void makeWorld() { qd::EnginePlatform::initializeInstance(1, InitializeGameWorld); }
void returnToTown() { LoadingSence::enterMainScene(qd::GameWorld::getInstance()->accountId); }

}  // namespace

void connectScenes() {
    UpgradeManager::makeWorld = makeWorld;
    NextScene::login = LoginUI::enterScene;
    NextScene::lobby = MainScene::createScene;
    NextScene::battle = BattleFieldScene::createScene;
    NetUI::returnMainScene = returnToTown;
    SDKHelper::askToQuit = askToQuit;
}

bool AppDelegate::onLaunch() {
    if (!NetSettings::load()) logError("net.json is missing or incomplete: no game server will understand this game");
    SDKHelper::setType(Config::getInstance()->sdkType);
    Director::get().options["forceNoETC"] = needsPlainTextures(SDKHelper::getInstance()->systemVersion);
    prepareWindow();

    connect();
    net().sendBugReport(BugReportStep::launch);
    EventHandleManager::getInstance()->startEventHandle();

    qd::registerAllRules();
    registerScreens();
    connectScenes();
    connectSounds();
    NextScene::update = [this] {
        const upgradeTemplate carried = LoadAllUpgradeTemplates();
        Director::get().replaceScene(UpgradeManager::scene(address(carried.url), carried.key, carried.version,
                                                           carried.resVersion, "0", updateTimeoutSeconds));
    };
    Director::get().replaceScene(make<StartSence>());
    return true;
}

void AppDelegate::connect() const {
    LoadAllIpTemplates();
    IpTemplate& table = ipTemplate;  // the game server's own address comes with the list of servers
    for (std::string* url :
         {&table.serverUrl, &table.loginUrl, &table.noticeUrl, &table.reportUrl, &table.cdkeyUrl, &table.storeUrl}) {
        *url = address(*url);
    }
    NetHandler::create(table);
}

std::string AppDelegate::address(const std::string& url) const {
    const size_t host = url.find("//");
    if (localPort == 0 || host == std::string::npos) return url;
    const size_t path = std::min(url.find('/', host + 2), url.size());
    return "http://127.0.0.1:" + std::to_string(localPort) + url.substr(path);
}

void AppDelegate::onBackground() {
    if (BattleFieldScene* battle = BattleFieldScene::getRuningInstance()) battle->standstill().pauseIfFighting();
    Director::get().stopLoop();
    qd::SetRecordTime(qd::GetCurrentTime());
}

void AppDelegate::onForeground() {
    Director::get().startLoop();
    qd::SetRecordTime(qd::GetCurrentTime() - qd::GetRecordTime());
    if (qd::GameWorld::getInstance() && qd::getCurrentGameAccount()) net().getEnergy();
}

void AppDelegate::onEnd() {
    if (!qd::GameWorld::getInstance() || !qd::getCurrentGameAccount()) return;
    net().reSendMessage();
    BattleFieldScene* battle = BattleFieldScene::getRuningInstance();
    if (battle && battle->getGameInstance() && qd::kindOfBattle().endsWithReport())
        battle->ending().sendNetStageEnd(false, -1, false);  // as when its time is up
}
