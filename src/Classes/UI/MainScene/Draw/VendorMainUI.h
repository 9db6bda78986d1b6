#pragma once

#include "Classes/UI/Screen.h"

struct GuideEvent;
namespace qd {
struct VendorTemplate;
}

// One machine of the luck draw. Its card shows what it offers, and slides up to the buttons on its back.
class VendorItemUI : public Screen<VendorItemUI> {
 public:
    void setTitleFrame(Str picture);
    void setMachine(Str picture);
    void setVendorItemData(const qd::VendorTemplate&);

    Button* getViewButton() const { return stepUpButton; }
    Button* getBuyOneButton() const { return oneButton; }
    void guideViewButton(GuideEvent*);
    void guideBuyOnceButton(GuideEvent*) { turn(false); }

    void initFields() override;
    void update(float) override;

 private:
    // The price of one turn, or when it is free. Both faces of the card have it.
    struct TurnLine {
        TurnLine(const Child<Node>& card, Str suffix);

        Child<Text> freeCount;
        Child<Text> freeTime;
        Child<Text> cost;
        Child<ImageView> money;
        Child<Node> timeCaption;
        Child<Text> countCaption;
    };

    void showOneTurn();
    void showPreview();
    int64_t secondsToWait() const;
    void turn(bool isTen);

    Child<ImageView> machine{this, "machine"};
    Child<ImageView> titleFrame{this, "Image_178"};
    Child<Text> nameText{this, "txtName"};
    Child<Text> nameShade{this, "txtNameShade"};
    Child<Panel> window{this, "Panel_1"};
    Child<Node> card{window, "Node_4"};
    Child<ImageView> itemFrame{card, "itemFrame"};
    Child<ImageView> itemIcon{card, "itemIcon"};
    Child<Text> promise{card, "txtRewardDes"};
    TurnLine lines[2]{{card, ""}, {card, "2"}};
    Child<Text> tenPromise{card, "txtFreeCountOrTime3"};
    Child<Text> tenCost{card, "txtCost3"};
    Child<ImageView> tenMoney{card, "gold3"};
    Child<Node> preview{card, "Node_3"};
    Child<Button> handle{card, "btnReturn"};
    Child<Button> stepUpButton{card, "btndetails"};
    Child<Button> oneButton{card, "btnbuy1"};
    Child<Button> tenButton{card, "btnbuy10"};

    const qd::VendorTemplate* vendor = nullptr;
};

// The penny machines on the pier.
class VendorMainUI : public Screen<VendorMainUI> {
 public:
    void setVendorData();
    VendorItemUI* getVendorItemUI(int kind) const { return machines[kind == 2 || kind == 3 ? kind - 1 : 0]; }

    void initFields() override;

    // --- Kept for other callers ---
    void guideDiamondLotteryViewButton(GuideEvent* event) { machines[1]->guideViewButton(event); }
    void guideDiamondLotteryFreeOneButton(GuideEvent* event) { machines[1]->guideBuyOnceButton(event); }

 private:
    Child<VendorItemUI> machines[3]{{this, "vendorItem1"}, {this, "vendorItem2"}, {this, "vendorItem3"}};
};
