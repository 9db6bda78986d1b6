// How the main scene learns what is new, and tells the player: polls, red dots, features that have opened.
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/MainScene/Notice/SystemNoticeUI.h"
#include "Classes/UI/MainScene/main_scene_events.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/OptionManager.h"
#include "account/GameAccount.h"
#include "account/draws/AccountDraws.h"
#include "account/draws/events.h"
#include "account/errands/AccountErrands.h"
#include "account/errands/events.h"
#include "account/events.h"
#include "account/guild/AccountGuild.h"
#include "account/mail/AccountMail.h"
#include "account/mail/events.h"
#include "account/names.h"
#include "account/shops/AccountShops.h"
#include "account/tower/AccountTower.h"
#include "guide/GuideSystemManager.h"

namespace {

// The account raises the event when it is time to ask again; each answer sets its timer anew.
struct Poll {
    qd::Ev<qd::None> due;
    void (*ask)();
};

constexpr Poll polls[] = {
    {qd::ev::frequencyServerVigour, [] { net().getVigour(); }},
    {qd::ev::frequencyServerEnergy, [] { net().getEnergy(); }},
    {qd::ev::frequencyServerMail,
     [] {
         net().getMail(false);
         net().getTasksIsFinished();  // a meal is served at its hour
         if (account().isOpenByFunctionName(qd::FunctionName::guild)) net().getMyGuildInfo(false);
     }},
    {qd::ev::frequencyServerChatMsg, [] { net().getChatMsg(); }},
    {qd::ev::frequencyGetRevolvingLantren, [] { net().getRevolvingLantern(); }},
};

// What an open page shows of a day, asked for as when it was opened. The answer redraws it.
struct DailyPage {
    const char* screen;
    void (*ask)();
};

constexpr DailyPage dailyPages[] = {
    {"ClimbMainUI", [] { net().getClimbInfo(); }},
    {"CompetitionChooseUI", [] { net().getActCompetition(); }},
    {"DailyChooseUI", [] { net().getActExtraInfo(); }},
    {"GuildMainPanelUI", [] { net().getMyGuildInfo(false); }},
    {"MallMainUI", [] { net().getMallShelfInfo(); }},
    {"SignInUI", [] { net().getSignInInfo(); }},
    {"StatisticsUI", [] { net().getStatisticsInfo(); }},
    {"SurvivalChallengeMainUI", [] { net().survialBeforeRequest(); }},
    {"TrialMainUI", [] { net().getElementInstance(); }},
    {"VendorMainUI", [] { net().getVendorInfo(); }},
};

constexpr const char* doorsThatOpenLater[] = {"ActivityChange",    "TowerChange",   "TrialChange",
                                              "PartnerTaskChange", "GuildChange",   "AdventureChange",
                                              "CompetitionChange", "SurvivalChange"};

}  // namespace

// --- Polls ---

void MainScene::initFrequencyServer() {
    for (const Poll& poll : polls) on(poll.due, [&poll] { poll.ask(); });
    on(qd::ev::NewDay, [this] { beginDay(); });
    runAction(call([this] {
        for (const Poll& poll : polls) poll.ask();
        updateLimitActivity(0);
        uiManager->emitAllNeedEvents();
    }));
}

// What the account knows by itself is drawn at once.
void MainScene::beginDay() {
    uiManager->refreshAll();
    showNotice();
    net().getTasksIsFinished();
    updateLimitActivity(0);
    for (const DailyPage& page : dailyPages)
        if (KLWidget* open = uiManager->findNode(page.screen)) open->onceSeen(page.ask);
}

void MainScene::updateLimitActivity(float) { net().getLimitActivityInfo(false); }

void MainScene::clearFrequencyServer() {
    account().cancelUpdateEnergy();
    account().cancelUpdateVigour();
    account().cancelUpdateMail();
    account().cancelUpdateChatMsg();
    account().cancelUpdateRevolvingLantern();
}

// --- Red dots ---

void MainScene::listenToNews() {
    const auto showNoticeOn = [this](auto... changes) { (on(changes, [this] { showNotice(); }), ...); };
    showNoticeOn(qd::ev::UpdateMainMenu, qd::ev::VendorFree, qd::ev::noticeMailEvent, qd::ev::readMailOver,
                 qd::ev::getAttachmentOver, qd::ev::PartnerTaskUpdated, qd::ev::PartnerTaskListUpdate,
                 qd::ev::sweepStageOverEvent, qd::ev::GetMyGuildInfoFinished, qd::ev::GetApplyMemberListFinished,
                 qd::ev::getClimbInfo, qd::ev::climbReceiveReward);
    on(ev::newFunctionOpenEnd, [this] { runAction(call([this] { showNotice(); })); });  // after the guide has heard it
    on(qd::ev::AccountVipLevelChanged, [this] { uiManager->refreshAll(); });  // what it allows stands on many pages
    on(qd::ev::ShopTimeOver, [this](qd::GameShop& shop) {
        if (std::cmp_equal(shop.getTemplate().tmplId, qd::ServerConfigTemplate::getInstance()->randomShopId))
            setEntranceVisible("RandomTraderEntrance", false);
    });
    on(ev::checkFunctionOpen, [this] { checkFunctionOpen(); });
    on(ev::newFunctionOpen, [this](uint32_t& tmplId) {
        if (const auto* feature = qd::getTemplate<qd::FunctionOpenTemplate>(tmplId)) {
            addButtonOfNewFunction(feature->typeName);
        }
        checkFunctionOpen();
    });
}

void MainScene::showNotice() {
    showMenuNotices();
    showTownNotices();
}

void MainScene::showTownNotices() {
    setNotice("EmailChange", account().mail().isGameMailCanOperation(qd::GameMail::anyType));
    setNotice("WeaponChange", account().isGameWeaponCanCompose());
    const GuideSystemManager& guide = *GuideSystemManager::getInstance();
    for (const char* door : doorsThatOpenLater) setNotice(door, guide.isNewPlace(door));
    if (account().errands().getPartnerTaskFinishedNum() != 0) setNotice("PartnerTaskChange", true);
    const bool isGoldWaiting = account().guildId != 0 && account().guild().isCanOperationRewardGold();
    if (isGoldWaiting || account().guild().hasApplicants()) setNotice("GuildChange", true);
    const qd::GameClimbTower* tower = account().tower().getClimbTower();
    if (tower && tower->getState().isCross && !tower->checkCrossDay()) setNotice("TowerChange", true);
    setEntranceVisible("RandomTraderEntrance",
                       account().shops().hasShop(qd::ServerConfigTemplate::getInstance()->randomShopId));
}

// A free draw comes with the clock alone; no event tells.
void MainScene::update(float) {
    setNotice("TimeMachineChange",
              account().draws().isFreeVendor() && account().isOpenByFunctionName(qd::FunctionName::vendor));
}

// --- Announcements ---

// One feature at a time is announced; its panel says when it has been closed. The others simply appear.
void MainScene::checkFunctionOpen() {
    while (uint32_t tmplId = account().getNewFunctionTmplId()) {
        const auto* feature = qd::getTemplate<qd::FunctionOpenTemplate>(tmplId);
        if (!feature) return;
        account().setFunctionStatus(feature->typeName);
        if (feature->isShowFunctionOpenUI) return raise(MsgName::enterFunctionOpenPanelUI, &tmplId);
        addButtonOfNewFunction(feature->typeName);
        if (feature->typeName == qd::FunctionName::signIn) raise(ev::newFunctionOpenSginin);
        raise(ev::newFunctionOpenEnd);
    }
}

// Whoever is new has the guide to listen to, and reads them after a later login: never between two battles.
void MainScene::checkSystemNotice() {
    constexpr int firstReadersLevel = 6;
    if (account().getSystemNotices().empty()) return;
    const bool isReader = account().getLevel() >= firstReadersLevel && OptionManager::getIsShowSystemNotice();
    isReader ? SystemNoticeUI::showSystemNoticeUI() : account().clearSystemNotice();
}
