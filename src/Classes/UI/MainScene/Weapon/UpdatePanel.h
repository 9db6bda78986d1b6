#pragma once

#include "Classes/UI/MainScene/Growth/ItemIconAmount.h"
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
    Button* getRankTab() const { return tabs[1].button; }

    void initFields() override;

 private:
    struct Tab {
        Tab(KLWidget* screen, Str name, Str label, Str cost, Str verb)
            : button(screen, name),
              caption(button, label),
              chosenCaption(button, label + "2"),
              costCaption(screen, cost),
              buttonCaption(screen, "btnUp/" + verb) {}
        Child<Button> button;
        Child<Node> dot{button, "RedDot1"};
        Child<Node> caption;
        Child<Node> chosenCaption;
        Child<Node> costCaption;
        Child<Node> buttonCaption;
    };

    const Tab& currentTab() const { return tabs[int(operation) - 1]; }
    void showTray(bool canGrow);
    void setUpStarItem(unsigned itemId, uint16_t needed);

    Tab tabs[3]{{this, "LvlupButton", "txtLvlUp", "lbConsumelv", "lbLevelUp"},
                {this, "DegupButton", "txtDegUp", "lbConsumerk", "lbRankUp"},
                {this, "StarUpButton", "txtStarUp", "lbConsumeStar", "lbStarUp"}};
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

    Operation operation = Operation::level;
};
