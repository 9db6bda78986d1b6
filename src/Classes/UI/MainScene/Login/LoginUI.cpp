#include "Classes/UI/MainScene/Login/LoginUI.h"

#include "Classes/Scene/LoadingSence.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/NetUI.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/KeyRing.h"
#include "Classes/UI/MainScene/Login/ServerUI.h"
#include "Classes/UI/MainScene/Login/events.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "account/events.h"
#include "core/log.h"
#include "guide/GuideSystemManager.h"
#include "net/NetHandler.h"
#include "net/SDKHelper.h"
#include "net/ServerManager.h"
#include "net/events.h"
#include "proto/MessageGameInit.h"
#include "world/GameWorld.h"

namespace {

constexpr int figureSkeleton = 110021;
constexpr float pressedScale = 0.85f;

void report(BugReportStep step) { net().sendBugReport(step); }

PromptUI& ask(Str question, Str yes, Str no, Fn<> onYes, Fn<> onNo) {
    PromptUI* dialog =
        PromptUI::createPromptUI(question, getUIString(yes), getUIString(no), std::move(onYes), std::move(onNo));
    Director::get().getRunningScene()->addChild(dialog);
    return *dialog;
}

// Behind the dialog, whose own layout may be among what is missing.
Node* damagedFilesNote() {
    const Size window = Director::get().getWindowSize();
    Text* note = Text::create(getUIString("UI_LOGIN_BROKEN"), ResourceName::fontWQYWMH, 40, 720);
    note->setPosition(window.width / 2, window.height / 2);
    return note;
}

Node* damagedFilesDialog() {
    PromptUI* dialog =
        PromptUI::createPromptUI(getUIString("UI_LOGIN_BROKEN"), getUIString("UI_TRY_AGAIN"), getUIString("UI_QUIT"),
                                 LoginUI::enterScene, [] { Director::get().end(); });
    dialog->leaveCancelToFingers();
    return dialog;
}

}  // namespace

// --- Building ---

void LoginUI::enterScene() {
    LoginUI* screen = createWithLayout();
    const bool usable = screen && screen->getChild("nodeAccount/imgBg/btnLogin");
    Scene* scene = make<Scene>();
    if (!usable) scene->addChild(damagedFilesNote());
    scene->addChild(usable ? screen : damagedFilesDialog());
    Director::get().replaceScene(scene);
}

LoginUI::~LoginUI() { ServerManager::destroyInstance(); }

void LoginUI::initFields() {
    setScale(2);
    fitTallWindow();
    showAccountName(false);
    showServerControls(false);
    showServer(0, serverNumber, serverName, serverState);
    initSpine();

    tap(changeServer, 1, [this] { openServerList(); });
    tap(logout, pressedScale, [this] { askToLogOut(); });
    enter->setTouchListener([this](Widget*, TouchType type) { touchEnter(type); });
    KeyRing::serve(this, [] { SDKHelper::getInstance()->gameQuit(false); });
    addChild(make<NetUI>());
    listen();
}

void LoginUI::fitTallWindow() {
    const float drawn = 2 * getContentSize().height;
    const float visible = Director::get().getVisibleSize().height;
    if (drawn <= 0 || visible <= drawn) return;
    const float extra = (visible - drawn) / 2;
    const float stretch = visible / drawn;
    const float lift = changeServer->getY() * (stretch - 1);
    background->setY(background->getY() + extra / 2);
    title->setY(title->getY() + extra);
    account->setY(account->getY() * stretch);
    changeServer->setY(changeServer->getY() + lift);
    enter->setY(enter->getY() + lift);
}

void LoginUI::listen() {
    on(ev::showAccountUIEvent, [this] { account->open(); });
    on(ev::accountLoginEvent, [this] { account->logInAsRemembered(); });
    on(ev::platformShowsLogin, [this] { DeviceSDKProAccountLoginUIEvent(); });
    on(ev::accountLoginOutEvent, [this] { accountLoginOutEvent(); });
    on(qd::ev::platformLogin, [this] { platformLogin(); });
    on(ev::selectServer, [this](uint32_t id) { onSelectServer(id); });
    on(ev::gameLoginEvent, [this] { gameLoginEvent(); });
    on(qd::ev::login, [this] { login(); });
    on(qd::ev::gameInit, [this](qd::MessageGameInit& snapshot) { gameInit(snapshot); });
    on(qd::ev::MessageError, [this] { onMessageError(); });
    on(qd::ev::MessageError, [this](qd::ServerMessage&) { account->askAgain(); });
    on(qd::ev::ShowSysMsg, [this] { onMessageError(); });  // all that is heard of a reply that can't be read
}

void LoginUI::onEnter() {
    KLWidget::onEnter();
    OptionManager::readInitValue();
    if (OptionManager::isBackgroundMusicEnabled()) Audio::get().playMusic("music/main.mp3");
    enter->setEnabled(false);
    changeServer->setEnabled(false);
    account->setVisible(false);

    SDKHelper* sdk = SDKHelper::getInstance();
    runAction(sequence(call([sdk] { sdk->initAccountLogin(); }), delay(sdk->getWaitTime()),
                       call([this] { startAccountLogin(); })));
}

// --- The figure ---

void LoginUI::initSpine() {
    figure = createSkeleton(figureSkeleton);
    if (!figure) return;
    SkeletonNode* scenery = createSkeleton(figureSkeleton);
    const Size size = background->getContentSize();
    for (SkeletonNode* node : {scenery, figure}) {
        node->setPosition(size.width / 2, size.height / 2);
        background->addChild(node);
    }
    scenery->setAnimation(0, "stand1", true);
    figure->onComplete = [this](int, int) { onFigureDone(); };
    play(State::idle);
}

void LoginUI::play(State next) {
    state = next;
    const char* animation = next == State::idle ? "stand" : next == State::running ? "enterGame" : "pressButton";
    const bool loops = next == State::idle || next == State::held;
    const bool plays = figure && figure->setAnimation(0, animation, loops);
    if (!plays && !loops) onFigureDone();  // nobody waits for a figure that is missing
}

void LoginUI::onFigureDone() {
    if (state == State::cheering) return play(State::running);
    if (state == State::running) enterMainScene();
}

// --- The platform account ---

void LoginUI::startAccountLogin() {
    SDKHelper::getInstance()->accountLogin();
    showServerControls(!account->isVisible());
    enter->setEnabled(true);
    changeServer->setEnabled(true);
}

void LoginUI::platformLogin() {
    account->setVisible(false);
    account->remember(ServerManager::getInstance()->user);
    showServerControls(true);
    setServerInfo(ServerManager::getInstance()->chosenServer);
    report(BugReportStep::loginScreenLogin);
}

// Both before anything happens: whoever has tapped by mistake only says no.
void LoginUI::askToLogOut() {
    const std::string user = account->getUserName();
    const auto logOut = [] { SDKHelper::getInstance()->accountLoginOut(); };
    const auto forget = whileAlive([this, user, logOut] {
        account->forgetPlayer(user);
        logOut();
    });
    const auto askToForget = [user, logOut, forget] {
        ask(format(getUIString("UI_FORGET_PASSWORD"), {user}), "UI_KEEP", "UI_FORGET", logOut, forget)
            .leaveCancelToFingers();
    };
    ask(format(getUIString("UI_ASK_LOG_OUT"), {user}), "UI_LOG_OUT", "CANCEL", askToForget, {});
}

void LoginUI::accountLoginOutEvent() {
    showServerControls(false);
    showAccountName(false);
    ServerManager::destroyInstance();
    account->forgetName();
    account->open();
}

void LoginUI::DeviceSDKProAccountLoginUIEvent() {
    showsAccountName = false;
    showAccountName(false);
    showServerControls(false);
    account->setVisible(false);
}

// --- The server ---

void LoginUI::openServerList() {
    if (serverList) return;
    serverList = ServerUI::createWithLayout();
    if (!serverList) return SystemMessageUI::showText(getUIString("UI_SCREEN_BROKEN"));
    showServerControls(false);
    const Size visible = Director::get().getVisibleSize();
    serverList->setPosition(visible.width / 4, visible.height / 4);
    addChild(serverList);
}

void LoginUI::onSelectServer(uint32_t serverId) {
    ServerManager::getInstance()->chosenServer = serverId;
    if (serverList) std::exchange(serverList, nullptr)->removeFromParent();
    showServerControls(true);
    setServerInfo(serverId);
}

void LoginUI::setServerInfo(uint32_t serverId) {
    showAccountName(showsAccountName);
    userName->setString(account->getUserName());
    showServer(serverId, serverNumber, serverName, serverState);
}

void LoginUI::showServerControls(bool shown) {
    changeServer->setVisible(shown);
    enter->setVisible(shown);
}

// Logging out too: the account that is on its way would arrive for nobody.
void LoginUI::setServerControlsTouchable(bool touchable) {
    changeServer->setTouchEnabled(touchable);
    enter->setTouchEnabled(touchable);
    logout->setTouchEnabled(touchable);
}

void LoginUI::showAccountName(bool shown) {
    userName->setVisible(shown);
    logout->setVisible(shown);
}

// --- Entering ---

void LoginUI::touchEnter(TouchType type) {
    if (type == TouchType::moved || account->isVisible()) return;
    enter->setScale(type == TouchType::began ? pressedScale : 1);
    if (type == TouchType::ended) return enterChosenServer();
    play(type == TouchType::began ? State::held : State::idle);
}

void LoginUI::enterChosenServer() {
    SDKHelper* sdk = SDKHelper::getInstance();
    if (sdk->isLoggedOut()) return sdk->accountLogin();
    const ServerData* server = ServerManager::getInstance()->getChooseServer();
    if (!server || server->state == ServerManager::closed) return;

    qd::GameWorld* world = qd::GameWorld::getInstance();
    world->serverId = static_cast<uint16_t>(server->serverId);
    world->serverName = server->name;
    world->setVariable("DesignResolutionSizeW", qd::AnyValue(1920.0f));
    world->setVariable("DesignResolutionSizeH", qd::AnyValue(1080.0f));
    qd::DebugLog("Start login to game server");
    sdk->gameLogin();
}

void LoginUI::gameLoginEvent() {
    const SDKHelper* sdk = SDKHelper::getInstance();
    net().login(ServerManager::getInstance()->chosenServer, qd::GameWorld::getInstance()->channelId, sdk->phoneModel,
                sdk->phoneManufacturer, sdk->systemVersion);
    report(BugReportStep::gameLoginSent);
}

void LoginUI::login() {
    setServerControlsTouchable(false);
    qd::GameWorld* world = qd::GameWorld::getInstance();
    if (const ServerData* server = ServerManager::getInstance()->getServer(world->serverId)) {
        world->socketPort = std::atoi(server->socketPort.c_str());
        world->socketUrl = server->url;
    }
    qd::DebugLog("game login succeeded");
    net().gameInit();
    report(BugReportStep::gameLoginAnswered);
}

void LoginUI::gameInit(const qd::MessageGameInit& snapshot) {
    qd::DebugLog("game init succeeded");
    GuideSystemManager* guide = GuideSystemManager::getInstance();
    guide->clear();
    for (const auto& [id, progress] : snapshot.guide)
        guide->initProcess(progress.tmplId, progress.step, progress.index, progress.isComplete);
    hasAccount = true;
    net().getLimitActivityInfo(false);  // its buttons stand in the town from the first
    setServerControlsTouchable(false);
    const Vec2 away{0, -500};
    enter->runAction(moveBy(0.2f, away));
    changeServer->runAction(sequence(moveBy(0.2f, away), call([this] { play(State::cheering); })));
}

void LoginUI::enterMainScene() {
    state = State::none;
    GuideSystemManager* guide = GuideSystemManager::getInstance();
    guide->loadTemplate();
    guide->run();
    qd::GameWorld* world = qd::GameWorld::getInstance();
    if (guide->isPushIntoInstance()) {
        world->reportOnEnter = true;
    } else {
        world->enteredGame = true;
        LoadingSence::enterMainScene(world->accountId);
    }
    report(BugReportStep::lobbyFromLogin);
}

// Once the account is there the buttons have left: a request of the account's own that fails stops nobody.
void LoginUI::onMessageError() {
    if (hasAccount) return;
    setServerControlsTouchable(true);
    play(State::idle);
}
