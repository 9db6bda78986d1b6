#include "Classes/UI/MainScene/register_panels.h"

#include "Classes/UI/MainScene/Account/AccountIconChooseUI.h"
#include "Classes/UI/MainScene/Account/AccountLvlupUI.h"
#include "Classes/UI/MainScene/Account/NameChangeUI.h"
#include "Classes/UI/MainScene/Account/SettingInfoUI.h"
#include "Classes/UI/MainScene/Account/StatisticsUI.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Menu/SubFunctionPanel.h"
#include "Classes/UI/MainScene/Notice/DescriptionUI.h"
#include "Classes/UI/MainScene/Notice/RevolvingLantrnUI.h"
#include "Classes/UI/MainScene/Notice/SystemNoticeUI.h"
#include "Classes/UI/MainScene/ResourceBar/ResourceBarUI.h"
#include "Classes/UI/MainScene/Setting/BetakeysUI.h"
#include "Classes/UI/MainScene/Setting/SettingTipsUI.h"
#include "Classes/UI/MainScene/Setting/SettingUI.h"

void registerPanels() {
    registerScreen<AccountIconChooseUI>("AccountIconChooseUI", "csd/login/headSelector.csb");
    registerScreen<AccountIconRowUI>("AccountIconRowUI", "csd/login/headRow.csb");
    registerScreen<AccountLvlupUI>("AccountLvlupUI", "csd/guidesystem/Lvlup.csb");
    registerScreen<BetakeysUI>("BetakeysUI", "csd/login/betakeys.csb");
    registerScreen<DescriptionUI>("DescriptionUI", "csd/guidesystem/SignInDescript.csb");
    registerScreen<FunctionOpenPanelUI>("FunctionOpenPanelUI", "csd/guidesystem/FunctionOpenPanel.csb");
    registerScreen<NameChangeUI>("NameChangeUI", "csd/guidesystem/NameChange.csb");
    registerScreen<ResourceBarUI>("ResourceBarUI", "csd/editorcommon/ResourceBar.csb");
    registerScreen<RevolvingLantrnUI>("RevolvingLantrnUI", "csd/notice/revolvingLantrn.csb");
    registerScreen<SettingInfoUI>("SettingInfoUI", "csd/guidesystem/SettingInfo.csb");
    registerScreen<SettingTipsUI>("SettingTipsUI", "csd/guidesystem/SettingTips.csb");
    registerScreen<SettingUI>("SettingUI", "csd/guidesystem/Setting.csb");
    registerScreen<StatisticsRowUI>("StatisticsRowUI", "csd/guidesystem/StatRow.csb");
    registerScreen<StatisticsUI>("StatisticsUI", "csd/guidesystem/StatPanel.csb");
    registerScreen<SubFunctionPanel>("SubFunctionPanel", "csd/editorcommon/SubFunctionPanel.csb");
    registerScreen<SystemNoticeUI>("SystemNoticeUI", "csd/notice/systemNotice.csb");
}
