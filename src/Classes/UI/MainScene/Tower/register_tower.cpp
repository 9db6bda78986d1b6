#include "Classes/UI/MainScene/Route.h"
#include "Classes/UI/MainScene/Tower/events.h"
#include "account/names.h"
#include "account/tower/events.h"

void registerTowerScreens() {}

void routeTower(Router on) {
    on(ev::EventTimeClimbEntrancePage).needs(qd::FunctionName::climbTower).skipTo(qd::ev::getClimbInfo);
    on(qd::ev::getClimbInfo).open("ClimbMainUI");
}
