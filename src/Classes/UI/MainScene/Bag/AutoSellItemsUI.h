#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"

// Offers to sell some stacks at once: those past their date, or those that are only good for selling.
class AutoSellItemsUI : public Screen<AutoSellItemsUI> {
 public:
    void initWithItems(const std::vector<uint64_t>& itemIds);  // six are shown; the total is that of all
    Size getUISize() const { return background->getContentSize(); }

    void initFields() override;

 private:
    struct Row {
        Child<Node> node;
        Child<ItemButtonUI> icon{node, "item"};
        Child<Text> name{node, "txtName"};
        Child<Text> count{node, "txtTotal"};
    };
    void fitTo(size_t rowsShown);
    void sellAll();

    Child<Node> top{this, "top"};  // all else hangs from the pop-up's upper edge
    Child<ImageView> background{top, "imgBg"};
    Child<ImageView> well{top, "imgPanel"};
    Row rows[6]{{{top, "item1"}}, {{top, "item2"}}, {{top, "item3"}},
                {{top, "item4"}}, {{top, "item5"}}, {{top, "item6"}}};
    Child<Node> totalLabel{top, "lbMoney"};
    Child<Node> totalIcon{top, "imgMoney"};
    Child<Text> total{top, "txtMoney"};
    Child<Button> closeButton{top, "btnClose"};
    Child<Button> confirmButton{top, "btnConfirm"};

    std::vector<uint64_t> items;
    float middle = 0;
};
