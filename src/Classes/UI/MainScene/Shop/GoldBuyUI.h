#pragma once

#include "Classes/UI/Screen.h"
#include "Classes/UI/Widget/NumericLabel.h"

namespace qd {
struct MessageCostFinace;
}

void offerGold();  // opens the screen, or says that there is no more today

// Changes gems into gold, so many times a day, and lists what the last request brought.
class GoldBuyUI : public Screen<GoldBuyUI> {
 public:
    void refreashData(const qd::MessageCostFinace* bought);

    void initFields() override;
    void refresh() override { refreashData(nullptr); }

 private:
    void onOneBuy();
    void onManyBuy();

    Child<Button> closeButton{this, "guanbibtn"};
    Child<Button> onceButton{this, "Button_2"};
    Child<Button> batchButton{this, "Button_2_Copy"};
    Child<Text> timesText{this, "times"};
    Child<Text> priceText{this, "zuanshinum"};
    Child<Text> goldText{this, "jinbinum"};
    Child<Node> results{this, "Node_2"};
    Child<ScrollView> resultList{results, "ScrollView_1"};
};

// One purchase of that list.
class GetGoldItemUI : public Screen<GetGoldItemUI> {
 public:
    void setRatio(Str text);  // "1" shows none
    void setGold(Str text) { goldText->setString(text); }
    void setSuperMoney(Str text) { priceText->setString(text); }
    void initFields() override;

 private:
    Child<Text> priceText{this, "txtDiamond"};
    Child<Text> goldText{this, "txtGold"};
    Child<Node> ratioHolder{this, "txtRatio"};
    Child<Node> lucky{this, "Image_16"};
    Child<Node> times{this, "x"};
    NumericLabel* ratio = nullptr;
};

// Asks whether to make all the purchases that still have the next one's price, ten at most.
class ContinueBuyGoldUI : public Screen<ContinueBuyGoldUI> {
 public:
    void initFields() override;

 private:
    void buy();

    Child<Text> priceText{this, "Image_24/txtDiamond"};
    Child<Text> goldText{this, "Image_24/txtGold"};
    Child<Text> countText{this, "Image_24/txtCount"};
    Child<Button> okButton{this, "Image_24/OKbtn"};
    Child<Button> cancelButton{this, "Image_24/canclebtn"};
    int count = 0;
    int64_t total = 0;
};
