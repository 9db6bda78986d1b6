#pragma once

#include "Classes/UI/MainScene/Formation/HeadButton.h"
#include "account/StageEndMsg.h"

// What a floor's score is made of. Closed, it only hides.
class ScoreDetailUI : public Screen<ScoreDetailUI> {
 public:
    void setData(const qd::StageEndReward&);
    void initFields() override;

 private:
    Child<Widget> backdrop{this, "backdrop"};
    Child<Button> closeButton{this, "btnClose"};
    Child<Widget> sheet{this, "imgBg"};
    Child<Text> floorScore{sheet, "lbStageScoreVal"};
    Child<Text> time{sheet, "lbBattleTimeVal"};
    Child<Text> timeScore{sheet, "lbTimeScoreVal"};
    Child<Text> revives{sheet, "lbPartnerReviveCountVal"};
    Child<Text> reviveScore{sheet, "lvReviveScoreVal"};
};

// A floor is won: the health with which the team goes on, the score and the wages. The way out leads to the tower.
class ClimbStageWinUI : public Screen<ClimbStageWinUI> {
 public:
    void setData(const qd::StageEndMsg&);
    void initFields() override;
    void onEnter() override;

 private:
    void showTeam();
    void setReward();
    void showScoreDetail();
    std::string amountOf(uint32_t currency) const;

    Child<HeadButton> avatar{this, "nodeAvatar"};
    Child<HeadButton> partners[4]{
        {this, "nodePartner0"}, {this, "nodePartner1"}, {this, "nodePartner2"}, {this, "nodePartner3"}};
    Child<Text> levels[5]{{this, "lbLv0"}, {this, "lbLv1"}, {this, "lbLv2"}, {this, "lbLv3"}, {this, "lbLv4"}};
    Child<Text> score{this, "lbScoreVal"};
    Child<Text> gold{this, "lbMoneyVal"};
    Child<Text> notes{this, "lbSkillPointVal"};
    Child<Text> tokens{this, "tokens"};
    Child<Button> detailButton{this, "btnScoreDetail"};
    Child<Button> returnButton{this, "btnReturn"};
    Child<Text> itemsCaption{this, "salvageCaption"};
    Child<Node> items{this, "nodeReward"};
    Child<Node> headline{this, "imgSuccess0"};
    Child<Node> light{this, "lightSpineNode"};
    qd::StageEndReward reward;
    ScoreDetailUI* detail = nullptr;
};
