#include "Classes/UI/MainScene/Menu/ActivityButtonPanel.h"

#include <algorithm>

#include "Classes/UI/MainScene/Bonus/events.h"
#include "Classes/UI/MainScene/Menu/round_button.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/Schedule/events.h"
#include "Classes/UI/MainScene/Task/events.h"
#include "Classes/UI/MainScene/panel_events.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Screen.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/UITools.h"
#include "account/GameAccount.h"
#include "account/bonuses/AccountBonuses.h"
#include "account/bonuses/events.h"
#include "account/events.h"
#include "account/names.h"
#include "account/schedules/AccountSchedules.h"
#include "core/log.h"

using namespace ResourceName;

namespace {

constexpr int buttonsInRow = 6;
constexpr float overlap = 5;
constexpr uint8_t dailyRewardTasks = 3;
constexpr uint32_t growthFund = 1;
constexpr const char* firstPayMark = "firstPayStatusClick";

// The panel only acts while there is one.

// What the player has looked at is remembered on this device, for each account.
bool wasSeen(Str what) { return Settings::get().getBool(account().shortId + "-" + what); }
void markSeen(Str what) { Settings::get().set(account().shortId + "-" + what, true); }

}  // namespace

int ActivityButtonHelper::getButtonIndex(Str name) {
    return indices.try_emplace(name, static_cast<int>(indices.size()) + 1).first->second;
}

struct ActivityButtonPanel::Schedules {
    const char* buttonName;
    const char* normalPicture;
    const char* pressedPicture;
    qd::Ev<qd::None> page;
    const qd::AccountSchedules::Schedules& (qd::AccountSchedules::*listOf)();
    bool (qd::AccountSchedules::*hasRewardOf)() const;

    const qd::AccountSchedules::Schedules& list() const { return (account().schedules().*listOf)(); }
    bool hasReward() const { return (account().schedules().*hasRewardOf)(); }
};

const ActivityButtonPanel::Schedules ActivityButtonPanel::openServer{
    .buttonName = "openServer",
    .normalPicture = pictureMainOpenServer,
    .pressedPicture = pictureMainOpenServer1,
    .page = ev::enterOpenServerUI,
    .listOf = &qd::AccountSchedules::getShowOpenServer,
    .hasRewardOf = &qd::AccountSchedules::canGetOpenServerReward,
};

const ActivityButtonPanel::Schedules ActivityButtonPanel::limitActivity{
    .buttonName = "limitActivity",
    .normalPicture = pictureMainLimitActivity,
    .pressedPicture = pictureMainLimitActivity1,
    .page = ev::enterLimitActivityUI,
    .listOf = &qd::AccountSchedules::getShowLimitActivity,
    .hasRewardOf = &qd::AccountSchedules::canGetLimitActivityReward,
};

// --- The stage ---

void ActivityButtonPanel::onEnter() {
    Node::onEnter();
    initButton();
    listen();
}

void ActivityButtonPanel::onExit() {
    Node::onExit();
    listeners.clear();
}

void ActivityButtonPanel::initButton() {
    createButton("dailyReward", pictureMainDaily, pictureMainDaily1, [] { raise(MsgName::enterDailyReward); });
    updateDailyReward();
    if (account().isOpenByFunctionName(qd::FunctionName::signIn)) addSignIn();
    createButton("recharge", pictureMainRecharge, pictureMainRecharge1, [] { raise(MsgName::enterVipPanelUI); });
    addFirstPay();
    addSchedules(openServer);
    addSchedules(limitActivity);
    addFund();
}

void ActivityButtonPanel::listen() {
    using namespace qd::ev;
    const auto on = [this](std::initializer_list<qd::Ev<qd::None>> events, Fn<> update) {
        for (const auto event : events) {
            listeners.add(event, [update](Event&) { update(); });
        }
    };
    on({FirstPayStatusChanged}, [this] { updateFirstPay(); });
    on({ev::newFunctionOpenSginin}, [this] { addSignIn(); });
    on({SignInStatusChanged}, [this] {
        if (!getChildByName("signin")) qd::DebugLog("SignInStatus ERROOR");
        updateSignIn();
    });
    on({AccountVipLevelChanged}, [this] { updateSignIn(); });
    on({UpdateMainMenu}, [this] { updateDailyReward(); });
    on({OpenServerActivityChanged, OpenServerActivityColsed, OpenServerActivityOpen},
       [this] { updateSchedules(openServer); });
    on({LimitActivityChanged, LimitActivityColsed, LimitActivityOpen}, [this] { updateSchedules(limitActivity); });
    on({AccountLevelUpgrade}, [this] { updateFund(); });
    for (const base::EventName event : {base::EventName(FundRewardGot), base::EventName(FundBoughtStateEx)})
        listeners.add(event, [this](Event&) { updateFund(); });
}

// --- The row ---

Button* ActivityButtonPanel::createButton(Str name, Str normalPicture, Str pressedPicture, Fn<> onClick) {
    removeButton(name);
    Button* button = makeRoundButton(name, normalPicture, pressedPicture, "UI_ACTIVITY_" + name);
    button->setClickListener([onClick = std::move(onClick)](Widget*) { onClick(); });
    UITools::addNotice(button, 0.85f, 0.85f);
    addChild(button);
    buttons[g_act_btn_helper.getButtonIndex(name)] = button;
    relayout();
    return button;
}

void ActivityButtonPanel::removeButton(Str name) {
    Node* button = getChildByName(name);
    if (!button) return;
    buttons.erase(g_act_btn_helper.getButtonIndex(name));
    removeChild(button);
    relayout();
}

void ActivityButtonPanel::relayout() {
    Vec2 place;
    Size before;
    int placed = 0;
    for (const auto& [index, button] : buttons) {
        const Size size = button->getContentSize();
        if (placed == buttonsInRow) {  // a row of their own, as below the sixth stands the gate
            place = {0, place.y - (before.height + size.height) / 2};
            before = {};
        }
        place = {place.x + (before.width + size.width) / 2 - overlap,
                 placed++ < buttonsInRow ? size.height / 2 : place.y};
        button->setPosition(place);
        before = size;
    }
}

void ActivityButtonPanel::showDot(Str buttonName, bool on) {
    if (Node* dot = getChild(buttonName + "/noticeIcon")) dot->setVisible(on);
}

// --- Daily gifts ---

void ActivityButtonPanel::updateDailyReward() {
    showDot("dailyReward", account().isTaskCanOperation(dailyRewardTasks));
}

void ActivityButtonPanel::addSignIn() {
    createButton("signin", pictureMainSign, pictureMainSign1, [] { net().getSignInInfo(); });
    updateSignIn();
}

void ActivityButtonPanel::updateSignIn() {
    const int timesToday = account().getSignInStatus();
    showDot("signin", timesToday == 0 || (timesToday == 1 && account().bonuses().isVipSignIn()));
}

// --- The gift for the first purchase ---

void ActivityButtonPanel::addFirstPay() {
    const uint8_t status = account().getFirstPayStatus();
    if (status == qd::GameAccount::firstPayCollected) return removeButton("firstPay");
    createButton("firstPay", pictureMainFirstPay, pictureMainFirstPay1, [this] { onFirstPayClick(); });
    showDot("firstPay", status != 0 || !wasSeen(firstPayMark));
}

void ActivityButtonPanel::updateFirstPay() {
    if (account().getFirstPayStatus() == qd::GameAccount::firstPayCollected) return removeButton("firstPay");
    if (!getChildByName("firstPay")) qd::DebugLog("FirstPayStatus ERROOR");
    showDot("firstPay", true);
}

void ActivityButtonPanel::onFirstPayClick() {
    raise(ev::enterFirstRechargeUI);
    showDot("firstPay", account().getFirstPayStatus() == qd::GameAccount::firstPayWaiting);
    markSeen(firstPayMark);
}

// --- Activities that last for a time ---

void ActivityButtonPanel::addSchedules(const Schedules& kind) {
    if (kind.list().empty()) return removeButton(kind.buttonName);
    createButton(kind.buttonName, kind.normalPicture, kind.pressedPicture, [this, &kind] { onSchedulesClick(kind); });
    showDot(kind.buttonName, kind.hasReward());
}

void ActivityButtonPanel::updateSchedules(const Schedules& kind) {
    if (kind.list().empty()) return removeButton(kind.buttonName);
    if (!getChildByName(kind.buttonName)) addSchedules(kind);
    const auto isNew = [](const auto& schedule) { return !wasSeen(std::to_string(schedule.scheduleId)); };
    showDot(kind.buttonName, kind.hasReward() || std::ranges::any_of(kind.list(), isNew));
}

void ActivityButtonPanel::onSchedulesClick(const Schedules& kind) {
    net().getLimitActivityInfo(true);
    raise(kind.page);
    for (const auto& schedule : kind.list()) markSeen(std::to_string(schedule.scheduleId));
    showDot(kind.buttonName, kind.hasReward());
}

// --- The fund that pays out as the account grows ---

void ActivityButtonPanel::addFund() {
    const qd::GameFund* fund = account().bonuses().getFundInfo(growthFund);
    if (!fund || fund->isGotAllPrize()) return;
    createButton("fundInvest", pictureMainFund1, pictureMainFund2, [] { net().getFundRewardInfo(growthFund); });
    updateFund();
}

void ActivityButtonPanel::updateFund() {
    const qd::GameFund* fund = account().bonuses().getFundInfo(growthFund);
    if (!fund) return;
    if (fund->isGotAllPrize()) return removeButton("fundInvest");
    showDot("fundInvest", fund->getPrizeAbleNum() != 0);
}
