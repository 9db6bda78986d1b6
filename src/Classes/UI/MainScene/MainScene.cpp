#include "Classes/UI/MainScene/MainScene.h"

#include "Classes/Scene/LoadingSence.h"
#include "Classes/Scene/NextScene.h"
#include "Classes/Scene/Town.h"
#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/UI/Dialog/NetUI.h"
#include "Classes/UI/Dialog/quit_dialog.h"
#include "Classes/UI/KeyRing.h"
#include "Classes/UI/MainScene/AccountPanel.h"
#include "Classes/UI/MainScene/Chat/events.h"
#include "Classes/UI/MainScene/Chat/read_messages.h"
#include "Classes/UI/MainScene/Menu/ExpandPanel.h"
#include "Classes/UI/MainScene/ResourceBar/ResourceBarUI.h"
#include "Classes/UI/MainScene/main_scene_events.h"
#include "Classes/UI/MainScene/routes.h"
#include "Classes/UI/MsgName.h"
#include "Classes/UI/Widget/ScrollTextUI.h"
#include "Classes/UI/events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "account/GameAccount.h"
#include "account/chat/AccountChat.h"
#include "account/chat/events.h"
#include "account/events.h"
#include "account/payments/events.h"
#include "account/tower/AccountTower.h"
#include "guide/GuideEvent.h"
#include "net/MessageConvert.h"
#include "net/NetHandler.h"
#include "net/SDKHelper.h"
#include "net/events.h"
#include "proto/ServerMessage.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"

namespace {

constexpr const char* townMusic = "music/main.mp3";
constexpr int aboveTown = 10;

// Unknown to the server, expired, or taken over from elsewhere.
bool isLoginLost(int error) { return error == -10 || error == -11 || error == -12; }

void playMusic() {
    if (!OptionManager::isBackgroundMusicEnabled()) return;
    Audio& audio = Audio::get();
    audio.preloadMusic(townMusic);
    if (audio.isMusicPlaying()) return;
    audio.playMusic(townMusic, true);
    audio.setMusicVolume(0.9f);
}

// But for the sheets that nearly every screen asks for: to read them anew takes longer than all else in its opening.
void dropUnusedPictures() {
    std::vector<Ref<Texture>> kept;
    for (const char* sheet : {"ui/item/item.png", "ui/money/money.png", "ui/button/button.png"})
        kept.emplace_back(Textures::get().find(sheet));
    SpriteFrames::get().removeUnused();
    Textures::get().removeUnused();
}

// From the login until the logout, also during battles: payments arrive at any time.
Listeners& listenersSinceLogin() {
    static auto* only = new Listeners;
    return *only;
}

// Why the last battle could not be settled. It has closed by itself, so the town says it.
std::string refusedEnd;

void noteRefusedEnd(const qd::ServerMessage* reply) {
    if (reply && MessageErrorHandler::isBattleEnd(reply->getOpCode())) refusedEnd = getErrorString(reply->errorCode);
}

void tellRefusedEnd() {
    std::string text = std::exchange(refusedEnd, {});
    if (!text.empty()) raise(qd::ev::ShowSysMsg, &text);
}

void reportFirstArrival() {
    if (!std::exchange(qd::GameWorld::getInstance()->enteredGame, false)) return;
    net().sendBugReport(BugReportStep::lobbyEntered);
}

// What was only lent for a battle is given back.
void returnToOwnHero() {
    account().tower().leaveBattle();
    account().clearGameTemporaryAvatar();
    account().clearGameTemporaryWeapon();
    account().setCurrentGameAvatar(account().getBattleFormation(qd::storyFormation).avatarId);
}

// Not its page leads there: that may close before the answer comes, and as long as a battle waits, no other can begin.
void enterBattle() {
    const qd::GameWorld& world = *qd::GameWorld::getInstance();
    const qd::GameInstance* battle = world.getRunningInstance();
    if (!battle || battle->getInstanceLogicType() == qd::RUN_MATCH) return;  // a match has a loading of its own
    LoadingSence::enterInstance(battle->getStageTemplate()->tmplId, battle->getTemplate()->tmplId, battle->getId(),
                                battle->getAvatar()->getId(), world.getBattleEntranceData().logicName);
    for (const char* passed : {"StageAvatarChooseUI", "StageAvatarProbationChooseUI",
                               "StageAvatarProbationWeaponChooseUI", "StageMessageUI"}) {
        MainSceneUIManager::getInstance()->closeNodeByName(passed);
    }
}

}  // namespace

// --- Building ---

Scene* MainScene::createScene(const SceneConfig& town) {
    MainScene* lobby = make<MainScene>();
    if (!lobby) return nullptr;
    lobby->setName("mainScene");
    lobby->initSceneLayer(town);
    _mainSceneInstance = lobby->scene = make<Scene>();
    _mainSceneInstance->addChild(routing::makeTouchBlocker(0.2f), aboveTown);  // for taps meant for the scene before
    _mainSceneInstance->addChild(lobby);
    return _mainSceneInstance;
}

MainScene::~MainScene() {
    if (_mainSceneInstance != scene) return;                  // the next one stands already
    if (qd::getCurrentGameAccount()) clearFrequencyServer();  // else they have left with it
    _mainSceneInstance = nullptr;
}

bool MainScene::init() {
    if (!KLWidget::init()) return false;
    root = make<Node>();
    root->setContentSize(Director::get().getWindowSize());
    addChild(root, aboveTown);
    uiManager->setRootNode(root);
    addChild(make<NetUI>());

    addHeadsUpLayer();
    addResourceBar();
    addMenu();
    addChatButton();

    listenToScreens();
    listenToLostLogin();
    addRoutes(Router(*this));
    listenToNews();
    listenToRewards();

    initFrequencyServer();
    initOnce();
    ScrollTextUI::setNode(this);
    return true;
}

void MainScene::initSceneLayer(const SceneConfig& config) {
    town = make<Town>(config, qd::GameWorld::getInstance()->functionLimits);
    addChild(town);
    listenToKeys();
    uiManager->setBackdrop({town, headsUp->getParent()});
}

void MainScene::addHeadsUpLayer() {
    const Size window = root->getContentSize();
    headsUp = make<Node>();
    headsUp->setContentSize({window.width / 2, window.height / 2});
    headsUp->setScale(2);
    Node* holder = make<Node>();  // hidden behind a page, whatever the tutorial does with the layer itself
    holder->addChild(headsUp);
    root->addChild(holder);

    accountPanel = newWidget<AccountPanel>();
    accountPanel->setPosition(2.5f, headsUp->getContentSize().height - 121);
    headsUp->addChild(accountPanel);
}

void MainScene::addResourceBar() {
    auto* bar = newWidget<ResourceBarUI>();
    bar->setName("ResourceBarUI");
    bar->setScale(2);
    root->addChild(bar);
    uiManager->setResourceBar(bar);
    uiManager->displayUpResourcebar();
}

void MainScene::addChatButton() {
    auto* line = dynamic_cast<Widget*>(CustomLoader::createNode("csd/MainChat.csb"));
    if (!line) return;
    const auto onChatClick = [this] {
        if (!uiManager->findNode("ChatPanelUI")) raise(MsgName::enterChatPanelUI);
    };
    tap(line, 0.95f, onChatClick);
    headsUp->addChild(line);

    on(qd::ev::ChatGetMsgListFinished, [] {
        recallRead();
        const bool isGreeted = account().chat().getGameChatMsgsCountByType(qd::ChatChannel::guild) > 0;
        if (isGreeted && account().guildId == 0) net().getMyGuildInfo(false);  // which has just let the player in
    });
    const auto showNews = [mark = line->getChild("remind")](float) { mark->setVisible(isChatWaiting()); };
    showNews(0);
    line->schedule("news", showNews, {.interval = 1});
}

void MainScene::initOnce() {
    if (std::exchange(isInitOnce, true)) return;
    SDKHelper::getInstance()->sendPlatformRoleInfo();
    SDKHelper::getInstance()->showWindowManager();
    listenersSinceLogin().add(qd::ev::frequencyServerRechargeMsg, [](Event&) { net().queryPayGoodsInfo(); });
    listenersSinceLogin().on<qd::ServerMessage>(qd::ev::MessageError, noteRefusedEnd);
    listenersSinceLogin().add(qd::ev::QueryMonthInfoEvent, [](Event&) { net().queryMonthInfo(); });
}

// --- What it hears ---

void MainScene::listenToScreens() {
    on(ev::onRuningNodesEmpty, [this] { onRuningNodesEmpty(); });
    on(ev::hideAllInMainSceneUI, [this] { closeAllBehindWhite(); });
    on(ev::voiceSetChanged, playMusic);
    on(qd::ev::EnterInstance, enterBattle);
    on(MsgName::enterMainSceneFromBattle, [] {
        if (getMainScene() != Director::get().getRunningScene()) Director::get().replaceScene(getMainScene());
    });
}

void MainScene::listenToKeys() {
    KeyRing::serve(town, [this] {
        if (uiManager->getRuningNodesCount() == 0) raise(ev::keyBackEvent);
    });
    on(ev::keyBackEvent, [] { SDKHelper::getInstance()->gameQuit(false); });
}

// The server would refuse everything from here on.
void MainScene::listenToLostLogin() {
    on(qd::ev::MessageError, [](qd::ServerMessage& reply) {
        if (isLoginLost(reply.errorCode)) askToLogInAgain(getErrorString(reply.errorCode), loginOut);
    });
}

// --- On the stage ---

void MainScene::onEnter() {
    KLWidget::onEnter();
    log("instance end");
    scheduleUpdate();
    schedule("updateLimitActivity", updateLimitActivity, {.interval = 60});
    uiManager->recoveryOpenWindows();
    if (uiManager->getRuningNodesCount() == 0) layMenu();
    checkFunctionOpen();
    runAction(call(checkSystemNotice));
    runAction(call(tellRefusedEnd));
    showNotice();
    showMainSceneName();
    qd::GameWorld::getInstance()->resumeMessage();  // a battle may have left it paused

    OptionManager::readInitValue();
    playMusic();
    town->jumpToStart();
    reportFirstArrival();
    // "Again" may have been answered as the town loaded.
    if (qd::GameWorld::getInstance()->getRunningInstance()) return enterBattle();
    returnToOwnHero();
}

void MainScene::onEnterTransitionDidFinish() {
    KLWidget::onEnterTransitionDidFinish();
    SkeletonResourceManager::getInstance()->removeUnusedSkeletonResources();
    dropUnusedPictures();
}

void MainScene::onRuningNodesEmpty() {
    ScrollTextUI::clearText();
    layMenu();
    sendLoadCompleteEvent();
    dropUnusedPictures();
    account().tower().leaveBattle();
}

void MainScene::closeAllBehindWhite() {
    uiManager->hideAll();
    ColorLayer* white = ColorLayer::create({255, 255, 255, 255});
    white->runAction(sequence(fadeOut(2.5f), removeSelf()));
    root->addChild(white);
}

// The town and its pages look at the account until they have left the stage.
void MainScene::loginOut() {
    isInitOnce = false;
    refusedEnd.clear();
    listenersSinceLogin().clear();
    MainSceneUIManager::getInstance()->hideAll();
    getMainScene()->getChildByName("mainScene")->removeFromParent();
    Town::leftAt.reset();
    menusFolded = {false, true};
    qd::GameWorld::getInstance()->removeAllGameObject();
    NextScene::login();
}

// --- For others ---

void MainScene::refreashData() { accountPanel->refresh(); }

void MainScene::showMainSceneName() { accountPanel->fadeSceneName(); }

void MainScene::setNotice(Str name, bool visible) { town->setNotice(name, visible); }

void MainScene::setEntranceVisible(Str name, bool visible) { town->setEntranceVisible(name, visible); }

void MainScene::jumpToPercentBothDirection(float x, float y) { town->jumpToPercent(x, y); }

void MainScene::moveLeftAndRightAndMiddle() {
    town->showAround([] { raise(ev::moveLeftAndRightAndMiddleEvent); });
}

Widget* MainScene::getAccountIcon() const { return accountPanel->getPortrait(); }

Node* MainScene::getSignInButton() const { return accountPanel->getActivityButton("signin"); }

void MainScene::guideOpenSettingInfoUI(GuideEvent* step) {
    accountPanel->onTouchAccountIcon(TouchType::ended);
    step->onComplete();
}
