/*
 * Shows the task panel on either of two tabs, and a single task row on its own.
 */
#include "Classes/UI/MainScene/Task/TaskPanelUI.h"
#include "app/workshop/samples/samples.h"

namespace {

// The tab is a template parameter, so each tab gives a plain function for the table. The data goes
// in before the panel is shown.
template <TaskPanelUI::Tab tab>
void showTasks() {
    openScreen<TaskPanelUI>([](TaskPanelUI& panel) {
        panel.refreashData(tab);
        panel.show();
    });
}

}  // namespace

Samples taskSamples() {
    return {
        {"TaskPanelUI.daily", showTasks<TaskPanelUI::dailyTasks>},
        {"TaskPanelUI.rewards", showTasks<TaskPanelUI::dailyRewards>},
        {"TaskUI",
         [] { place<TaskUI>([](auto& row) { row.refreashData({.taskLineId = 3, .taskId = 213, .current = 4}); }); }},
    };
}
