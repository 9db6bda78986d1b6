#pragma once

#include "Classes/UI/MainScene/Survival/PhaseBadge.h"
#include "proto/survival_records.h"

// How a match has ended: the phase and its stars, on their way from before to now, and what was won. Over the battle it
// leads back to the pier; over the pier it only closes.
class SurvivalEndUI : public Screen<SurvivalEndUI> {
 public:
    void lift() override {}
    void initFields() override;
    void onEnter() override;
    void onExit() override;
    void setData(const qd::SurvivalEndData&, bool shownInMainScene);

 private:
    void showPhase(const qd::SurvivalEndData&);
    void actionPhaseLevel(int newPhase, int newStars, int oldPhase, int oldStars);
    void showRewards(const qd::SurvivalEndData&);
    void close();

    Child<Node> rays{this, "rays"};
    Child<Node> won{this, "ImageWin"};
    Child<Text> headline{won, "words"};
    Child<Node> lost{this, "ImageLose"};
    Child<Text> starText{this, "txtStars"};
    Child<Text> level{this, "txtLevel"};
    Child<Node> rewardNode{this, "NodeReward"};
    Child<Text> reward{rewardNode, "txtRewardAmount"};
    Child<Node> coin{rewardNode, "ImageCoin"};
    Child<Node> diamond{rewardNode, "ImageCoin_Copy"};
    Child<Node> pointNode{this, "NodePoint"};
    Child<Text> points{pointNode, "txtPointsAmount"};
    PhaseBadge phase{this, "ImageStar"};
    Child<Button> closeButton{this, "Panel_21/Button_1"};
    bool isLive = false;  // the match has just ended
    bool isInMainScene = false;
    bool isArmed = true;  // the close button
};
