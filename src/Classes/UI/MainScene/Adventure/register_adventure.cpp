#include "Classes/Template/AdventureTemplate.h"
#include "Classes/UI/MainScene/Adventure/AdventurePageUI.h"
#include "Classes/UI/MainScene/Adventure/adventure_pages.h"
#include "Classes/UI/MainScene/Adventure/events.h"
#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/adventure/AccountAdventure.h"
#include "account/adventure/events.h"
#include "account/names.h"

namespace {

void askForAdventures() {
    net().getTypeCount(qd::AccountAdventure::openings);
    net().getAdventureInfo();
}

// On with the one that is open, or else to the map.
void showAdventures() {
    const qd::AccountAdventure& adventures = account().adventure();
    if (!adventures.isOpenAdventure()) return showScreen(className<AdventurePageUI>);
    raise(adventures.isMonsterStageComplete() ? MsgName::enterAdventureBossPageUI
                                              : MsgName::enterAdventureMonsterChoosePageUI);
}

void showDifficulties(AdventureDifficultyPageUI& page, uint32_t adventureId) {
    page.refreashData(qd::getTemplate<qd::AdventureTemplate>(adventureId));
}

void enterOpenedAdventure() {
    MainSceneUIManager::getInstance()->closeNodeByName(className<AdventurePageUI>);
    raise(MsgName::enterAdventureMonsterChoosePageUI);
}

}  // namespace

void registerAdventureScreens() {
    registerScreen<AdventureBossPageUI>("AdventureBossPageUI", "csd/activity/AdventureBoss.csb");
    registerScreen<AdventureDifficultyPageUI>("AdventureDifficultyPageUI",
                                              "csd/activity/AdventureDifficultyChoose.csb");
    registerScreen<AdventureMonsterChoosePageUI>("AdventureMonsterChoosePageUI",
                                                 "csd/activity/AdventureMonsterChoose.csb");
    registerScreen<AdventurePageUI>("AdventurePageUI", "csd/activity/Adventure.csb");
    registerScreen<AdventurePageViewItemUI>("AdventurePageViewItemUI", "csd/activity/AdventurePageViewItem.csb");
    registerScreen<AdventurePanelItemUI>("AdventurePanelItemUI", "csd/activity/AdventurePanel.csb");
    registerScreen<AdventureSuccessUI>("AdventureSuccessUI", "csd/activity/AdventureSuccess.csb");
}

void routeAdventure(Router on) {
    on(ev::EventExploreModelPage).needs(qd::FunctionName::adventure).run(askForAdventures);
    on(MsgName::enterAdventurePageUI).run([] { raise(ev::EventExploreModelPage); });
    on(qd::ev::GetAdventureInfoSuccess).needs(qd::FunctionName::adventure).run(showAdventures);
    on(MsgName::enterAdventureDifficultyPageUI).open<AdventureDifficultyPageUI>(showDifficulties);
    on(qd::ev::OpenAdventureSuccess).run(enterOpenedAdventure);
    on(MsgName::enterAdventureMonsterChoosePageUI).open("AdventureMonsterChoosePageUI");
    on(MsgName::enterAdventureBossPageUI).open("AdventureBossPageUI");
    on(MsgName::showAdventureSuccessUI).open("AdventureSuccessUI");
    on(ev::RequestCloseAdventure).run([] { net().closeAdventure(account().adventure().getCurrentAdventureId()); });
}
