#include "Classes/UI/MainScene/Adventure/events.h"
#include "Classes/UI/MainScene/Route.h"
#include "account/adventure/events.h"
#include "account/names.h"

namespace {

void enterOpenedAdventure() {
    MainSceneUIManager::getInstance()->hideOutermostLayer();
    raise(MsgName::enterAdventureMonsterChoosePageUI);
}

}  // namespace

void registerAdventureScreens() {}

void routeAdventure(Router on) {
    on(ev::EventExploreModelPage).needs(qd::FunctionName::adventure).skipTo(qd::ev::GetAdventureInfoSuccess);
    on(qd::ev::GetAdventureInfoSuccess).atOnce().open("AdventurePageUI");
    on(MsgName::enterAdventureDifficultyPageUI).open("AdventureDifficultyPageUI");
    on(qd::ev::OpenAdventureSuccess).run(enterOpenedAdventure);
    on(MsgName::enterAdventureMonsterChoosePageUI).open("AdventureMonsterChoosePageUI");
    on(MsgName::enterAdventureBossPageUI).open("AdventureBossPageUI");
    on(MsgName::showAdventureSuccessUI).open("AdventureSuccessUI");
    on(ev::RequestCloseAdventure).comesLater();
}
