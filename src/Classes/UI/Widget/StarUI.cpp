#include "Classes/UI/Widget/StarUI.h"

void StarUI::setStar(uint16_t count) {
    for (int i = 0; i < 7; ++i) stars[i]->setVisible(i < count);
}

void SwitchUI::initFields() {
    btnOn->setClickListener([this](Widget*) { onBtnClick(); });
    btnOff->setClickListener([this](Widget*) { onBtnClick(); });
    setSwitchBtn(on);
}

void SwitchUI::setSwitchBtn(bool state) {
    on = state;
    btnOn->setVisible(on);
    btnOff->setVisible(!on);
}
