#pragma once

#include "Classes/UI/MainScene/Growth/ItemIconAmount.h"
#include "Classes/UI/Tabs.h"
#include "account/terms/prices.h"

enum class PartnerWeaponOperationType { level = 1, rank, star };

// The drawers of the workbench, one for each kind of work, and the tray with its price and its button.
class UpdatePanel : public Screen<UpdatePanel> {
 public:
    using Operation = PartnerWeaponOperationType;
    enum Reach { outOfReach, composable, possible };

    void setOperationType(Operation);
    void showPrice(qd::Price);
    void showMaximum();
    void showHeld(Str reason);  // nothing can be paid for now
    void refreshRedDot(Reach level, Reach rank, Reach star);

    Fn<Operation> tabChosen;
    Fn<> operated;

    // --- The tutorial ---
    Button* getUpButton() const { return upButton; }
    Widget* getRankTab() const { return tabs[1]; }

    void initFields() override;

 private:
    Operation getOperation() const { return Operation(tabs.getOpen() + 1); }
    void showTray(bool canGrow);
    void setUpStarItem(unsigned itemId, uint16_t needed);

    Tabs tabs{this, {"LvlupButton", "DegupButton", "StarUpButton"}};
    Child<Node> costCaptions[3]{{this, "lbConsumelv"}, {this, "lbConsumerk"}, {this, "lbConsumeStar"}};
    Child<Node> verbs[3]{{this, "btnUp/lbLevelUp"}, {this, "btnUp/lbRankUp"}, {this, "btnUp/lbStarUp"}};
    Child<ItemIconAmount> costItems[3]{{this, "consumeItem1"}, {this, "consumeItem2"}, {this, "consumeItem3"}};
    Child<Node> starCost{this, "nodeConsumeStar"};
    Child<ImageView> starItemIcon{starCost, "piece"};
    Child<LoadingBar> starBar{starCost, "loadingBarBg/loadingbar"};
    Child<Text> starStack{starCost, "stack"};
    Child<Button> starItemButton{starCost, "btnGetItem"};
    Child<ImageView> currencyIcon{this, "imgCurrency"};
    Child<Text> priceText{this, "txtCurrencyNum"};
    Child<Text> maximumText{this, "lvmax"};
    Child<Button> upButton{this, "btnUp"};
    Child<Node> upDot{upButton, "RedDot"};
    bool costsGems = false;
};
