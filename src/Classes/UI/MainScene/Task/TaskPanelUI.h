#pragma once

#include "Classes/UI/MainScene/Task/TaskUI.h"
#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"

// The board of the player's tasks of one type, those that can be claimed on top when it opens. It asks for them
// whenever it comes to the front.
class TaskPanelUI : public Screen<TaskPanelUI> {
 public:
    enum Tab : uint8_t { storyTasks = 1, dailyTasks, dailyRewards };

    void refreashData(uint8_t tab);
    // Claimable ones first, and of those the latest; of the others the earliest.
    static bool sortTask(const qd::TaskTmp& a, const qd::TaskTmp& b);

    void initFields() override;
    void refresh() override;
    void onGainFocus() override;

 private:
    uint8_t tab = storyTasks;
    bool isToldAll = false;  // by the server, since it opened

    Child<Widget> background{this, "background"};
    Popup board{this, "navigationBar", 0.5f};
    Child<Button> closeButton{this, "navigationBar/btnClose"};
    Child<Node> storyTitle{this, "navigationBar/renwu"};
    Child<Node> dailyTitle{this, "navigationBar/huodong"};
    Child<Node> rewardTitle{this, "navigationBar/dailyReward"};
    Child<Node> upperFade{this, "navigationBar/jianbian_Copy"};
    Child<Node> lowerFade{this, "navigationBar/jianbian"};
    Child<Text> emptyNote{this, "navigationBar/desc"};
    Rows<TaskUI, qd::TaskTmp> tasks{this, "navigationBar/tableViewBg", {705, 107}};
};
