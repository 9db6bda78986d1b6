// The small parts of the collection's pages.
#pragma once

#include "Classes/UI/Screen.h"

// The title of a section, on a sign that is as wide as it needs. It is anchored at the middle of its top.
class CollectTitle : public Screen<CollectTitle> {
 public:
    void setInfo(Str text);

 private:
    void refreshImage();

    Child<Node> sign{this, "Image_1"};
    Child<Text> label{this, "Text_1"};
};

// One bonus: the picture and name of its attribute, and its value.
class CollectAttributeArt : public Screen<CollectAttributeArt> {
 public:
    void setAttributeInfo(uint16_t id, std::pair<float, float> value);

 private:
    void setImage(Str picture);
    void setValue(Str text);

    Child<ImageView> icon{this, "Image_1"};
    Child<Text> nameText{this, "name"};
    Child<Node> valueHolder{this, "Node_1"};
};

// A line of the details: a caption, a value, and in brackets that of the next step.
class CollectAttribute : public Screen<CollectAttribute> {
 public:
    void setLightHide() { stripe->setVisible(false); }
    void setInfo(Str text) { caption->setString(text); }
    void setLv(int level) { valueText->setString(std::to_string(level)); }
    void setNextLv(int level) { showNext(std::to_string(level)); }
    void setValue(uint16_t id, std::pair<float, float> value) { valueText->setString(getAttributeInfo(id, value)); }
    void setNextLvValue(uint16_t id, std::pair<float, float> value) { showNext(getAttributeInfo(id, value)); }
    static std::string getAttributeInfo(uint16_t id, std::pair<float, float> value);

 private:
    void showNext(Str text);

    Child<Node> stripe{this, "Image_29"};
    Child<Text> caption{this, "Text_1"};
    Child<Text> valueText{this, "Text_1_Copy"};
    Child<Node> arrow{this, "Image_28"};
    Child<Text> nextText{this, "Text_1_Copy_Copy"};
};

// The value of a partner's attribute, and in brackets the next, if there is one.
class PartnerProperItem : public Screen<PartnerProperItem> {
 public:
    void setData(Str current, Str next);

 private:
    Child<Text> currentText{this, "lbCurrValue"};
    Child<Text> nextText{this, "lbNextValue"};
    Child<Node> trimmings[3]{{this, "lbLeft"}, {this, "arrowImg"}, {this, "lbRight"}};
};

// A hero, partner or weapon in the grid. One that is owned can be chosen; one that isn't is grey, and tells what it
// would bring while it is pressed.
class CollectPartner : public Screen<CollectPartner> {
 public:
    void setIcon(Str picture);
    void setBox(Str picture);
    void setLv(int level);
    void setStar(int count);
    void setFocus(bool on) { focusMark->setVisible(on); }
    void setCollected(Fn<> chosen) { callBack = std::move(chosen); }
    void setMissing(Str hint);

    void initFields() override;

 private:
    void onTouch(TouchType);

    Child<ImageView> icon{this, "Image_5"};
    Child<ImageView> frame{this, "Image_4"};
    Child<Node> levelPlate{this, "Image_20"};
    Child<Text> levelText{levelPlate, "Text_1"};
    Child<Node> starRow{this, "starNode"};
    Child<Node> focusMark{this, "Image_25"};
    Child<Node> bubble{this, "bubble"};
    Child<Text> hintText{bubble, "text"};

    Fn<> callBack;
};
