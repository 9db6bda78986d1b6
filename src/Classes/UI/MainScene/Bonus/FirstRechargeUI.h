#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/Popup.h"

// Advertises the gift for the first payment, and hands it out.
class FirstRechargeUI : public Screen<FirstRechargeUI> {
 public:
    void refreashData();

    void initFields() override;
    void refresh() override { refreashData(); }

 private:
    struct Slot {
        Slot(KLWidget* screen, Str itemName, Str captionName)
            : item(screen, "bg/" + itemName), caption(screen, "bg/" + captionName) {}
        Child<ItemButtonUI> item;
        Child<Text> caption;
    };

    void act(int status);

    Child<Widget> backdrop{this, "backdrop"};
    Popup body{this, "bg", 0.5f};
    Child<Button> closeButton{this, "bg/btnClose"};
    Child<Button> button{this, "bg/btnRecharge"};
    Child<Text> buttonText{button, "txt"};
    Child<ImageView> picture{this, "bg/img"};
    Slot slots[4]{
        {this, "Item1", "Text_7"}, {this, "Item2", "Text_8"}, {this, "Item3", "Text_9"}, {this, "Item4", "Text_10"}};
    std::string captions[2];  // before the payment, and while the gift waits
};
