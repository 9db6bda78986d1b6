#include "Classes/UI/MainScene/Collection/collect_rows.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/UI/MainScene/Growth/looks.h"
#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/UI/hands_at_rest.h"
#include "Classes/UI/looks.h"
#include "Classes/Utils/UITools.h"

void CollectTitle::setInfo(Str text) {
    label->setString(text);
    refreshImage();
}

// The sign is drawn for a text of 84.
void CollectTitle::refreshImage() {
    const Size size = sign->getContentSize();
    sign->setContentSize({size.width - 84 + label->getContentSize().width, size.height});
}

void CollectAttributeArt::setAttributeInfo(uint16_t id, std::pair<float, float> value) {
    const auto* attribute = qd::getTemplate<qd::AttributeTemplate>(id);
    if (!attribute) return;
    setImage(attribute->collectIcon);
    nameText->setString(attribute->name);
    setValue(CollectAttribute::getAttributeInfo(id, value));
}

void CollectAttributeArt::setImage(Str picture) {
    if (!picture.empty()) showPicture(icon, picture);
}

void CollectAttributeArt::setValue(Str text) {
    auto* label = make<NumericLabel>(Align::left, &digits::mainFont, text);
    label->setAnchorPoint({0, 0});
    label->setPosition(icon->getContentSize().width, 0);
    valueHolder->addChild(label);
}

// Some bonuses grow by tenths, also those of whole attributes.
std::string CollectAttribute::getAttributeInfo(uint16_t id, std::pair<float, float> value) {
    qd::AttributeTemplate attribute = attributeRow(id);
    if (qd::wholePart(value.first * 10) % 10 != 0) attribute.showType.clear();
    return valueAndGain(attribute, value, value).value;
}

// The arrow lies in the blanks behind the bracket.
void CollectAttribute::showNext(Str text) {
    if (text.empty()) return;
    const float behindValue = valueText->getContentSize().width;
    nextText->setVisible(true);
    nextText->setString("(      " + text + " )");
    nextText->setX(nextText->getPosition().x + behindValue);
    arrow->setVisible(true);
    arrow->setX(arrow->getPosition().x + behindValue + 8);
}

void PartnerProperItem::setData(Str current, Str next) {
    currentText->setString(current);
    nextText->setString(next);
    nextText->setVisible(!next.empty());
    for (Node* trimming : trimmings) trimming->setVisible(!next.empty());
}

// --- A cell of the grid ---

void CollectPartner::initFields() {
    icon->setTouchListener([this](Widget*, TouchType type) { onTouch(type); });
}

void CollectPartner::setIcon(Str picture) { showPicture(icon, picture); }

void CollectPartner::setBox(Str picture) {
    if (!picture.empty()) showPicture(frame, picture);
}

void CollectPartner::setLv(int level) {
    levelText->setString(std::to_string(level));
    levelPlate->setVisible(true);
}

void CollectPartner::setStar(int count) { UITools::showStar(starRow, count); }

void CollectPartner::setMissing(Str hint) {
    hintText->setString(hint);
    setGrey(icon, true);
    setGrey(frame, true);
}

// A drag belongs to the grid, and ends here as cancelled.
void CollectPartner::onTouch(TouchType type) {
    if (callBack && type == TouchType::ended) callBack();
    if (callBack) return;
    tellUntilNextPress(*icon, type, [this](bool on) {
        bubble->setVisible(on);
        setLocalZOrder(on ? 100 : 0);
    });
}
