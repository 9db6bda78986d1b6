#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"

// How many of a stack to sell, and the gold that brings. It sends nothing itself.
class ItemSellUI : public Screen<ItemSellUI> {
 public:
    void refreashData(uint64_t itemId);  // begins with one piece
    uint64_t getGameItemId() const { return gameItemId; }
    void setBtnSellCallBack(Fn<unsigned> act) { sellCallback = std::move(act); }

    void initFields() override;

 private:
    void choose(int count);  // kept within the stack

    Child<ImageView> background{this, "background"};
    Child<ItemButtonUI> icon{background, "itemNode"};
    Child<Text> name{background, "name"};
    Child<Text> owned{background, "amount"};
    Child<Text> unit{background, "jian"};
    Child<Text> price{background, "price"};
    Child<Text> chosen{background, "sellAmount"};
    Child<Text> total{background, "total"};
    Child<Text> totalGold{background, "totalGold"};
    Child<Button> fewer{background, "btnReduce"};
    Child<Button> more{background, "btnadd"};
    Child<Button> all{background, "btnAll"};
    Child<Button> sell{background, "btnSell"};

    uint64_t gameItemId = 0;
    int sellCount = 1;
    Fn<unsigned> sellCallback;
};
