#include "Classes/Scene/Battle/BattleScreens.h"
#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/MainScene/Tower/ClimbMainUI.h"
#include "Classes/UI/MainScene/Tower/ClimbRuleUI.h"
#include "Classes/UI/MainScene/Tower/ClimbStageWinUI.h"
#include "Classes/UI/MainScene/Tower/events.h"
#include "account/names.h"
#include "account/tower/events.h"
#include "net/NetHandler.h"

namespace {

void showFloorWon(Node& hud, const qd::StageEndMsg& end) {
    constexpr int overTheHud = 10000;
    auto* screen = newWidget<ClimbStageWinUI>();
    screen->setAnchorPoint({0, 0});
    screen->setPosition(0, 0);
    screen->setData(end);
    hud.addChild(screen, overTheHud);
}

}  // namespace

void registerTowerScreens() {
    registerScreen<ClimbLayerItem>("ClimbLayerItem", "csd/climb/ClimbLayerItem.csb");
    registerScreen<ClimbLayerItem2>("ClimbLayerItem2", "csd/climb/ClimbLayerItem2.csb");
    registerScreen<ClimbMainUI>("ClimbMainUI", "csd/climb/ClimbMainUI.csb");
    registerScreen<ClimbRowUI>("ClimbRowUI", "csd/climb/ClimbRow.csb");
    registerScreen<ClimbRuleUI>("ClimbRuleUI", "csd/climb/ClimbRuleUI.csb");
    registerScreen<ClimbStageItem>("ClimbStageItem", "csd/climb/ClimbStageItem.csb");
    registerScreen<ClimbStageWinUI>("ClimbStageWinUI", "csd/climb/ClimbStageWinUI.csb");
    registerScreen<ScoreDetailUI>("ScoreDetailUI", "csd/climb/ScoreDetailUI.csb");
    BattleScreens::climbResult = showFloorWon;
}

void routeTower(Router on) {
    on(ev::EventTimeClimbEntrancePage).needs(qd::FunctionName::climbTower).run([] { net().getClimbInfo(); });
    on(qd::ev::getClimbInfo).inPlace().open("ClimbMainUI");
}
