#include "Classes/UI/MainScene/Payment/RechargeCell.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Shop/wares.h"

void RechargePanelUI::setIcon(Str picture) { showPicture(icon, picture); }

void RechargePanelUI::setPrice(uint32_t price) {
    priceText->setString(std::to_string(price) + getUIString("MONEY_CURRENCY"));
}

void RechargeCell::initFields() {
    description->setString(getUIString("STR_VIP_MONTH_CARD"));
    pressCell(this, card, [this] {
        if (callback) callback(card);
    });
}

void RechargeCell::setPriceString(int price) { priceText->setString(format(getUIString("STR_UNIT_YUAN"), {price})); }
