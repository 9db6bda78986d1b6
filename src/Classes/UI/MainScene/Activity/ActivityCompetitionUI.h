#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"

struct GuideEvent;
namespace qd {
class GameActivity;
struct ScoreRewardTemplate;
}  // namespace qd

// A competition: the time that is left, the player's place and points, and what both are worth.
class ActivityCompetitionUI : public Screen<ActivityCompetitionUI> {
 public:
    void setData(uint32_t activityId, uint32_t partnerId);  // the partner brings more points today

    Button* getStartGameButton() const { return startButton; }
    void guideStartGameButton(GuideEvent*);

    void initFields() override;
    void refresh() override;
    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

 private:
    qd::GameActivity* contest() const;  // null until the server has told of it
    void showRank();
    void showPoints();
    void showRewards(int rankReward, const qd::ScoreRewardTemplate* next);
    void start() const;

    Child<ImageView> picture{this, "picture"};
    Child<Text> name{this, "CompetitionName"};
    Child<Text> rules{this, "rules"};
    Child<Text> timeText{this, "CompetitionTimeText"};
    Child<Node> medals[3]{{this, "Image_Rank_1"}, {this, "Image_Rank_2"}, {this, "Image_Rank_3"}};
    Child<Text> rankText{this, "myRankingText"};
    Child<Node> rankRewardLabel{this, "lbReward"};
    Child<Text> noRankReward{this, "noReward"};
    Child<ItemButtonUI> rankSlots[3]{
        {this, "rankReward/itemicon1"}, {this, "rankReward/itemicon2"}, {this, "rankReward/itemicon3"}};
    Child<ItemButtonUI> pointSlots[3]{
        {this, "jifenReward/itemicon1"}, {this, "jifenReward/itemicon2"}, {this, "jifenReward/itemicon3"}};
    Child<Text> scoreText{this, "myIntegralText"};
    Child<Node> barFrame{this, "barBg"};
    Child<LoadingBar> bar{this, "IntegralBar"};
    Child<Node> nextRewardLabel{this, "lbScoreReward"};
    Child<Text> barScore{this, "jifennow"};
    Child<Text> barGoal{this, "line"};
    Child<Text> barLabel{this, "jifenneed"};
    Child<Button> rankingButton{this, "RankingBtn"};
    Child<Button> startButton{this, "StartGameBtn"};
    Child<Button> pointRewardsButton{this, "AllIntegralLookButton"};
    Child<Node> prizeDot{this, "prizeWaits"};
    Child<Button> rankRewardsButton{this, "AllRankingLookButton"};
    Child<Button> shopButton{this, "Button_25"};

    uint32_t activityId = 0;
    uint32_t partnerId = 0;
};
