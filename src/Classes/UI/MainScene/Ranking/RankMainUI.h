#pragma once

#include "Classes/UI/MainScene/Ranking/RankItem.h"
#include "Classes/UI/MainScene/Ranking/RankNavigationUI.h"
#include "Classes/UI/Rows.h"
#include "proto/ranking_messages.h"

// A place in the list: it holds a row of the board's kind.
class RankRowUI : public Screen<RankRowUI> {
 public:
    void setData(int op, const qd::RankData& row);
};

// The honour board on the quay. The player's own row stays above the list.
class RankMainUI : public Screen<RankMainUI> {
 public:
    void setData(int op);                // of the board to begin with; 0: the first
    static BaseRankItem* getUI(int op);  // a new row of the board's kind; null for an unknown one

    void initFields() override;

 private:
    BaseRankItem* getMyRankItem(int op);
    void onGetRankInfo(int op);

    int curBoard = 0;
    std::string changeStr;
    RankNavigationUI* navigation = nullptr;
    std::map<int, BaseRankItem*> myRankItems;  // by board; children of the honour board

    Child<Node> titlePlate{this, "titlePlate"};
    Child<Text> title{this, "lbTitle"};
    Child<Text> titleShadow{this, "lbTitleShadow"};
    Child<Text> description{this, "lbRefreshDescTime"};
    Child<Node> honourBoard{this, "imgBg1"};
    Child<ScrollView> navigationView{this, "scrollBoard"};
    Child<Widget> backdrop{this, "panelBg"};
    Child<Text> emptyNote{this, "empty"};
    Child<Button> returnButton{this, "btnReturn"};
    Rows<RankRowUI, qd::Ref<qd::RankData>> rows{this, "imgBg1", {665, 80}};
};
