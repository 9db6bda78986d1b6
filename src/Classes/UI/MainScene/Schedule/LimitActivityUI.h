#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"
#include "account/schedules/LimitActivityScheduleStatus.h"

// An activity in the list: its print, how long it lasts, and a red dot while a reward waits.
class LimitActivityItemUI : public Screen<LimitActivityItemUI> {
 public:
    void setLimitActivityData(const qd::LimitActivityScheduleStatus& schedule);
    void showHighlight(bool selected) { highlight->setVisible(selected); }

 private:
    Child<Node> highlight{this, "Image_21"};
    Child<ImageView> icon{this, "Image_6"};
    Child<ImageView> background{this, "Image_2"};
    Child<Text> name{this, "Text_1"};
    Child<Text> remaining{this, "Text_1_Copy"};
    Child<Node> notice{this, "tixing"};
};

// The activities that last for a time: those of the server's first days, or those between two dates. The chosen one's
// page stands beside the list; which page that is, its table says.
class LimitActivityUI : public Screen<LimitActivityUI> {
 public:
    void setLimitActivityType(int type);  // LimitActivityScheduleStatus::Kind
    void initFields() override;

 private:
    void onDataUpdate();
    void select(uint32_t scheduleId);
    void showDetail();

    int activityType = qd::LimitActivityScheduleStatus::openServer;
    size_t selectedIndex = 0;

    Child<Widget> backdrop{this, "background"};
    Popup body{this, "bg", 0.5f};
    Child<Button> closeButton{this, "bg/btnClose"};
    Child<Text> titleShadow{this, "bg/txtTitleDown"};
    Child<Text> title{this, "bg/txtTitleUP"};
    Child<Node> detail{this, "bg/item"};
    Child<Node> emptyNote{this, "bg/empty"};
    Rows<LimitActivityItemUI, qd::LimitActivityScheduleStatus> schedules{this, "bg/list", {335, 115}};
};
