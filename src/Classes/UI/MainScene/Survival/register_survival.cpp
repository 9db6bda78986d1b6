#include "Classes/Scene/Battle/BattleScreens.h"
#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/MainScene/Survival/SurvivalChallengeLoadingUI.h"
#include "Classes/UI/MainScene/Survival/SurvivalChallengeMainUI.h"
#include "Classes/UI/MainScene/Survival/SurvivalChallengeMatchUI.h"
#include "Classes/UI/MainScene/Survival/SurvivalEndUI.h"
#include "Classes/UI/MainScene/Survival/events.h"
#include "Classes/UI/hands_at_rest.h"
#include "account/GameAccount.h"
#include "account/names.h"
#include "account/survival/events.h"
#include "net/NetHandler.h"
#include "net/events.h"
#include "net/socket_events.h"
#include "proto/survival_messages.h"

namespace {

constexpr int overAll = 20000;

void showMatchResult(Node& hud, const qd::SurvivalEndData& end, float height) {
    auto* result = newWidget<SurvivalEndUI>();
    result->setAnchorPoint({0, 0});
    result->setPosition(0, height);
    result->setData(end, false);
    hud.addChild(result, overAll);
    coverUntilHandsRest(result);
}

// A victory that the player hasn't seen yet lies over the pier.
void showPier(SurvivalChallengeMainUI& pier, const qd::MessageSurvivalBeforeRequest& news) {
    pier.setData(qd::GameAccount::getCurSurvivalTmplId());
    if (!news.hasUnseenVictory) return;
    auto* result = newWidget<SurvivalEndUI>();
    result->setAnchorPoint({0, 0});
    result->setData(news.endData, true);
    pier.addChild(result, overAll);
}

}  // namespace

void registerSurvivalScreens() {
    registerScreen<SurvivalChallengeLoadingUI>("SurvivalChallengeLoadingUI", "csd/pvp/SurvivalLoading.csb");
    registerScreen<SurvivalChallengeMainUI>("SurvivalChallengeMainUI", "csd/pvp/Survival.csb");
    registerScreen<SurvivalChallengeMatchUI>("SurvivalChallengeMatchUI", "csd/pvp/SurvialMatch.csb");
    registerScreen<SurvivalEndUI>("SurvivalEndUI", "csd/pvp/SurvivalFinish.csb");
    registerScreen<SurvivalModeComponentUI>("SurvivalModeComponentUI", "csd/pvp/SurvivalMode.csb");
    BattleScreens::survivalResult = showMatchResult;
}

void routeSurvival(Router on) {
    on(MsgName::enterArenaEntrancePage).needs(qd::FunctionName::survival).run([] { net().survialBeforeRequest(); });
    on(qd::ev::SurvivalBeforeRequestEvent).inPlace().open<SurvivalChallengeMainUI>(showPier);
    on(ev::showSurvivalChallengeMatchUI).atOnce().open("SurvivalChallengeMatchUI");
    on(qd::ev::socketSendHeaderCBConnectEvent).run([] {
        raise(qd::ev::HideNetWait);
        raise(ev::showSurvivalChallengeMatchUI);
    });
}
