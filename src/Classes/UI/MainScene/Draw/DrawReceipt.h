// What a turn of the luck draw has brought. A new fighter or weapon gets its card before its prize shows.
#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/Screen.h"
#include "proto/shop_messages.h"

// Around the prizes: what was bought, and the buttons to leave or to turn again.
class DrawReceipt {
 public:
    DrawReceipt(KLWidget* screen, bool isTen);
    bool show(uint32_t tmplId);  // false for an unknown machine

 private:
    KLWidget* screen;
    bool isTen;
    uint32_t vendorId = 0;
    Child<Node> before{screen, "txt1"};
    Child<Text> nameText{screen, "txtName"};
    Child<Node> after{screen, "txt2"};
    Child<Text> cost{screen, "txtCost"};
    Child<ImageView> money{screen, "gold"};
    Child<Button> okButton{screen, "btnOk"};
    Child<Button> againButton{screen, "btnBuy"};
};

class VendorReward1UI : public Screen<VendorReward1UI> {
 public:
    void setRewardData(const qd::MessageVendorBuy&);
    void initFields() override;

 private:
    void reveal();

    DrawReceipt receipt{this, false};
    Child<Node> place{this, "place1"};
    Child<ItemButtonUI> prize{place, "item1"};
    Child<Node> light{this, "light"};
    Child<Node> rays{this, "rays"};
    bool waitsForCard = false;
};

class VendorReward10UI : public Screen<VendorReward10UI> {
 public:
    void setRewardData(const qd::MessageVendorBuy&);
    void initFields() override;

 private:
    void showGetHero();  // lets the prizes pop in, up to the next card
    ItemButtonUI* buttonOf(size_t index);

    DrawReceipt receipt{this, true};
    Child<Node> shade{this, "shade"};
    Child<Node> rays{this, "rays"};
    std::vector<qd::BuyRewardItemInfo> prizes;  // in the order of the buttons
    size_t next = 0;
    std::optional<size_t> announced;  // the last whose card was shown
};
