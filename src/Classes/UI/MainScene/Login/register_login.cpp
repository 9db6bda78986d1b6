#include "Classes/UI/MainScene/Login/register_login.h"

#include "Classes/Scene/UpgradeUI.h"
#include "Classes/UI/MainScene/Login/LoginUI.h"
#include "Classes/UI/MainScene/Login/ServerUI.h"

void registerLoginScreens() {
    registerScreen<AccountHeadUI>("AccountHeadUI", "csd/login/accountHead.csb");
    registerScreen<AccountRowUI>("AccountRowUI", "csd/login/accountRow.csb");
    registerScreen<AccountUI>("AccountUI", "csd/login/account.csb");
    registerScreen<LoginUI>("LoginUI", "csd/login/login.csb");
    registerScreen<ServerInfoUI>("ServerInfoUI", "csd/login/serverInfo.csb");
    registerScreen<ServerItemUI>("ServerItemUI", "csd/login/serverItem.csb");
    registerScreen<ServerUI>("ServerUI", "csd/login/server.csb");
    registerScreen<UpgradeUI>("UpgradeUI", "csd/login/loading.csb");
}
