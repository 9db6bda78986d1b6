#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/Rows.h"
#include "Classes/UI/Tabs.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "account/shops/GameMall.h"

// The tab of a shelf.
class MallShelfItem : public Screen<MallShelfItem> {
 public:
    void initWithGameShelf(const qd::GameMallShelf&);

 private:
    Child<ImageView> plainLook{this, "panel/plain"};
    Child<ImageView> chosenLook{this, "panel/chosen"};
    Child<Text> names[2]{{plainLook, "name"}, {chosenLook, "name"}};
};

// A crate of the mall, around its own 0,0.
class ShelfGoodsItem : public Screen<ShelfGoodsItem> {
 public:
    void initWithGoods(uint32_t goodsId, const qd::Ref<qd::GameMallShelf>&);
    void initFields() override;
    void refresh() override;

 private:
    void choose();

    Child<ImageView> crate{this, "imgBg"};
    Child<ItemButtonUI> item{this, "item"};
    Child<Text> countText{this, "txtNum"};
    Child<Text> nameText{this, "txtTitle1"};
    Child<Text> oldPrice{this, "txtMoney1"};
    Child<Node> strike{this, "strike"};
    Child<Text> priceText{this, "txtMoney2"};
    Child<ImageView> moneyIcon{this, "imgMoney2"};
    Child<Node> flag{this, "flag"};
    Child<ImageView> flagWords{flag, "imgTag"};
    Child<Text> limitText{this, "txtLimit"};
    Child<Node> vipHolder{this, "vip"};
    Child<Text> vipText{this, "txtVIP"};
    Child<Node> soldStamp{this, "imgSold"};
    NumericLabel* vipLevel = nullptr;

    uint32_t goodsId = 0;
    qd::Ref<qd::GameMallShelf> shelf;
};

// Two crates, one above the other.
class ShelfColumn : public Screen<ShelfColumn> {
 public:
    void setGoods(const std::vector<uint32_t>& goodsIds, const qd::Ref<qd::GameMallShelf>&);

 private:
    Child<ShelfGoodsItem> crates[2]{{this, "upper"}, {this, "lower"}};
};

// The mall: a stall without a keeper, with a tab for each shelf.
class MallMainUI : public Screen<MallMainUI> {
 public:
    void refreshShelfs();
    void showShelf(qd::GameMallShelf&);

    void initFields() override;
    void onEnter() override;
    void onExit() override;
    void setVisible(bool) override;

 private:
    void askAgainAfter(Str key, int seconds);
    void showPurses();
    void restock();

    Rows<ShelfColumn, std::vector<uint32_t>> columns{this, "itemsPanel", {310, 380}, Way::horizontal};
    Child<Node> moreLeft{this, "moreLeft"};
    Child<Node> moreRight{this, "moreRight"};
    Child<Node> controls{this, "controls"};
    Child<Node> slate{controls, "slate"};
    Child<Text> restockCaption{slate, "txtRefresh"};
    Child<Text> restockTime{slate, "txtRefreshTime"};
    Child<Button> restockButton{controls, "btnRefresh"};
    Child<MallShelfItem> signs[5]{
        {controls, "shelf1"}, {controls, "shelf2"}, {controls, "shelf3"}, {controls, "shelf4"}, {controls, "shelf5"}};
    Tabs tabs{this,
              {"controls/shelf1/panel", "controls/shelf2/panel", "controls/shelf3/panel", "controls/shelf4/panel",
               "controls/shelf5/panel"}};

    std::vector<qd::Ref<qd::GameMallShelf>> shelves;  // of the tabs
    qd::Ref<qd::GameMallShelf> shown;
};
