#pragma once

#include "Classes/UI/Screen.h"

class NumericLabel;
namespace qd {
class GameActivity;
struct RankingBoardRewardTemplate;
struct ScoreRewardTemplate;
}  // namespace qd

// What a range of places in a competition wins. The player's own range is marked.
class RankRewardPanelUI : public Screen<RankRewardPanelUI> {
 public:
    void freshData(const qd::RankingBoardRewardTemplate&, const qd::GameActivity* contest);
    void initFields() override;

 private:
    Child<Text> rangePlace{this, "Text_1"};
    Child<Node> ownMark{this, "myrankbg"};
    Child<Node> icons{this, "Node_13"};
    NumericLabel* range = nullptr;
};

// What a number of points in a competition is worth: to be claimed once, when the player has them.
class RewardPanelUI : public Screen<RewardPanelUI> {
 public:
    void freshData(const qd::ScoreRewardTemplate&, const qd::GameActivity* contest, bool isReceived);
    void initFields() override;

 private:
    void setReceived(bool);

    Child<Text> needed{this, "jifen/jifen"};
    Child<Button> claimButton{this, "jifen/lingquBtn"};
    Child<Node> receivedStamp{this, "jifen/yilingqu"};
    Child<Node> reachedMark{this, "jifen/dian_huang"};
    Child<Node> icons{this, "Node_26"};
    uint32_t activityId = 0;
    uint32_t rewardId = 0;
};
