#pragma once

#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"

// What is counted on the left, how many on the right.
class StatisticsRowUI : public Screen<StatisticsRowUI> {
 public:
    void setLine(const qd::StatisticsTemplate&);

 private:
    Child<Text> description{this, "desc"};
    Child<Text> number{this, "numberLabel"};
};

// What the server has counted about the player, in the order of the statistics table.
class StatisticsUI : public Screen<StatisticsUI> {
 public:
    void refreshData() { refresh(); }

    void initFields() override;
    void refresh() override;

 private:
    Child<Widget> backdrop{this, "backdrop"};
    Popup body{this, "page"};
    Child<Button> closeButton{this, "page/btnClose"};
    Rows<StatisticsRowUI, qd::StatisticsTemplate> lines{this, "page/Panel_9", {480, 40}};
};
