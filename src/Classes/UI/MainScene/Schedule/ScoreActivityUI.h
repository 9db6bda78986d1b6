#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "account/schedules/LimitActivityScheduleStatus.h"

class RichTextUI;

// A step of a score activity: what it asks for, what it gives, and the button that collects it.
class ScoreActivityRewardUI : public Screen<ScoreActivityRewardUI> {
 public:
    void setLimitActivityData(const qd::LimitActivityScheduleStatus* schedule, size_t index);
    void initFields() override;

    // --- Kept for other callers ---
    size_t getDataId() const { return dataId; }

 private:
    size_t dataId = 0;  // of the step, in the activity's list
    uint32_t scheduleId = 0;
    uint32_t actId = 0;
    uint32_t contentId = 0;
    RichTextUI* description = nullptr;

    Child<Node> finished{this, "ImageFinish"};
    Child<Text> textPlace{this, "TextDeposit"};
    Child<ItemButtonUI> items[5]{{this, "Item1"}, {this, "Item2"}, {this, "Item3"}, {this, "Item4"}, {this, "Item5"}};
    Child<Button> collectButton{this, "btnGetReward"};
    Child<Node> over{this, "end"};
};

// The page of an activity that counts a score.
class ScoreActivityUI : public Screen<ScoreActivityUI>, private TableViewDataSource {
 public:
    void setLimitActivityScheduleStatus(const qd::LimitActivityScheduleStatus* schedule);
    void initFields() override;

 private:
    void setTableView(const qd::LimitActivityTemplate& activity);
    void setResult(Str caption, uint32_t points);
    void setAllServersScore(Str caption, uint32_t points);
    void setBtn(const qd::LimitActivityScheduleStatus& schedule, const qd::LimitActivityTemplate& activity);
    const qd::LimitActivityScheduleStatus* shown() const;  // null once it is gone

    int numberOfCellsInTableView(TableView*) override;
    Size tableCellSizeForIndex(TableView*, int index) override;
    TableCell* tableCellAtIndex(TableView*, int index) override;

    uint32_t scheduleId = 0;
    TableView* table = nullptr;
    Size frameSize;
    Size tableSize;
    Vec2 rankButtonPlace;

    Child<Text> resultCaption{this, "resultDesc"};
    Child<Text> score{this, "score"};
    Child<Text> totalCaption{this, "txtAllServersScore"};
    Child<Text> totalScore{this, "allServersScore"};
    Child<Button> eventButton{this, "btnGuide"};
    Child<Text> eventCaption{eventButton, "txt"};
    Child<Button> rankButton{this, "btnRank"};
    Child<Node> frame{this, "bg"};
    Child<Node> tableFrame{this, "tableViewBg"};
};
