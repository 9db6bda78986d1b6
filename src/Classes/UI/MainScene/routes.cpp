#include "Classes/UI/MainScene/routes.h"

#include "Classes/UI/MainScene/Account/AccountLvlupUI.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/MainScene/Notice/DescriptionUI.h"
#include "Classes/UI/MainScene/Stage/register_stages.h"
#include "Classes/UI/MainScene/areas.h"
#include "Classes/UI/MainScene/main_scene_events.h"
#include "Classes/UI/MsgName.h"
#include "account/events.h"

namespace {

void showLevelUp(AccountLvlupUI& screen, const qd::LevelUp& before) {
    MainSceneUIManager::getInstance()->hide(&screen);  // a second rise springs open anew
    screen.refreashData(before.energy, before.energyAfter, before.level);
}

bool announceFeature(FunctionOpenPanelUI& panel, uint32_t tmplId) {
    if (tmplId != 0) panel.refreashData(tmplId);
    return tmplId != 0;
}

void routeAccount(Router on) {
    on(MsgName::showSettingInfoUI).alone().open("SettingInfoUI");
    on(MsgName::showSettingUI).open("SettingUI");
    on(qd::ev::EventAccountLvlupUI).open<AccountLvlupUI>(showLevelUp);
    on(qd::ev::GetAccountIconListSuccess).atOnce().open("AccountIconChooseUI");
    on(MsgName::enterFunctionOpenPanelUI).atOnce().open<FunctionOpenPanelUI>(announceFeature);
    on(ev::enterDescriptionUI).open(&DescriptionUI::setDescription);
    on(MsgName::clickReturnButton).run([] { MainSceneUIManager::getInstance()->hideOutermostLayer(); });
}

}  // namespace

void addRoutes(Router on) {
    routeAccount(on);
    routeStages(on);
    for (const TownArea& area : townAreas) area.addRoutes(on);
}
