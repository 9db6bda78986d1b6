#pragma once

#include <vector>

#include "Classes/UI/Screen.h"
#include "Classes/UI/Widget/NumericLabel.h"

namespace qd {
class GameAccount;
}
class TipsUI;

// A place in the bar for a currency that a shop trades in. A tap offers more of it, or says what pays it.
class ResourceBarItem {
 public:
    ResourceBarItem(KLWidget* bar, Str path);

    // Shows this currency, with a plus when more of it can be bought; 0 hides the place.
    void setMoneyId(const qd::GameAccount*, uint32_t id);
    void updateMonay(const qd::GameAccount&);

 private:
    void onTap();
    void hideTips();

    Child<Widget> panel;
    Child<Node> countHolder{panel, "count"};
    Child<Sprite> icon{panel, "imgMoney"};
    Child<Button> add{panel, "btnAdd"};
    NumericLabel* count = nullptr;
    uint32_t moneyId = 0;
    Weak<TipsUI> tips;
};

// The strip at the top of the town with gold, gems and energy. A tap on one of them offers more.
class ResourceBarUI : public Screen<ResourceBarUI> {
 public:
    // A shop's own currencies in place of the usual three; the first two of them.
    void showSpecialPanel(const std::vector<uint32_t>& moneyIds);
    void showNormalPanel();
    // The third place holds one of these.
    void showEnergy();
    void showVigour();
    static void showVigourInTown(bool shown);  // a page whose battles cost it is open, or has closed
    void refreashData() { refresh(); }

    void initFields() override;
    void refresh() override;
    ClickHandler onLocateClickCallback(Str name) override;
    TouchHandler onLocateTouchCallback(Str name) override;

 private:
    // What refills by itself up to a limit: "87/120". More than the limit is written in gold.
    struct Stock {
        void show(uint64_t amount, int limit);

        Child<Node> panel;
        Child<Node> limitHolder;
        Child<Node> amountHolder{panel, "curr"};
        NumericLabel* amountLabel = nullptr;
        NumericLabel* limitLabel = nullptr;
    };

    Child<Node> normalPanel{this, "panelNormal"};
    Child<Node> goldHolder{normalPanel, "panelGold/gold"};
    Child<Node> gemsHolder{normalPanel, "panelDiamond/superMoney"};
    Stock energy{{normalPanel, "panelVit"}, {normalPanel, "panelVit/vit"}};
    Stock vigour{{normalPanel, "panelVigour"}, {normalPanel, "panelVigour/vigour"}};
    NumericLabel* gold = nullptr;
    NumericLabel* gems = nullptr;

    Child<Node> specialPanel{this, "panelCurrency"};
    ResourceBarItem specials[2]{{this, "panelCurrency/panelMoney0"}, {this, "panelCurrency/panelMoney1"}};
};
