#include "Classes/UI/MainScene/Task/TaskPanelUI.h"

#include <algorithm>

#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/TaskTemplate.h"
#include "Classes/UI/MainScene/Stage/events.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"

namespace {

// The account level that brings them; 0 when it has brought all. Patrons have some before.
int levelOfMoreGifts() {
    if (account().getVipLevel() > 0) return 0;
    int next = 0;
    for (const auto& [id, line] : *qd::TemplateManager<qd::TasksLineTemplate>::getInstance())
        if (line->type == TaskPanelUI::dailyRewards && line->paramVal > account().getLevel())
            next = next == 0 ? line->paramVal : std::min(next, line->paramVal);
    return next;
}

}  // namespace

void TaskPanelUI::initFields() {
    board.closeBy(closeButton, background);
    tasks.fill = &TaskUI::refreashData;
    tasks.rowPosition = {5, 0};
    tasks.before = upperFade;
    tasks.after = lowerFade;
    Node* bar = tasks.addScrollBar(true);
    bar->setPosition(bar->getPosition() - Vec2{10, 0});
    on(qd::ev::GetTaskInfoComplete, [this] {
        if (!std::exchange(isToldAll, true)) tasks.show({});
        refresh();
    });
    on(qd::ev::costFinaceFinished, [this] { net().getTaskInfo(tab); });
    on(qd::ev::NewDay, [this] { net().getTaskInfo(tab); });
    // The map that a task leads to takes the place of the tasks: back from it lies the town.
    on(ev::StageChooseUIScrollToPage, [this] { runAction(call([this] { close(); })); });
}

void TaskPanelUI::onGainFocus() {
    net().getTaskInfo(tab);
    setResourcebarShowType(ResourcebarBelow);
    KLWidget::onGainFocus();
}

void TaskPanelUI::refreashData(uint8_t wanted) {
    if (std::exchange(tab, wanted) != wanted) tasks.show({});
    refresh();
}

bool TaskPanelUI::sortTask(const qd::TaskTmp& a, const qd::TaskTmp& b) {
    if (a.status != b.status) return a.status > b.status;
    return a.status == TaskUI::finished ? a.taskId > b.taskId : a.taskId < b.taskId;
}

void TaskPanelUI::refresh() {
    storyTitle->setVisible(tab == storyTasks);
    dailyTitle->setVisible(tab == dailyTasks);
    rewardTitle->setVisible(tab == dailyRewards);
    std::vector<qd::TaskTmp> list = account().getTaskList(tab);
    std::ranges::sort(list, sortTask);
    // As long as no other comes they keep their rows: whoever comes back from a task finds its reward there.
    const std::vector<qd::TaskTmp>& shown = tasks.getItems();
    const auto row = [&](const qd::TaskTmp& task) {
        return std::ranges::find(shown, task.taskId, &qd::TaskTmp::taskId);
    };
    if (std::ranges::count(list, shown.end(), row) == 0) std::ranges::sort(list, {}, row);
    emptyNote->setVisible(isToldAll && list.empty());
    const int later = tab == dailyRewards ? levelOfMoreGifts() : 0;
    emptyNote->setString(later ? format(getUIString("UI_DAILY_REWARD_FROM"), {later})
                               : getUIString(tab == storyTasks   ? "UI_TASKS_STORY_DONE"
                                             : tab == dailyTasks ? "UI_TASKS_DAILY_DONE"
                                                                 : "STR_DAILY_REWARD_EMPTY"));
    tasks.show(std::move(list));
}
