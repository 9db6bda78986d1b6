#pragma once

#include "Classes/UI/Screen.h"
#include "Classes/UI/looks.h"

// The looks of an offer.
class RechargePanelUI : public Screen<RechargePanelUI> {
 public:
    void setIcon(Str picture);
    void setName(Str text) { nameText->setString(text); }
    void setDesc(Str text) { description->setString(text); }

    // --- Kept for other callers ---
    void setPrice(uint32_t price);

 protected:
    Child<Widget> card{this, "Image_1"};
    Child<ImageView> icon{card, "Image_17"};
    Child<Text> nameText{card, "Text_13"};
    Child<Text> description{card, "Text_14"};
    Child<Text> priceText{card, "Text_15"};
};

// One that can be bought, around its own 0,0.
class RechargeCell : public Screen<RechargeCell, RechargePanelUI> {
 public:
    void setInfoName(Str text) { setName(text); }
    void setPriceString(int price);
    void setReady(bool on) { showReady(card, on); }
    void isRecommend(bool on) { ribbon->setVisible(on); }
    void setCallbackTag(int index) { card->setTag(index); }
    void setCallback(Fn<Node*> act) { callback = std::move(act); }  // gets the node with that tag
    void initFields() override;

 private:
    Child<Node> ribbon{card, "Image_18"};
    Fn<Node*> callback;
};

// Two offers side by side; the last row may have one.
class RechargeRow : public Screen<RechargeRow> {
 public:
    Child<RechargeCell> cells[2]{{this, "left"}, {this, "right"}};
};
