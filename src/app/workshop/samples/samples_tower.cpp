/*
 * Shows the tower's main screen, its rules, the win of a floor and the score details. The state of
 * the climb reaches the account as a server reply through its handler, and the main screen and the
 * win rely on that step coming first. The rules need only a template, and the score details only a
 * reward.
 */
#include "Classes/UI/MainScene/Tower/ClimbMainUI.h"
#include "Classes/UI/MainScene/Tower/ClimbRuleUI.h"
#include "Classes/UI/MainScene/Tower/ClimbStageWinUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/tower/AccountTower.h"
#include "app/workshop/samples/samples.h"

namespace {

void climbToThirdFloor() {
    const auto reply = qd::MessageGetClimbInfo::create(qd::MessageType::reply);
    reply->tower = {.stageTmplId = 1, .curLevel = 2, .curScore = 431, .maxScore = 2180};
    reply->rank = 17;
    account().tower().handle_getClimbInfo(*reply);
}

// Shared by the win and the score details, so both show the same figures. The 300 of money 1
// equals the layer score.
qd::StageEndReward wagesOfAFloor() {
    return {.finances = {{1, 300}, {6, 15}}, .items = {{2001, 2}}, .layerScore = 300, .time = 47, .timeScore = 73};
}

}  // namespace

Samples towerSamples() {
    // The comma makes sure the climb is in the account before the screen is created.
    return {
        {"ClimbMainUI", [] { climbToThirdFloor(), showScreen("ClimbMainUI"); }},
        {"ClimbRuleUI", [] { ClimbRuleUI::open(qd::getTemplate<qd::ClimbTowerTemplate>(1)->description); }},
        {"ClimbStageWinUI",
         [] {
             climbToThirdFloor();
             showFilled<ClimbStageWinUI>([](auto& won) { won.setData({.won = true, .reward = wagesOfAFloor()}); });
         }},
        {"ScoreDetailUI", [] { showFilled<ScoreDetailUI>([](auto& score) { score.setData(wagesOfAFloor()); }); }},
    };
}
