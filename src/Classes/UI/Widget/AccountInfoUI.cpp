#include "Classes/UI/Widget/AccountInfoUI.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Utils/UITools.h"
#include "Classes/Utils/portraits.h"

void AccountInfoUI::initFields() { createCircleIcon(icon); }

void AccountInfoUI::setIcon(Str picture) { showFace(icon, picture); }

void AccountInfoUI::setAccountName(Str accountName) { name->setString(accountName); }

void AccountInfoUI::setLevel(uint16_t accountLevel) { level->setString(std::to_string(accountLevel)); }

void AccountInfoUI::refreashData(Str picture, Str accountName, uint16_t accountLevel) {
    setIcon(picture);
    setAccountName(accountName);
    setLevel(accountLevel);
}

void AccountInfoUI::refreashData(uint32_t portrait, Str accountName, uint16_t accountLevel) {
    if (const auto* known = qd::getTemplate<qd::AccountIconTemplate>(portrait)) setIcon(known->icon);
    setAccountName(accountName);
    setLevel(accountLevel);
}
