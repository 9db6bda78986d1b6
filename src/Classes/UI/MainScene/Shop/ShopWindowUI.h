#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/Screen.h"
#include "account/shops/GameShop.h"

// A trader's stall: the keeper, the wares in two rows, and when new ones come. Arrows lead to the other traders.
class ShopWindowUI : public Screen<ShopWindowUI> {
 public:
    void showShop(const qd::GameShop& shop, bool greet) { showShopByTmplId(shop.getTemplate().tmplId, greet); }
    void showShopByTmplId(uint32_t tmplId, bool greet);
    void sayWord(Str text);
    void sayWord();  // any of the keeper's lines

    void initFields() override;
    void show() override;  // and offers to sell what is only good for that
    void onExit() override;
    void setVisible(bool) override;

 private:
    void askForGoods();
    void step(int direction);
    void refreshShopInfo();
    void showPurse();
    void showNextRestock();
    void showTimeLeft();
    void showGoods();
    void checkTouch();
    void restock();
    void timeOver(const qd::GameShop&);

    Child<Node> frame{this, "imgFrame1"};
    Child<ImageView> keeper{this, "imgMonger"};
    Child<ImageView> bubble{this, "imgSay"};
    Child<Text> bubbleText{bubble, "txtSay"};
    Child<ImageView> title{this, "ProjectNode_1/imgTitleBg"};
    Child<Button> leftButton{this, "ProjectNode_1/btnLeft"};
    Child<Button> rightButton{this, "ProjectNode_1/btnRight"};
    Child<Text> restockCaption{this, "lbRefesh"};
    Child<Text> restockTime{this, "lbRefeshTime"};
    Child<Button> restockButton{this, "btnRefresh"};
    Child<Node> moreLeft{this, "imgBorderLeft"};
    Child<Node> moreRight{this, "imgBorderRight"};
    Child<ListView> list{this, "itemList"};
    Child<Node> lamp{this, "lightSpineNode"};

    std::vector<qd::Ref<qd::GameShop>> shops;
    qd::Ref<qd::GameShop> shown;
};

// A crate of the stall, around its own 0,0.
class ShopItem : public Screen<ShopItem> {
 public:
    void initWithGoods(const qd::GameGoods&, ShopWindowUI*);
    void setGoodsOver();

    void initFields() override;
    void refresh() override;

 private:
    Child<ImageView> crate{this, "imgNormal"};
    Child<ItemButtonUI> item{this, "item"};
    Child<Text> nameText{this, "txtName"};
    Child<Text> countText{this, "txtNum"};
    Child<ImageView> moneyIcon{this, "imgMoney"};
    Child<Text> priceText{this, "txtMoney"};
    Child<Node> soldStamp{this, "imgOver"};

    qd::GameGoods goods;
    Weak<ShopWindowUI> window;
};

// Tells that a timed trader has come. A tap goes there.
class RandomShopNoticeUI : public Screen<RandomShopNoticeUI> {
 public:
    void setData(uint32_t tmplId);
    void initFields() override;
    void onGainFocus() override;

 private:
    Child<Widget> backdrop{this, "panelShader"};
    Child<Button> closeButton{this, "btnClose"};
    Child<ImageView> keeper{this, "keeper"};
    Child<Text> nameText{this, "name"};
    uint32_t traderId = 0;
};
