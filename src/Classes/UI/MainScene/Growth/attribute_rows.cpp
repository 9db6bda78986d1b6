#include "Classes/UI/MainScene/Growth/attribute_rows.h"

#include <cmath>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/Utils/UITools.h"

void WeaponUpAttr::setData(Str name, Str value, Str gain) {
    nameText->setString(name);
    valueText->setString(value);
    gainText->setString(gain);
    gainText->setVisible(!gain.empty());
    placeBehind(valueText, nameText, 3);
    placeBehind(gainText, valueText, 3);
}

void WeaponAttr0::setData(Str name, Str value, Str change, bool up, bool lessIsBetter) {
    nameText->setString(name);
    valueText->setString(value);
    changeText->setVisible(!change.empty());
    changeText->setString((up ? " +" : " -") + change);
    changeText->setTextColor(up != lessIsBetter ? Color4{25, 141, 39, 255} : Color4{220, 0, 0, 255});
    placeBehind(changeText, valueText, 0);
}

void WeaponAttr1::setData(Str name, Str value0, Str value1, AttrIconType kind) {
    nameText->setString(name);
    oldText->setString(value0);
    newText->setString(value1);
    newText->setVisible(kind != firstOnly);
    arrow->setVisible(kind != firstOnly);
    const Color4 colour = kind == orange ? Color4{252, 96, 47, 255} : Color4{0, 157, 255, 255};
    oldText->setTextColor(colour);
    newText->setTextColor(colour);
    showPicture(arrow, kind == orange ? "ui/weapon/arsenaljiantou.png" : "ui/weapon/jiantou1.png");
    placeBehind(arrow, oldText, arrow->getContentSize().width / 2 + 5);
    arrow->setX(std::trunc(arrow->getX()));
    placeBehind(newText, arrow, 5);
    newText->setX(std::trunc(newText->getX()));
}

void WeaponLevelAttr::setData(Str name, Str value, Str total) {
    nameText->setString(name);
    valueText->setString(value);
    totalText->setString(total);
    totalText->setVisible(!total.empty());
    arrow->setVisible(!total.empty());
    placeBehind(arrow, valueText, arrow->getContentSize().width + 5);
    placeBehind(totalText, arrow, 5);
}

void PropertyUpRank::setData(unsigned attributeId, float newValue, float increase) {
    setData(attributeId, newValue, newValue, increase, increase);
}

void PropertyUpRank::setData(unsigned attributeId, float newValue, float newValue2, float increase, float increase2) {
    showValues(attributeId, getAttrValueString(attributeId, newValue - increase, newValue2 - increase2),
               getAttrValueString(attributeId, newValue, newValue2));
}

void PropertyUpRank::showValues(unsigned attributeId, Str before, Str after) {
    nameText->setString(attributeRow(attributeId).name);
    oldText->setString(before);
    newText->setString(after);
    addText->setVisible(false);
}

void PropertyUpUI::setData(Str name, Str second, Str value) {
    nameText->setString(name);
    secondText->setString(second);
    valueText->setString(value);
    plus->setVisible(!value.empty());
    placeBehind(secondText, nameText, 5);
    placeBehind(plus, secondText, 5);
    placeBehind(valueText, plus, 0);
}
