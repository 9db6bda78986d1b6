#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/Screen.h"
#include "proto/account_records.h"

// Asks whether to buy one crate of a trader.
class PurchaseConfirmUI : public Screen<PurchaseConfirmUI> {
 public:
    bool initWithGoods(const qd::GameGoods&);  // false for what is sold or unknown

    void initFields() override;
    void refresh() override;

 private:
    void buy();

    Child<ItemButtonUI> item{this, "item"};
    Child<Text> nameText{this, "txtName"};
    Child<Text> ownedText{this, "txtOwnNum"};
    Child<Text> description{this, "txtDesc"};
    Child<Node> descriptionBackground{this, "Image_5"};
    Child<Text> countText{this, "txtBuyNum"};
    Child<ImageView> moneyIcon{this, "imgMoney"};
    Child<Text> priceText{this, "txtMoney"};
    Child<Text> paidWith{this, "paidWith"};
    Child<Button> buyButton{this, "btnConfirm"};
    Child<Button> closeButton{this, "btnClose"};
    Child<Widget> backdrop{this, "panelShade"};

    qd::GameGoods goods;
};
