#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"
#include "Classes/UI/Widget/NumericLabel.h"

namespace qd {
struct GameFund;
struct GameFundPrize;
}  // namespace qd

// A payout of a fund.
class GrowthFundRewardItem : public Screen<GrowthFundRewardItem> {
 public:
    void initWithFundPrize(const qd::GameFundPrize* prize);
    void updateRewardStatus();
    void initFields() override;

 private:
    const qd::GameFundPrize* prize() const;
    void collect();

    Child<Text> moneyText{this, "txtMoney"};
    Child<Text> levelText{this, "txtLevel"};
    Child<ItemButtonUI> item{this, "item0"};
    Child<ItemButtonUI> things[2]{{this, "things0"}, {this, "things1"}};
    Child<Button> button{this, "btnReward"};
    Child<Node> collectCaption{button, "txtReward"};
    Child<Node> collectedCaption{button, "txtOver"};
    uint32_t fundId = 0, prizeId = 0;
};

// A fund's terms and its payouts.
class GrowthFundUI : public Screen<GrowthFundUI> {
 public:
    void initWithFund(const qd::GameFund* fund);
    void updateBoughtStatus();

    void initFields() override;

 private:
    void buy();

    Child<Widget> backdrop{this, "panelShader"};
    Popup body{this, "bg", 0.5f};
    Child<Button> closeButton{this, "bg/btnClose"};
    Child<ImageView> moneyIcon{this, "bg/imgMoney"};
    Child<Text> priceText{this, "bg/txtComsume"};
    Child<Button> buyButton{this, "bg/btnBuy"};
    Child<Node> buyCaption{buyButton, "txtBuy"};
    Child<Node> boughtCaption{buyButton, "txtOver"};
    Child<Node> ratioHolder{this, "bg/txtRatio"};
    Child<Node> priceHolder{this, "bg/txtConsume2"};
    Child<Node> returnHolder{this, "bg/txtReturn"};
    Child<Node> vipHolder{this, "bg/txtVip"};
    Child<Node> moreBelow{this, "bg/Image_84"};
    Rows<GrowthFundRewardItem, uint32_t> prizes{this, "bg/panelItems", {544, 64}};
    NumericLabel* ratio = nullptr;
    NumericLabel* price = nullptr;
    NumericLabel* sum = nullptr;
    NumericLabel* vipLevel = nullptr;
    uint32_t fundId = 0;
};
