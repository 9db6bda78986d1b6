// One line about an attribute, in the forms that the screens of growth use. Their owners fill them.
#pragma once

#include "Classes/UI/Screen.h"

// Name and value: 240 × 26, for paper.
template <class T>
class NamedValueRow : public Screen<T> {
 public:
    void setData(Str name, Str value) {
        nameText->setString(name);
        valueText->setString(value);
    }

 private:
    Child<Text> nameText{this, "attrname"};
    Child<Text> valueText{this, "attrvalue"};
};
class GeneAttrUI : public NamedValueRow<GeneAttrUI> {};
class GeneAttr2UI : public NamedValueRow<GeneAttr2UI> {};

// Name, value and what the next step adds, on the blueprint.
class WeaponUpAttr : public Screen<WeaponUpAttr> {
 public:
    void setData(Str name, Str value, Str gain);
    void setBgVisible(bool show) { background->setVisible(show); }

 private:
    Child<Node> background{this, "imgBG"};
    Child<Text> nameText{this, "txtName1"};
    Child<Text> valueText{this, "txtPos"};
    Child<Text> gainText{this, "txtTotal"};
};

// Name, value and how it compares with another weapon's.
class WeaponAttr0 : public Screen<WeaponAttr0> {
 public:
    void setData(Str name, Str value, Str change, bool up, bool lessIsBetter = false);

 private:
    Child<Text> nameText{this, "lbAttr"};
    Child<Text> valueText{this, "lbVal"};
    Child<Text> changeText{this, "lbValChange"};
};

// Name, old value, arrow and new value, in blue or orange.
class WeaponAttr1 : public Screen<WeaponAttr1> {
 public:
    enum AttrIconType { blue = 1, orange, firstOnly };
    void setData(Str name, Str value0, Str value1, AttrIconType);
    void setData(Str name, Str value) { setData(name, value, "", firstOnly); }

 private:
    Child<Text> nameText{this, "lbAttr"};
    Child<Text> oldText{this, "lbVal0"};
    Child<ImageView> arrow{this, "imgSymbol"};
    Child<Text> newText{this, "lbVal1"};
};

// Name and value; with a total also an arrow to that.
class WeaponLevelAttr : public Screen<WeaponLevelAttr> {
 public:
    void setData(Str name, Str value, Str total);

 private:
    Child<Node> arrow{this, "imgArrow"};
    Child<Text> nameText{this, "txtName"};
    Child<Text> valueText{this, "txtPos"};
    Child<Text> totalText{this, "txtTotal"};
};

// An attribute before and after, on the banner of a result.
class PropertyUpRank : public Screen<PropertyUpRank> {
 public:
    void setData(unsigned attributeId, float newValue, float increase);
    void setData(unsigned attributeId, float newValue, float newValue2, float increase, float increase2);

 private:
    void showValues(unsigned attributeId, Str before, Str after);

    Child<Text> nameText{this, "lbName"};
    Child<Text> oldText{this, "lbValOld"};
    Child<Node> arrow{this, "imgArrow"};
    Child<Text> newText{this, "lbValNew"};
    Child<Text> addText{this, "lbValAdd"};
};

// Name, value, and a plus with the increase if there is one.
class PropertyUpUI : public Screen<PropertyUpUI> {
 public:
    void setData(Str name, Str second, Str value);

 private:
    Child<Text> nameText{this, "propertyname"};
    Child<Text> secondText{this, "propertyname_Copy"};
    Child<Node> plus{this, "addhao"};
    Child<Text> valueText{this, "addvalue"};
};
