#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/Screen.h"
#include "account/shops/GameMall.h"

// Asks whether to buy goods of the mall and, on a normal shelf, how many.
class MallGoodsConfirmUI : public Screen<MallGoodsConfirmUI> {
 public:
    bool initWithGameGoods(uint32_t goodsId, const qd::GameMallShelf&);  // false for what is sold or unknown

    void initFields() override;
    void refresh() override;

 private:
    int mostToBuy() const;
    void setCount(int wanted);
    void buy();

    Child<ItemButtonUI> item{this, "item"};
    Child<Text> nameText{this, "txtTitle"};
    Child<Text> limitText{this, "txtLimit"};
    Child<Node> descriptionBackground{this, "imgDescBg"};
    Child<Text> description{this, "txtDesc"};
    Child<Node> counter{this, "counter"};
    Child<Text> mostText{counter, "txtMax"};
    Child<Node> separator{counter, "txtSep"};
    Child<Text> countText{counter, "txtBuyNum"};
    Child<Button> moreButton{counter, "btnAdd"};
    Child<Button> lessButton{counter, "btnSub"};
    Child<Button> mostButton{counter, "btnMax"};
    Child<Text> priceText{this, "txtMoney"};
    Child<ImageView> moneyIcon{this, "imgMoney"};
    Child<Text> paidWith{this, "paidWith"};
    Child<Button> buyButton{this, "btnBuy"};
    Child<Button> closeButton{this, "btnClose"};
    Child<Widget> backdrop{this, "shader"};

    qd::GameGoods goods;
    const qd::IMallShelfTemplate* shelf = nullptr;
    int count = 1;
};
