#pragma once

#include "Classes/UI/Screen.h"

namespace qd {
class GameEquip;
}

// A chip that might go into a place, with what it would change. Highlighted, it shows its buttons instead.
class EquipBagUI : public Screen<EquipBagUI> {
 public:
    void refreashData(const qd::GameEquip*, uint8_t group);
    void setNormal() { showChoice(false); }
    void setHighlighted() { showChoice(true); }
    void setIsShowMark(bool show) { newMark->setVisible(show); }
    uint64_t getChipId() const { return chipId; }

    void setClickEvent(Fn<> act) { tap(panel, 1, std::move(act)); }
    void setBtnLookClickEvent(Fn<> act) { tap(lookButton, std::move(act)); }
    void setBtnChangeClickEvent(Fn<> act) { tap(changeButton, std::move(act)); }
    void setBtnDischargeClickEvent(Fn<> act) { tap(dischargeButton, std::move(act)); }
    Button* getChangeButton() const { return changeButton; }

    void initFields() override { setNormal(); }

 private:
    void showChoice(bool chosen);
    void showChanges(const qd::GameEquip&);

    Child<Widget> panel{this, "panel"};
    Child<ImageView> frame{this, "frame"};
    Child<ImageView> icon{frame, "icon"};
    Child<Text> nameText{this, "name"};
    Child<Node> fittedMark{this, "isEquip"};
    Child<Node> highlight{this, "choose"};
    Child<Node> newMark{this, "tixing"};
    Child<Button> lookButton{this, "btnLook"};
    Child<Button> changeButton{this, "btnChange"};
    Child<Node> swapCaption{changeButton, "txt"};
    Child<Node> fitCaption{changeButton, "txt1"};
    Child<Button> dischargeButton{this, "btnDischarge"};
    Child<Text> attackCaption{this, "atkTxt"};
    Child<Text> attackChange{this, "atk"};
    Child<Text> defenceCaption{this, "defTxt"};
    Child<Text> defenceChange{this, "def"};

    uint64_t chipId = 0;
    uint64_t fittedId = 0;  // in its place now
    uint8_t group = 0;
};
