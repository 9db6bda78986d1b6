#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Account/AccountIconChooseUI.h"
#include "Classes/UI/MainScene/Account/AccountLvlupUI.h"
#include "Classes/UI/MainScene/Account/StatisticsUI.h"
#include "Classes/UI/MainScene/Menu/ActivityButtonPanel.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Menu/SubFunctionPanel.h"
#include "Classes/UI/MainScene/Notice/DescriptionUI.h"
#include "Classes/UI/MainScene/Notice/RevolvingLantrnUI.h"
#include "Classes/UI/MainScene/Notice/SystemNoticeUI.h"
#include "Classes/UI/MainScene/ResourceBar/ResourceBarUI.h"
#include "Classes/UI/MainScene/Setting/SettingTipsUI.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "app/workshop/samples/samples.h"
#include "net/NetHandler.h"
#include "world/GameWorld.h"

namespace {

// As in the game, the screen opens when the server has answered.
void showAfter(void (NetHandler::*request)(), EventName answer, const char* screen) {
    static Listeners waiting;
    waiting.clear();
    waiting.add(answer, [screen](Event&) { showScreen(screen); });
    (net().*request)();
}

void showPortraits() {
    showAfter(&NetHandler::getAccountIconInfo, qd::ev::GetAccountIconListSuccess, "AccountIconChooseUI");
}

void showStatistics() { showAfter(&NetHandler::getStatisticsInfo, qd::ev::GetStatisticsFinished, "StatisticsUI"); }

void showLevelUp() {
    openScreen<AccountLvlupUI>([](AccountLvlupUI& screen) {
        screen.refreashData(67, 87, qd::getCurrentGameAccount()->getLevel() - 1);
        screen.show();
    });
}

void showNewFeature() {
    openScreen<FunctionOpenPanelUI>([](FunctionOpenPanelUI& screen) {
        screen.refreashData(37);
        screen.show();
    });
}

void showDescription() {
    openScreen<DescriptionUI>([](DescriptionUI& screen) {
        screen.setDescription(getUIString("UI_ABOUT_THE_GAME"));
        screen.show();
    });
}

void showActivityButtons() {
    auto* row = make<ActivityButtonPanel>();
    row->setScale(2);
    row->setPosition(Director::get().getWindowSize().width / 3, Director::get().getWindowSize().height / 2);
    MainSceneUIManager::getInstance()->getRootNode()->addChild(row);
}

void showPosters() {
    qd::getCurrentGameAccount()->clearSystemNotice();
    qd::getCurrentGameAccount()->addSystemNotice({.image = "ui/notice/market.png"});
    SystemNoticeUI::showSystemNoticeUI();
}

void showAnnouncement() {
    place<RevolvingLantrnUI>([](auto& strip) { strip.showContent("The market opens an hour earlier tonight."); });
}

}  // namespace

Samples panelSamples() {
    return {
        {"AccountIconChooseUI", showPortraits},
        {"AccountIconRowUI",
         [] { place<AccountIconRowUI>([](auto& row) { row.setFaces({1, 2, 9}, [](uint32_t) {}); }); }},
        {"AccountLvlupUI", showLevelUp},
        {"ActivityButtonPanel", showActivityButtons},
        {"DescriptionUI", showDescription},
        {"FunctionOpenPanelUI", showNewFeature},
        {"ResourceBarUI", [] { place<ResourceBarUI>(); }},
        {"ResourceBarUI.shop", [] { place<ResourceBarUI>([](auto& bar) { bar.showSpecialPanel({4, 2}); }); }},
        {"RevolvingLantrnUI", showAnnouncement, 8},
        {"SettingTipsUI", [] { place<SettingTipsUI>(); }},
        {"StatisticsRowUI", [] { place<StatisticsRowUI>([](auto& row) { row.setLine({.desc = "Stages won"}); }); }},
        {"StatisticsUI", showStatistics},
        {"SubFunctionPanel", [] { place<SubFunctionPanel>(); }},
        {"SystemNoticeUI", showPosters},
    };
}
