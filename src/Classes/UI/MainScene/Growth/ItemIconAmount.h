#pragma once

#include "Classes/UI/Screen.h"

// One item of a price, with how many the player has of how many it takes: 72 × 72, anchored at its lower left corner,
// the numbers hanging below. Layouts place it with "cost layout 0,0 file=csd/item/Itemiconamount.csb".
class ItemIconAmount : public Screen<ItemIconAmount> {
 public:
    void setData(unsigned itemId, unsigned needed);
    void setIsShowCanCompound(bool show) { composeMark->setVisible(show); }
    void setShowGetItemUIEvent();  // from now on a tap opens the item's details

    void initFields() override;

 private:
    Child<Node> selected{this, "imgSelected"};
    Child<Button> button{this, "btnItem"};
    Child<ImageView> icon{button, "itemIcon"};
    Child<Node> amountBack{button, "amountBg"};
    Child<Text> neededText{button, "amount"};
    Child<Text> ownedText{button, "amount0"};
    Child<Node> composeMark{this, "canCompound"};

    uint32_t itemId = 0;
    uint16_t needed = 0;
    float neededX = 0;
    float ownedX = 0;
};

// Shows the first items of a price in a row of icons, and hides the icons that are left.
void showCostItems(const Child<ItemIconAmount> (&icons)[3], const std::map<uint32_t, int>& items);
