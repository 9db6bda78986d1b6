#pragma once

#include "Classes/UI/MainScene/Bag/GetItemUI.h"
#include "Classes/UI/MainScene/Bag/ItemInfoUI.h"
#include "Classes/UI/Popup.h"

// Explains an item, wherever it is asked about. Its one button tells where to get it, or sets it into a gene; where
// there is nothing to do, "OK" takes its place.
class ItemDetailsUI : public Screen<ItemDetailsUI> {
 public:
    void refreashData(uint32_t itemTemplateId, uint16_t count, GeneSlot slot = {});

    // The label slides to the left, and where to get the item appears beside it; and back.
    void showGetItemUI();
    void hideGetItemUI();

    // --- The tutorial ---
    Button* getButton() const { return okButton->isVisible() ? okButton : button; }
    void guideButtonClick(GuideEvent*);

    void initFields() override;
    void refresh() override;
    void onGainFocus() override;

 private:
    void setBtnSource();
    void setBtnOk();
    void setBtnEquip();
    void showWhatIsNext();
    void setButton(Str textKey, Fn<> act, bool isReady = true, Str feature = "");
    void setIntoGene();

    Popup body{this, "root", 0.5f};
    Child<Widget> backdrop{this, "panel"};
    Child<Node> leftPlace{this, "root/leftPos"};
    Child<Node> rightPlace{this, "root/rightPos"};
    Child<Node> tips{this, "root/tipsNode"};
    Child<ItemInfoUI> itemInfo{tips, "itemInfo"};
    Child<Button> button{tips, "button"};
    Child<Text> buttonText{button, "txt"};
    Child<Button> okButton{tips, "btnOk"};
    Child<GetItemUI> sources{this, "root/getItemNode"};

    uint32_t templateId = 0;
    uint16_t count = 0;
    GeneSlot geneSlot;
};
