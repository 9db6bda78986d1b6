#pragma once

#include "Classes/UI/Rows.h"

struct GuideEvent;
class NumericLabel;
namespace qd {
struct MessageClimbReceiveReward;
}  // namespace qd

// A floor's door, or its box. In the whole tower only one of them takes a tap.
class ClimbStageItem : public Screen<ClimbStageItem> {
 public:
    void setData(int layer, bool isBox);  // from 1
    void initFields() override;

 private:
    void showMarker(bool isNext);

    Child<Button> button{this, "btnStage"};
    Child<Text> name{this, "lbStageName"};
    Child<Node> namePlate{this, "imgNameBg"};
    Child<Node> marker{this, "imgCurStage"};
    Child<Node> hand{this, "imgHand"};
    Child<Node> advice{this, "lbRecommend"};
    Child<Node> powerPlace{this, "lbRecommendFight"};
    NumericLabel* power = nullptr;
    bool box = false;
};

// One floor. The second kind has its stairs the other way round.
class ClimbLayerItem : public Screen<ClimbLayerItem> {
 public:
    void setData(int layer, bool hideAll);

 private:
    Child<ClimbStageItem> items[2]{{this, "nodeStage0"}, {this, "nodeStage1"}};
};

class ClimbLayerItem2 : public Screen<ClimbLayerItem2, ClimbLayerItem> {};

// A row of the tower's table: a floor of either kind.
class ClimbRowUI : public Screen<ClimbRowUI> {
 public:
    Child<ClimbLayerItem> kinds[2]{{this, "even"}, {this, "odd"}};
};

// The tower, from its first floor up: fight the next floor, open its box, see the day's score, or begin anew.
class ClimbMainUI : public Screen<ClimbMainUI> {
 public:
    Button* getChallengeButton() const { return battleButton; }
    void guideChanlenceClick(GuideEvent*);

    void initFields() override;
    void refresh() override;

 private:
    void fitWindow();
    void fillRow(ClimbRowUI&, int layer) const;
    void showCurStage();
    void goOn();
    void onStartBattle();
    void offerReset() const;
    void showBox(const qd::MessageClimbReceiveReward&);

    Rows<ClimbRowUI, int> floors{this, "noAdjust_imgBg", {604, 116}};
    Child<Node> mask{this, "noAdjust_imgMask"};
    Child<Text> resetHint{this, "lbResetDesc"};
    Child<Text> patronsHint{this, "lbPatrons"};
    Child<Text> score{this, "lbCurScoreVal"};
    Child<Text> rank{this, "lbMyRankVal"};
    Child<Text> bestScore{this, "lbTopScoreVal"};
    Child<Button> battleButton{this, "btnBattle"};
    Child<Text> battleCaption{battleButton, "txt"};
    Child<Button> shopButton{this, "btnShop"};
    Child<Button> resetButton{this, "btnReset"};
    Child<Button> rankButton{this, "btnRank"};
    Child<Button> ruleButton{this, "btnRule"};
    Child<Button> closeButton{this, "btnClose"};
};
