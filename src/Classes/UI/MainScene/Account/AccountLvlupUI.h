#pragma once

#include <optional>

#include "Classes/UI/Screen.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "account/StageEndMsg.h"

// Celebrates the account's new level, with a row for each thing that has grown. A tap anywhere closes it.
class AccountLvlupUI : public Screen<AccountLvlupUI> {
 public:
    void refreashData(uint32_t energyBefore, uint32_t energyAfter, uint16_t levelBefore);
    void refreashData(const qd::StageEndMsg&);  // on a battle's HUD; the tap then goes on to its results

    void initFields() override;
    void onEnter() override;

 private:
    struct Growth {
        Child<Node> row;
        Child<Text> before{row, "curr"};
        Child<Text> after{row, "next"};
    };

    void showGrowth(Growth&, int64_t before, int64_t after);
    void showRow(Node* row, bool shown);
    void fitSheet();
    void celebrate();
    void finish();

    Child<Widget> backdrop{this, "background"};
    Child<Node> sheet{this, "sheet"};
    Child<Node> light{this, "lightSpineNode"};
    Child<Node> badge{this, "xiaoluNode"};
    Child<Node> levelHolder{badge, "level"};
    NumericLabel* level = nullptr;

    Child<Node> stripes[4]{{this, "img1"}, {this, "img2"}, {this, "img3"}, {this, "img4"}};  // behind every other row
    Growth vigourLimit{{this, "vigourLimit"}};
    Growth energy{{this, "enegry"}};
    Growth energyLimit{{this, "enegryLimit"}};
    Growth avatarLimit{{this, "avatarLvlLimit"}};
    Growth partnerLimit{{this, "partnerLvlLimit"}};
    Growth chipBag{{this, "chipBag"}};
    Child<Node> featureRow{this, "function"};
    Child<Text> feature{featureRow, "name"};
    Vec2 firstRow;
    int rowsShown = 0;
    std::optional<qd::StageEndMsg> stageEnd;
};
