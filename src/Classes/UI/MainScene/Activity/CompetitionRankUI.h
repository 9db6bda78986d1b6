#pragma once

#include "Classes/UI/Rows.h"

class NumericLabel;
namespace qd {
class GameActivity;
}

// A place on a competition's board.
class CompetitionRankItemUI : public Screen<CompetitionRankItemUI> {
 public:
    void setRank(int rank);
    void setAccountName(Str text) { name->setString(text); }
    void setAccumulatePoints(Str text) { points->setString(text); }
    void setAssociationName(Str text) { guild->setString(text); }

    void initFields() override;

 private:
    Child<Text> rankPlace{this, "txtRank"};
    Child<Text> name{this, "txtAccountName"};
    Child<Text> points{this, "txtAccumulatePoints"};
    Child<Text> guild{this, "txtAssociationName"};
    Child<Node> medals[3]{{this, "jinpai"}, {this, "yinpai"}, {this, "tongpai"}};
    Child<Node> crowns[3]{{this, "Image_32"}, {this, "Image_33"}, {this, "Image_34"}};
    NumericLabel* number = nullptr;
};

// A competition's board. It comes in pages of ten: those that the list is scrolled to, and the one around the player on
// request.
class CompetitionRankUI : public Screen<CompetitionRankUI> {
 public:
    void setData(qd::GameActivity& contest);
    void UpdateView();  // a page has come

    void initFields() override;
    void refresh() override;
    void onExit() override;

 private:
    qd::GameActivity* contest() const;
    void showRow(CompetitionRankItemUI& row, int rank) const;
    void ask(int from);  // for a page
    void scrolled();
    void locate();
    void showOwnPlace(bool animated);
    float offsetOf(int rank) const;  // of the list when this rank is on top
    int rowsInView() const;

    Child<Text> rankText{this, "realRoot/txtRank"};
    Child<Text> pointsText{this, "realRoot/txtAccumulatePoints"};
    Child<Button> locateButton{this, "realRoot/btnLocation"};
    Rows<CompetitionRankItemUI, int> rows{this, "realRoot/rankPanel", {665, 80}};

    uint32_t activityId = 0;
    int requestFrom = 1;       // where the last page that was asked for begins
    int boardEnd = INT32_MAX;  // the first rank that nobody has, as far as is known
    bool canLoad = false;      // not while a page is on its way
    bool isLocating = false;   // that page is the player's
};
