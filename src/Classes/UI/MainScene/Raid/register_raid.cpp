/*
 * Ties the raid screens to the rest of the program: each class is registered with its layout under
 * a name, and each raid event is routed to a screen or to a function here. An event about a stage
 * either opens the boss's screen or, if that is open already, brings it the answer to a claim. The
 * result of a battle takes another way, through a function handed to the battle's screens.
 */
#include "Classes/Scene/Battle/BattleScreens.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Raid/GuildRewardItemsUI.h"
#include "Classes/UI/MainScene/Raid/GuildStageChooseUI.h"
#include "Classes/UI/MainScene/Raid/GuildStageDamageListUI.h"
#include "Classes/UI/MainScene/Raid/GuildStageInfoUI.h"
#include "Classes/UI/MainScene/Raid/events.h"
#include "Classes/UI/MainScene/Raid/raid.h"
#include "Classes/UI/MainScene/Router.h"

namespace {

// A player without a guild gets a message instead of the chapters.
void enterGuildRaids() {
    if (!raid::guild()) return SystemMessageUI::showText(getUIString("STR_NEED_GUILD"));
    showScreen("GuildStageChooseUI");
}

// The callback captures the stage by value, so it has its own copy whenever openScreen runs it.
void prepareStage(const qd::GameGuildStage& stage) {
    openScreen<GuildStageInfoUI>([stage](GuildStageInfoUI& screen) {
        screen.show();
        screen.initWithGuildStage(stage);
    });
}

// One event serves two purposes, told apart by whether the screen is open. When it isn't, the cast
// of null gives null and the stage opens a new screen; PrepareGuildStage skips this test.
void showStage(const qd::GameGuildStage& stage) {
    auto* open = dynamic_cast<GuildStageInfoUI*>(MainSceneUIManager::getInstance()->findNode("GuildStageInfoUI"));
    open ? open->onClaimed(stage) : prepareStage(stage);
}

// The screen becomes a child of the battle's hud, with its corner at the hud's origin and an order
// high enough to cover the other children.
void showRaidResult(Node& hud, const qd::MessageEndGuildStage& end) {
    constexpr int aboveTheHud = 10000;
    auto* screen = newWidget<GuildStageEndUI>();
    screen->initWithBattleData(end);
    screen->setAnchorPoint({0, 0});
    screen->setPosition(0, 0);
    hud.addChild(screen, aboveTheHud);
}

}  // namespace

// The names are keys: showScreen and the open calls in routeRaid use the same strings, so a name
// must change in all these places together.
void registerRaidScreens() {
    registerScreen<GuildChapterItem>("GuildChapterItem", "csd/guild/chapterItem.csb");
    registerScreen<GuildMemberListUI>("GuildMemberListUI", "csd/guild/raidRootAllocationList.csb");
    registerScreen<GuildOpenChapterConfirmUI>("GuildOpenChapterConfirmUI", "csd/guild/raidRenewConfirm.csb");
    registerScreen<GuildRewardApplicantItem>("GuildRewardApplicantItem", "csd/guild/raidRootQueueItem.csb");
    registerScreen<GuildRewardApplicantsUI>("GuildRewardApplicantsUI", "csd/guild/raidRootQueue.csb");
    registerScreen<GuildRewardDistributeUI>("GuildRewardDistributeUI", "csd/guild/raidRootManagerHouse.csb");
    registerScreen<GuildRewardItemsUI>("GuildRewardItemsUI", "csd/guild/raidRootHouse.csb");
    registerScreen<GuildRewardUIItem>("GuildRewardUIItem", "csd/guild/raidRootItem.csb");
    registerScreen<GuildStageChooseUI>("GuildStageChooseUI", "csd/guild/raidPopup.csb");
    registerScreen<GuildStageDamageItem>("GuildStageDamageItem", "csd/guild/raidDamageItem.csb");
    registerScreen<GuildStageDamageListUI>("GuildStageDamageListUI", "csd/guild/raidDamageRank.csb");
    registerScreen<GuildStageEndUI>("GuildStageEndUI", "csd/guild/raidStageEnd.csb");
    registerScreen<GuildStageInfoUI>("GuildStageInfoUI", "csd/guild/raidStageInfo.csb");
    registerScreen<GuildStageItem>("GuildStageItem", "csd/guild/stageNode.csb");
    registerScreen<GuildStageRuleTipsUI>("GuildStageRuleTipsUI", "csd/guild/raidTips.csb");
    BattleScreens::raidResult = showRaidResult;
}

// Where open gets a member function, that function tells both which screen to open and what takes
// the event's value, so its parameter must fit the event's type, as BootyQueue does for the
// applicants.
void routeRaid(Router on) {
    on(MsgName::enterGuildStageChooseUI).run(enterGuildRaids);
    on(MsgName::enterGuildStageInfoUI).run(showStage);
    on(ev::PrepareGuildStage).run(prepareStage);
    on(MsgName::enterGuildStageRuleTipsUI).open("GuildStageRuleTipsUI");
    on(MsgName::enterGuildStageDamageListUI).open(&GuildStageDamageListUI::initWithChapter);
    on(MsgName::enterGuildOpenChapterConfirmUI).open(&GuildOpenChapterConfirmUI::setData);
    on(MsgName::enterGuildRewardItemsUI).open(&GuildRewardItemsUI::initWithChapter);
    on(MsgName::enterGuildRewardApplicantsUI).open(&GuildRewardApplicantsUI::initWithItem);
    on(MsgName::enterGuildRewardDistributeUI).open("GuildRewardDistributeUI");
    on(MsgName::enterGuildMemberListUI).open(&GuildMemberListUI::setItem);
}
