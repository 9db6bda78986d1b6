#pragma once

#include "Classes/UI/Screen.h"

// Seven star slots, of which the first ones shine.
class StarUI : public Screen<StarUI> {
 public:
    void setStar(uint16_t count);

 private:
    Child<Node> stars[7]{{this, "starbg1/star"}, {this, "starbg2/star"}, {this, "starbg3/star"}, {this, "starbg4/star"},
                         {this, "starbg5/star"}, {this, "starbg6/star"}, {this, "starbg7/star"}};
};

// On or off; a tap changes it. It tells nobody: whoever needs its state asks.
class SwitchUI : public Screen<SwitchUI> {
 public:
    void setSwitchBtn(bool on);
    void initFields() override;

    // --- Kept for other callers ---
    bool isOn() const { return on; }

 private:
    void onBtnClick() { setSwitchBtn(!on); }

    Child<Button> btnOn{this, "btnOn"};
    Child<Button> btnOff{this, "btnOff"};
    bool on = true;
};
