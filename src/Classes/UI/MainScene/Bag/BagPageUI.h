#pragma once

#include "Classes/UI/Tabs.h"

class ChipInfoUI;
class ItemInfoUI;
class ItemSellUI;
class ItemTableViewUI;
namespace qd {
class GameItem;
}

// The bag: a tab for each kind of item, its grid, and the label of the chosen one with what can be done with it.
class BagPageUI : public Screen<BagPageUI> {
 public:
    void refreashData(int showType);  // opens that tab, with its first item chosen

    void initFields() override;
    void refresh() override;
    void onEnter() override;
    void onExit() override;
    void onGainFocus() override;
    void onLoseFocus() override { wasCovered = true; }

    // --- Kept for other callers ---
    bool checkChipCapacity() const;  // there is room for one more

 private:
    void refreashTableView();
    void setChipCapacity(unsigned count, unsigned capacity);
    void showBagExpandDialog();
    void checkItemExpired();

    qd::GameItem* chosenItem() const;
    void refreashTips();
    void showItemTips();
    void hideItemTips();
    void showChipTips();
    void hideChipTips();
    void btnUseCallBack(unsigned count);

    void showSellNode();
    void hideSellNode();
    void showBackground();
    void hideBackground();
    void btnSellCallBack(unsigned count);

    Child<Node> beam{this, "beam"};
    Child<Node> panel{this, "Panel"};
    Tabs tabs{this,  // as the show types
              {"Panel/btnProp", "Panel/btnChip", "Panel/btnFragment", "Panel/btnMaterial", "Panel/btnGeneEquip",
               "Panel/btnBox"}};
    Child<Node> satchel{this, "tableViewBg"};
    Child<ImageView> tableBg{satchel, "Image_20"};
    Child<Node> emptyNote{satchel, "empty"};
    Child<Node> chipFoot{this, "chipFoot"};
    Child<Text> chipCount{chipFoot, "curr"};
    Child<Text> chipCapacity{chipFoot, "amount"};
    Child<Button> btnSmelt{chipFoot, "btnSmelt"};
    Child<Button> btnExpand{chipFoot, "btnExpand"};
    Child<Node> down{this, "down"};
    Child<Node> up{this, "up"};
    Child<Node> tipsPlace{this, "tipsNode"};
    Child<Node> sellPlace{this, "itemSell"};

    ItemTableViewUI* itemTable = nullptr;
    ChipInfoUI* chipTips = nullptr;
    ItemInfoUI* itemTips = nullptr;
    ItemSellUI* sellNode = nullptr;
    Panel* dimLayer = nullptr;

    int showType = 1;
    bool wasCovered = false;
    Vec2 tableBgPosition;
    Vec2 downPosition;
    Size tableSize;
};

// Two buttons that ask whether to enlarge the chip cabinet, for a layout that wants them in place of the usual dialog.
class BagExpand : public Screen<BagExpand> {
 public:
    // --- Kept for other callers ---
    void setBtnTrueCallBack(Fn<> act) { tap(yes, std::move(act)); }
    void setBtnCancelCallBack(Fn<> act) { tap(no, std::move(act)); }

 private:
    Child<Button> yes{this, "btnTrue"};
    Child<Button> no{this, "btnCancel"};
};
