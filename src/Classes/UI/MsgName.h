#pragma once

// The events by which screens ask the main scene for other screens.
namespace MsgName {

inline constexpr const char* enterChooseLevelPage = "EventChooseLevelPage";
inline constexpr const char* enterCommonActivityPage = "EventCommonActivityEntrancePage";
inline constexpr const char* enterArenaEntrancePage = "EventArenaEntrancePage";
inline constexpr const char* enterCompetitionActivityPage = "EventCompetitionEntrancePage";
inline constexpr const char* enterMainSceneFromBattle = "EventMainSceneFromBattle";
inline constexpr const char* enterAvatarWeaponPage = "EventAvatarWeaponPage";
inline constexpr const char* clickReturnButton = "msg_click_return_button";
inline constexpr const char* enterBagPage = "EventBagPage";
inline constexpr const char* enterWeaponInfoPage = "msg_show_weapon_info_page";
inline constexpr const char* eventBattleLost = "EventBattleLost";
inline constexpr const char* enterEquipChangePage = "EventEquipChangePage";
inline constexpr const char* enterWeaponRankPage = "msg_show_weapon_rank_page";
inline constexpr const char* enterItemMedicineUsePage = "EventItemMedicineUsePage";
inline constexpr const char* showItemUsePanel = "EventShowItemUsePanel";
inline constexpr const char* showExpUseleseUI = "EventShowExpUseleseUI";
inline constexpr const char* showSettingInfoUI = "EventShowSettingInfoUI";
inline constexpr const char* showSettingUI = "EventShowSettingUI";
inline constexpr const char* enterChipPanel = "EventChipPanel";
inline constexpr const char* showStageAvartarChooseUI = "EventShowStageAvartarChooseUI";
inline constexpr const char* showItemDetailsUI = "EventShowItemDetailsUI";
inline constexpr const char* enterAdventurePageUI = "EventAdventurePage";
inline constexpr const char* enterAdventureBossPageUI = "EventAdventureBossPage";
inline constexpr const char* enterAdventureMonsterChoosePageUI = "EventAdventureMonsterChoosePageUI";
inline constexpr const char* enterAdventureDifficultyPageUI = "EventAdventureDifficultyPage";
inline constexpr const char* showAdventureSuccessUI = "EventShowAdventureSuccessUI";
inline constexpr const char* enterPurchaseConfirmUI = "EventPurchaseConfirmUI";
inline constexpr const char* appearRandomShop = "EventAppearRandomShop";
inline constexpr const char* enterActivityPage = "EventActivityPage";
inline constexpr const char* enterTaskPage = "EventTaskPage";
inline constexpr const char* enterCollectPage = "EventCollectPage";
inline constexpr const char* enterDailyReward = "EventDailyReward";
inline constexpr const char* enterAutoSellItemUI = "EventAutoSellItemUI";
inline constexpr const char* enterGuildMainPanelUI = "EventGuildMainPanelUI";
inline constexpr const char* enterGuildManageUI = "EventGuildManageUI";
inline constexpr const char* enterJoinGuildPanelUI = "EventJoinGuildPanelUI";
inline constexpr const char* enterGuildApplyPanelUI = "EventGuildApplyPanelUI";
inline constexpr const char* enterModifyNoticePanelUI = "EventModifyNoticePanelUI";
inline constexpr const char* enterGuildSettingPanelUI = "EventGuildSettingPanelUI";
inline constexpr const char* enterGuildSendMailPanelUI = "EventGuildSendMailPanelUI";
inline constexpr const char* enterGuildLogPanelUI = "EventGuildLogPanelUI";
inline constexpr const char* enterGuildMemberManagePanelUI = "EventGuildMemberManagePanelUI";
inline constexpr const char* enterWorshipPanelUI = "EventWorshipPanelUI";
inline constexpr const char* enterWorshipRewardPanelUI = "EventWorshipRewardPanelUI";
inline constexpr const char* enterAuthorityPanelUI = "EventAuthorityPanelUI";
inline constexpr const char* enterMemberDetailsPanelUI = "EventMemberDetailsPanelUI";
inline constexpr const char* enterWorshipRewardConfirmUI = "EventWorshipRewardConfirmUI";
inline constexpr const char* enterFunctionOpenPanelUI = "EventFunctionOpenPanelUI";
inline constexpr const char* enterAccountLvlupUI = "EventAccountLvlupUI";
inline constexpr const char* enterChatPanelUI = "EventChatPanelUI";
inline constexpr const char* enterChatPlayerInformationUI = "EventChatPlayerInformationUI";
inline constexpr const char* enterChatBlacklistPanelUI = "EventChatBlacklistPanelUI";
inline constexpr const char* enterVipPanelUI = "EnterVipPanelUI";
inline constexpr const char* enterGuildStageChooseUI = "GuildStageChooseUI";
inline constexpr const char* enterGuildStageInfoUI = "EventGuildStageInfoUI";
inline constexpr const char* enterGuildStageRuleTipsUI = "GuildStageRuleTipsUI";
inline constexpr const char* enterGuildStageDamageListUI = "GuildStageDamageListUI";
inline constexpr const char* enterGuildRewardItemsUI = "GuildRewardItemsUI";
inline constexpr const char* enterGuildRewardApplicantsUI = "GuildRewardApplicantsUI";
inline constexpr const char* enterGuildRewardDistributeUI = "GuildRewardDistributeUI";
inline constexpr const char* enterGuildMemberListUI = "GuildMemberListUI";
inline constexpr const char* enterGuildOpenChapterConfirmUI = "GuildOpenChapterConfirmUI";
inline constexpr const char* enterAvatarChooseUI = "EventAvatarChooseUI";
inline constexpr const char* enterContentTipsUI = "EventContentTipsUI";
inline constexpr const char* enterPartnerTaskMainUI = "EnterPartnerTaskMainUI";
inline constexpr const char* enterExchangeItemsUI = "EventExchangeItemsUI";
inline constexpr const char* enterScoreActivityRankUI = "EventScoreActivityRankUI";

}  // namespace MsgName
