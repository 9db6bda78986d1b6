#pragma once

#include "Classes/UI/Screen.h"

class NumericLabel;
namespace qd {
struct RankData;
}

// What every row of a ranking begins with: the place, the portrait, the name and the level. The player's own row also
// tells how many places were won or lost.
class RankItem : public Screen<RankItem> {
 public:
    void setRank(uint32_t rank);
    void setUserName(Str text) { name->setString(text); }
    void setLevel(uint32_t value);
    void setHeadIcon(uint32_t iconId);  // an unknown one changes nothing
    void showMyRank(int change, bool isMine);
    std::string changeStr;  // stands above the change

    void initFields() override;

 private:
    void showMedal(uint32_t rank);
    void showNumber(uint32_t rank);

    Child<ImageView> background{this, "imgBg"};
    Child<ImageView> portraitFrame{this, "imgHeadBg"};
    Child<ImageView> portrait{portraitFrame, "imgHead"};
    Child<Text> name{this, "lbName"};
    Child<Node> levelPlace{this, "nodeLv"};
    Child<Node> rankPlace{this, "nodeRank"};
    Child<Node> crownPlace{this, "nodeRank1"};
    Child<Node> changes{this, "panelChange"};
    Child<Text> changeCaption{changes, "lbChange"};
    Child<Node> risen{changes, "imgArrowUp"};
    Child<Text> placesWon{risen, "lbGreen"};
    Child<Node> fallen{changes, "imgArrowDown"};
    Child<Text> placesLost{fallen, "lbRed"};
    Child<Node> unchanged{changes, "lbNoChange"};

    NumericLabel* level = nullptr;
    NumericLabel* number = nullptr;  // null beside a medal
    float rankNodeX = 0;
};

// A whole row. Each kind adds the value that its boards go by.
class BaseRankItem : public KLWidget {
 public:
    virtual void setData(const qd::RankData& row, bool isMine);
    void setChangeStr(Str text) { rankItem->changeStr = text; }

 private:
    Child<RankItem> rankItem{this, "nodeRank"};
};

// A caption and a number.
class ClimbRankItem : public Screen<ClimbRankItem, BaseRankItem> {
 public:
    void setData(const qd::RankData& row, bool isMine) override;

 private:
    Child<Text> caption{this, "lbScore"};
    Child<Text> value{this, "lbScoreVal"};
};

// The level says it all.
class LevelRankItem : public Screen<LevelRankItem, BaseRankItem> {};

class StarRankItem : public Screen<StarRankItem, BaseRankItem> {
 public:
    void setData(const qd::RankData& row, bool isMine) override;

 private:
    Child<Text> stars{this, "lbStarCountVal"};
};
