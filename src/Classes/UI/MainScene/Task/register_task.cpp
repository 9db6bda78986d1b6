#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/MainScene/Task/TaskPanelUI.h"
#include "Classes/UI/MainScene/Task/events.h"

namespace {

void openTaskPanel(TaskPanelUI::Tab tab) {
    openScreen<TaskPanelUI>([tab](TaskPanelUI& panel) {
        panel.refreashData(tab);
        panel.show();
    });
}

}  // namespace

void registerTaskScreens() {
    registerScreen<TaskPanelUI>("TaskPanelUI", "csd/guidesystem/TaskPanel.csb");
    registerScreen<TaskUI>("TaskUI", "csd/guidesystem/Task.csb");
}

void routeTask(Router on) {
    on(MsgName::enterTaskPage).run([] { openTaskPanel(TaskPanelUI::storyTasks); });
    on(MsgName::enterActivityPage).run([] { openTaskPanel(TaskPanelUI::dailyTasks); });
    on(MsgName::enterDailyReward).run([] { openTaskPanel(TaskPanelUI::dailyRewards); });
}
