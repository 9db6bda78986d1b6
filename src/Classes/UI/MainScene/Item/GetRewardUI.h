#pragma once

#include "Classes/UI/GetRewardData.h"
#include "Classes/UI/MainScene/Item/ItemButtonUI.h"

namespace qd {
class GameAvatar;
class GamePartner;
}  // namespace qd

// Shows what the player has gained: currencies first, then items.
//
//     auto* popup = newWidget<GetRewardUI>();
//     popup->setData(rewards);
//     popup->easeShow();
class GetRewardUI : public Screen<GetRewardUI> {
 public:
    void setData(const GetRewardData&);  // leaves out what has an amount of 0
    void easeShow();                     // once it is open, a tap beside it closes it too
    void easeHide();

    void initFields() override;

 private:
    Child<Widget> backdrop{this, "panelBg"};
    Child<Node> rays{this, "rays"};
    Child<ImageView> ribbon{this, "titlePlate"};
    Child<ImageView> sheet{this, "imgBg"};
    Child<Text> title{this, "lbTitle"};
    Child<ImageView> listFrame{this, "imgScroll"};
    Child<ScrollView> list{this, "scrollReward"};
    Child<Button> ok{this, "btnOk"};
    bool closing = false;
};

// --- Rows of a list of rewards, all of one width ---

// An item with its name and count.
class GetItemReward : public Screen<GetItemReward> {
 public:
    void setData(uint32_t itemTemplateId, uint16_t count);
    // For the slot and the text. The sender is named "itemInfo", and its user data is the row.
    void setTouchEvent(const Widget::TouchHandler&);

    uint64_t objectId = 0;  // kept for the owner

 private:
    Child<ItemButtonUI> slot{this, "nodeItem"};
    Child<Text> text{this, "lbCount"};
};

class GetMoneyReward : public Screen<GetMoneyReward> {
 public:
    void setData(uint32_t moneyTemplateId, uint64_t amount);

 private:
    Child<ImageView> icon{this, "imgIcon"};
    Child<Text> text{this, "lbCount"};
};

// The experience of a hero or a partner, who becomes the row's user data.
class GetExpReward : public Screen<GetExpReward> {
 public:
    void setDataWithAvatar(qd::GameAvatar*, uint64_t exp);
    void setDataWithPartner(qd::GamePartner*, uint64_t exp);

 private:
    void setData(void* fighter, Str name, uint64_t exp);

    Child<ImageView> icon{this, "imgExp"};
    Child<Text> text{this, "ibExp"};
};
