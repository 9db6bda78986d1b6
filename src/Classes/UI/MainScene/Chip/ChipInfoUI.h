#pragma once

#include "Classes/UI/MainScene/Chip/ChipNotes.h"
#include "Classes/UI/Screen.h"

enum class ChipTipsType {
    view = 1,    // no buttons
    bag = 2,     // it may be sold
    change = 3,  // it may be fitted, or taken out
};

// All there is to say about one chip: 300 × 400, anchored at its lower left corner. Its owner fills it and sets the
// callbacks of the buttons that it needs.
class ChipInfoUI : public Screen<ChipInfoUI> {
 public:
    // An empty sheet for a chip that isn't there. The group is that of the changing page, else -1.
    void refreashData(ChipTipsType, uint64_t chipId, int group);

    Fn<> onChange;
    Fn<> onSell;
    Fn<> onUnmount;
    Fn<> onEquip;
    Child<Widget> backdrop{this, "panelBg"};  // hidden, until an owner shows the sheet above its page

    void initFields() override;

 private:
    void setChipIsNull(bool);
    void setIcon(Str framePicture, Str iconPicture);
    void setChipName(Str name) { nameText->setString(name); }
    void setQuality(uint8_t quality);
    void setChipPosition(uint8_t position);
    void setRequireLevel(uint16_t level);
    void setBaseAttr(unsigned attributeId, float value);
    void setGold(uint64_t price) { priceText->setString(std::to_string(price)); }
    void setChipTipsType(ChipTipsType);
    void setChipTips();

    Child<Node> emptyPanel{this, "panelNull"};
    Child<Node> panel{this, "panel"};
    Child<ImageView> frame{panel, "frame"};
    Child<ImageView> icon{frame, "icon"};
    Child<Text> nameText{panel, "name"};
    Child<Text> positionText{panel, "position"};
    Child<Text> levelLabel{panel, "requireLevelTxt"};
    Child<Text> levelText{panel, "requireLevel"};
    Child<Text> baseAttrName{panel, "baseAttr"};
    Child<Text> baseAttrValue{panel, "baseAttrVal"};
    Child<Node> sellBox{panel, "bgSell"};
    Child<Text> priceText{sellBox, "gold"};
    Child<Button> changeButton{panel, "btnChange"};
    Child<Button> sellButton{panel, "btnSell"};
    Child<Button> unmountButton{panel, "btnUnmount"};
    Child<Button> equipButton{panel, "btnEquip"};
    Child<Node> tipsBack{panel, "tipsBg"};
    Child<ScrollView> tipsView{panel, "scrollView"};
    Child<Node> line{panel, "line"};
    ChipNotes notes{this, "panel"};

    Ref<Node> divider;
    Vec2 sellBoxPosition;
    Size tipsSize;
    uint64_t chipId = 0;
    int group = -1;
};
