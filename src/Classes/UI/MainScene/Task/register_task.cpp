#include "Classes/UI/MainScene/Route.h"
#include "Classes/UI/MainScene/Task/events.h"

void registerTaskScreens() {}

void routeTask(Router on) {
    on(MsgName::enterTaskPage).open("TaskPanelUI");
    on(MsgName::enterActivityPage).open("TaskPanelUI");
    on(MsgName::enterDailyReward).open("TaskPanelUI");
}
