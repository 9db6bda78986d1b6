#include "Classes/UI/MainScene/routes.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Account/AccountLvlupUI.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Notice/DescriptionUI.h"
#include "Classes/UI/MainScene/Partner/NewPartnerUI.h"
#include "Classes/UI/MainScene/Stage/register_stages.h"
#include "Classes/UI/MainScene/main_scene_events.h"
#include "Classes/UI/MsgName.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "net/NetHandler.h"
#include "world/GameWorld.h"

namespace {

namespace FunctionName = qd::FunctionName;

MainSceneUIManager& screens() { return *MainSceneUIManager::getInstance(); }
void dispatch(const char* event) { Events::get().dispatch(event); }

// --- Account and settings ---

void showLevelUp(AccountLvlupUI& screen, const qd::LevelUp& before) {
    screens().hide(&screen);  // a second rise springs open anew
    screen.refreashData(before.energy, before.energyAfter, before.level);
}

bool announceFeature(FunctionOpenPanelUI& panel, uint32_t tmplId) {
    if (tmplId != 0) panel.refreashData(tmplId);
    return tmplId != 0;
}

void routeAccount(Router on) {
    on(MsgName::showSettingInfoUI).alone().open("SettingInfoUI");
    on(MsgName::showSettingUI).alone().open("SettingUI");
    on(qd::ev::EventAccountLvlupUI).open<AccountLvlupUI>(showLevelUp);
    on("GetAccountIconListSuccess").atOnce().open("AccountIconChooseUI");
    on(ev::enterFunctionOpenPanelUI).atOnce().open<FunctionOpenPanelUI>(announceFeature);
    on(ev::enterDescriptionUI).open(&DescriptionUI::setDescription);
    on(MsgName::enterContentTipsUI).atOnce().open("ContentTipsUI");
    on(MsgName::clickReturnButton).run([] { screens().hideOutermostLayer(); });
}

// --- Heroes, partners and what they carry ---

void offerRoomForChips() {
    const auto smelt = [] { dispatch("EnterChipSmeltUI"); };
    const auto expand = [] {
        int chips = 2;
        Events::get().dispatch(MsgName::enterBagPage, &chips);
        dispatch("SwitchShowTypeChip");
    };
    PromptUI::showWithCallback(getUIString("STR_BAG_EXPAND_DESC"), getUIString("STR_SMELT"), getUIString("STR_EXPAND"),
                               smelt, expand);
}

void routeFighters(Router on) {
    on(MsgName::enterAvatarWeaponPage).open("AvatarPanelUI");
    on(MsgName::enterWeaponInfoPage).open("WeaponUI");
    on("EventEquipEntrancePage").open("WeaponLibraryUI");
    on("ShowEquipDetailPropPanel").open("AvatarUpgradeUI");
    on(MsgName::enterItemMedicineUsePage).open("ItemMedicineUsePageUI");
    on("TryoutAvatar").open("StageAvatarProbationChooseUI");
    on("TryoutWeapon").open("StageAvatarProbationWeaponChooseUI");
    on("partnerWeaponOperation").open("PartnerWeaponUI");
    on("EnterPartnerBookUI").open("PartnerBookUI");
    on("EnterAvatarBookUI").open("PartnerBookUI");
    on(ev::partnerBookUI).open("PartnerBookUI");
    on(qd::ev::CreatePartnerOrAvatar).open<NewPartnerUI>([](NewPartnerUI& card, qd::IdInt& joined) {
        card.setData(joined.id, joined.value);
    });
    on(MsgName::enterCollectPage).open("CollectUI");

    on(qd::ev::AvatarClothesUnlock).run([](qd::IdInt& place) { net().avatarClothesUnlock(place.id, place.value); });
    on(qd::ev::PartnerEquipUnlock).run([](qd::IdInt& place) { net().partnerEquipUnlock(place.id, place.value); });

    on(MsgName::enterChipPanel).atOnce().open("ChipPanel");
    on(MsgName::enterEquipChangePage).open("EquipChangePageUI");
    on(MsgName::enterAvatarChooseUI).atOnce().open("AvatarChooseUI");
    on("EnterChipSmeltUI").needs(FunctionName::chip).open("ChipSmeltUI");
    on(qd::ev::CheckChipCapacity).run(offerRoomForChips);
}

// --- Items, shops and purchases ---

void offerRecharge() {
    PromptUI::showWithEventName(getUIString("STR_SUPERMONEY_NO_ENOUGH_TIPS"), getUIString("STR_RECHARGE"),
                                getUIString("STR_CLOSE"), MsgName::enterVipPanelUI, "");
}

void routeItems(Router on) {
    on(MsgName::enterBagPage).open("BagPageUI");
    on(MsgName::showExpUseleseUI).open("ExpUselessUI");
    on(MsgName::showItemUsePanel).atOnce().open("ItemUsePanel");
    on(MsgName::showItemDetailsUI).atOnce().open("ItemDetailsUI");
    on("ApproachOfAchievingAndDescription").open("AchievingAndDescUI");
    on(MsgName::enterAutoSellItemUI).atOnce().open("AutoSellItemsUI");
    on("EventEmailEntrancePage").open("MailBoxUI");
}

void routeShops(Router on) {
    on("EventTraderEntrancePage").skipTo("ShopGoodsRefreshed");
    on("EventRandomTraderEntrancePage").skipTo("ShopGoodsRefreshed");
    on("ShopGoodsRefreshed").open("ShopWindowUI");
    on(MsgName::appearRandomShop).open("RandomShopNoticeUI");
    on(MsgName::enterPurchaseConfirmUI).open("PurchaseConfirmUI");
    on("MallShelfListUpdated").open("MallMainUI");

    on("EventTimeMachineEntrancePage").needs(FunctionName::vendor).skipTo("VendorInfoSuccess");
    on("VendorInfoSuccess").open("VendorMainUI");

    on("EnterBuyGoldPage").comesLater();

    on("SuperMoneyNotEnough").run(offerRecharge);
    on("EventVipPanelUI").skipTo("showPayGoodsUIEvent");
    on(MsgName::enterVipPanelUI).skipTo("showPayGoodsUIEvent");
    on("showPayGoodsUIEvent").open("VipPanelUI");
}

// --- Ways into battle ---

void closeTrials() {
    screens().hideNodeByName("TrialMainUI");
    screens().hideNodeByName("TrialDifficultUI");
}

void enterOpenedAdventure() {
    screens().hideOutermostLayer();
    dispatch(MsgName::enterAdventureMonsterChoosePageUI);
}

void routeChallenges(Router on) {
    on("EventHomeBaseEntrancePage").needs(FunctionName::elementInstance).skipTo("getElement");
    on("getElement").open("TrialMainUI");
    on("hideTrial").run(closeTrials);

    on("EventTimeClimbEntrancePage").needs(FunctionName::climbTower).skipTo("getClimbInfo");
    on("getClimbInfo").open("ClimbMainUI");

    on("EventExploreModelPage").needs(FunctionName::adventure).skipTo("GetAdventureInfoSuccess");
    on("GetAdventureInfoSuccess").atOnce().open("AdventurePageUI");
    on(MsgName::enterAdventureDifficultyPageUI).open("AdventureDifficultyPageUI");
    on("OpenAdventureSuccess").run(enterOpenedAdventure);
    on(MsgName::enterAdventureMonsterChoosePageUI).open("AdventureMonsterChoosePageUI");
    on(MsgName::enterAdventureBossPageUI).open("AdventureBossPageUI");
    on(MsgName::showAdventureSuccessUI).open("AdventureSuccessUI");
    on("RequestCloseAdventure").comesLater();

    on(MsgName::enterArenaEntrancePage).needs(FunctionName::survival).skipTo("SurvivalBeforeRequestEvent");
    on("SurvivalBeforeRequestEvent").open("SurvivalChallengeMainUI");
    on("showSurvivalChallengeMatchUI").atOnce().open("SurvivalChallengeMatchUI");
    on("socketSendHeaderCBConnectEvent").run([] {
        raise(qd::ev::HideNetWait);
        dispatch("showSurvivalChallengeMatchUI");
    });
}

// --- Tasks, activities and rankings ---

void routeTasks(Router on) {
    on(MsgName::enterTaskPage).open("TaskPanelUI");
    on(MsgName::enterActivityPage).open("TaskPanelUI");
    on(MsgName::enterDailyReward).open("TaskPanelUI");

    on(MsgName::enterPartnerTaskMainUI).needs(FunctionName::partnerTask).skipTo("PartnerTaskListUpdate");
    on("PartnerTaskListUpdate").open("PartnerTaskMainUI");

    on("RefreashSignInInfo").open("SignInUI");
    on("RefreashSignInRewardInfo").atOnce().open("SignInRewardUI");
    on("EnterSignInHintUI").open("SignInHintUI");
}

void routeActivities(Router on) {
    on(MsgName::enterCommonActivityPage).comesLater();
    on(MsgName::enterCompetitionActivityPage).needs(FunctionName::competition).comesLater();
    on("showActCompetitionInfo").open("ActivityCompetitionUI");
    on("EventCompetitionRankEntrancePage").open("CompetitionRankUI");
    on("EventCompetitionRankRewardUIPage").open("CompetitionRankRewardUI");
    on("EventRankingListEntrancePage").open("RankMainUI");

    on("FundRewardInfoEx").open("GrowthFundUI");
    on("EnterFirstRechargeUI").open("FirstRechargeUI");
    on("EnterOpenServerUI").open("LimitActivityUI");
    on("EnterLimitActivityUI").open("LimitActivityUI");
    on(MsgName::enterExchangeItemsUI).open("ExchangeItemsUI");
    on(MsgName::enterScoreActivityRankUI).skipTo("GetLimitActivityGetRankFinished");
    on("GetLimitActivityGetRankFinished").open("ScoreActivityRankUI");
    on("GetCrossServersRankFinished").open("ScoreActivityRankUI");
}

// --- Other players ---

bool isInGuild() {
    const qd::GameAccount* account = qd::getCurrentGameAccount();
    return account && account->guildId != 0;
}

void enterGuildHall() { dispatch(isInGuild() ? MsgName::enterGuildMainPanelUI : MsgName::enterJoinGuildPanelUI); }

void enterGuildRaids() {
    if (!isInGuild()) return SystemMessageUI::showText(getUIString("STR_NEED_GUILD"));
    showScreen("GuildStageChooseUI");
}

void routeGuild(Router on) {
    on("EventAllianceEntrancePage").needs(FunctionName::guild).run(enterGuildHall);
    on(MsgName::enterJoinGuildPanelUI).open("JoinGuildPanelUI");
    on(MsgName::enterGuildMainPanelUI).open("GuildMainPanelUI");
    on(MsgName::enterGuildManageUI).open("GuildManageUI");
    on(MsgName::enterGuildApplyPanelUI).open("GuildApplyPanelUI");
    on(MsgName::enterGuildSettingPanelUI).open("GuildSettingPanelUI");
    on(MsgName::enterGuildSendMailPanelUI).open("GuildSendMailPanelUI");
    on(MsgName::enterGuildLogPanelUI).open("GuildLogPanelUI");
    on(MsgName::enterModifyNoticePanelUI).open("ModifyNoticePanelUI");
    on("EnterChooseGuildBadgeIconPage").open("GuildBadgeChooseUI");

    on(MsgName::enterGuildMemberManagePanelUI).open("GuildMemberManagePanelUI");
    on(MsgName::enterMemberDetailsPanelUI).open("MemberDetailsPanelUI");
    on(MsgName::enterAuthorityPanelUI).open("AuthorityPanelUI");
    on(MsgName::enterWorshipPanelUI).open("WorshipPanelUI");
    on(MsgName::enterWorshipRewardPanelUI).open("WorshipRewardPanelUI");
    on(MsgName::enterWorshipRewardConfirmUI).open("WorshipRewardConfirmUI");
    on("WorshipRewardConfirmUI").open("WorshipRewardConfirmUI");
}

void routeGuildRaids(Router on) {
    on(MsgName::enterGuildStageChooseUI).run(enterGuildRaids);
    on(MsgName::enterGuildStageInfoUI).open("GuildStageInfoUI");
    on("PrepareGuildStage").open("GuildStageInfoUI");
    on(MsgName::enterGuildStageRuleTipsUI).open("GuildStageRuleTipsUI");
    on(MsgName::enterGuildStageDamageListUI).open("GuildStageDamageListUI");
    on(MsgName::enterGuildOpenChapterConfirmUI).open("GuildOpenChapterConfirmUI");
    on(MsgName::enterGuildRewardItemsUI).open("GuildRewardItemsUI");
    on(MsgName::enterGuildRewardApplicantsUI).open("GuildRewardApplicantsUI");
    on(MsgName::enterGuildRewardDistributeUI).open("GuildRewardDistributeUI");
    on(MsgName::enterGuildMemberListUI).open("GuildMemberListUI");
}

void routeChat(Router on) {
    on(MsgName::enterChatPanelUI).atOnce().open("ChatPanelUI");
    on(MsgName::enterChatPlayerInformationUI).atOnce().open("ChatPlayerInformationUI");
    on(MsgName::enterChatBlacklistPanelUI).atOnce().open("ChatBlacklistPanelUI");
}

}  // namespace

void addRoutes(Router on) {
    routeAccount(on);
    routeFighters(on);
    routeItems(on);
    routeShops(on);
    routeStages(on);
    routeChallenges(on);
    routeTasks(on);
    routeActivities(on);
    routeGuild(on);
    routeGuildRaids(on);
    routeChat(on);
}
