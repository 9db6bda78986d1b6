#include "Classes/UI/MainScene/Route.h"
#include "Classes/UI/MainScene/Survival/events.h"
#include "account/names.h"
#include "account/survival/events.h"
#include "net/events.h"

void registerSurvivalScreens() {}

void routeSurvival(Router on) {
    on(MsgName::enterArenaEntrancePage).needs(qd::FunctionName::survival).skipTo(qd::ev::SurvivalBeforeRequestEvent);
    on(qd::ev::SurvivalBeforeRequestEvent).open("SurvivalChallengeMainUI");
    on(ev::showSurvivalChallengeMatchUI).atOnce().open("SurvivalChallengeMatchUI");
    on(ev::socketSendHeaderCBConnectEvent).run([] {
        raise(qd::ev::HideNetWait);
        raise(ev::showSurvivalChallengeMatchUI);
    });
}
