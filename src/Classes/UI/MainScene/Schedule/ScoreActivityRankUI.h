#pragma once

#include "Classes/Template/ActivityTemplate.h"
#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"
#include "Classes/UI/Widget/AccountInfoUI.h"
#include "account/schedules/LimitActivityScheduleStatus.h"
#include "proto/records.h"

class NumericLabel;

// A player in the ranking of an activity.
class ScoreActivityRankItemUI : public Screen<ScoreActivityRankItemUI> {
 public:
    void refreashData(uint32_t iconId, Str name, uint16_t level, uint64_t score, uint32_t rank);
    void initFields() override;

 private:
    NumericLabel* rank = nullptr;
    Child<Node> rankPlace{this, "rankNode"};
    Child<AccountInfoUI> player{this, "accountNode"};
    Child<Text> score{this, "score"};
};

// What a range of places wins.
class ScoreActivityRankRewardUI : public Screen<ScoreActivityRankRewardUI> {
 public:
    void refreashData(uint32_t minRank, uint32_t maxRank, int rewardId);
    void initFields() override;

 private:
    NumericLabel* ranks = nullptr;
    Child<Node> rankPlace{this, "rankNode"};
    Child<ItemButtonUI> items[5]{{this, "item1"}, {this, "item2"}, {this, "item3"}, {this, "item4"}, {this, "item5"}};
};

// The ranking of a score activity, with the player's own place and what it wins, and in a second tab what every place
// wins. When the activity is over the reward is collected here.
class ScoreActivityRankUI : public Screen<ScoreActivityRankUI> {
 public:
    enum LimitActivityRankType { ranking, rewards };

    void setLimitActivityScheduleStatus(const qd::LimitActivityScheduleStatus* schedule);
    void setRankData(uint32_t rank, int64_t score, int64_t updateTime, std::vector<qd::LimitActivityRankInfo> list,
                     bool canReceived);

    void initFields() override;

 private:
    void refreashTableView(LimitActivityRankType type);
    void setItems(uint32_t rank);
    void collect() const;
    const std::vector<qd::ScoreRankReward>& tiers() const;

    qd::LimitActivityScheduleStatus schedule;  // as it was when the ranking came
    NumericLabel* rankLabel = nullptr;

    Child<Widget> backdrop{this, "panel"};
    Child<Widget> card{this, "bg"};
    Popup body{this, "bg", 0.5f};
    Child<Text> titleShadow{this, "bg/title_shadow"};
    Child<Text> title{this, "bg/title"};
    Child<AccountInfoUI> me{this, "bg/accountInfo"};
    Child<Node> rankPlace{this, "bg/NodeRank"};
    Child<Text> score{this, "bg/score"};
    Child<Text> updated{this, "bg/Text_50"};
    Child<Node> noReward{this, "bg/desc"};
    Child<Node> hasReward{this, "bg/desc1"};
    Child<ItemButtonUI> items[5]{
        {this, "bg/Item1"}, {this, "bg/Item2"}, {this, "bg/Item3"}, {this, "bg/Item4"}, {this, "bg/Item5"}};
    Child<Node> received{this, "bg/isReceived"};
    Child<Button> collectButton{this, "bg/btnGetReward"};
    Child<Button> rankingTab{this, "bg/btnRank"};
    Child<Button> rewardTab{this, "bg/btnReward"};
    Child<Node> emptyNote{this, "bg/empty"};
    Rows<ScoreActivityRankItemUI, qd::LimitActivityRankInfo> players{this, "bg/tableViewBg", {540, 62}};
    Rows<ScoreActivityRankRewardUI, qd::ScoreRankReward> places{this, "bg/tableViewBg", {540, 62}};
};
