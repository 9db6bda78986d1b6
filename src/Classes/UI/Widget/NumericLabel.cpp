/*
 * Draws a text as a row of letter pictures from left to right. setString drops the old pictures
 * and builds new ones; a changed font, margin or opacity goes through it too, but an equal value
 * does nothing. The row decides the size of the node, while the alignment only moves its anchor.
 */
#include "Classes/UI/Widget/NumericLabel.h"

#include <algorithm>

#include "Classes/Utils/SpriteFactory.h"

using namespace engine;

NumericLabel::NumericLabel(Align alignment, const DigitFont* font, Str text, float margin, bool useFile)
    : alignment(alignment), font(font), margin(margin), useFile(useFile) {
    setString(text);
    setAlign(alignment);
}

Sprite* NumericLabel::pictureOf(char letter) const {
    const std::string picture = font->pictureOf(letter);
    if (picture.empty()) return nullptr;
    return useFile ? Sprite::create(picture) : SpriteFactory::getInstance()->createSprite(picture);
}

void NumericLabel::setString(Str shown) {
    removeAllChildren();
    text = shown;
    float x = 0;
    float height = 0;
    for (const char letter : text) {
        Sprite* picture = pictureOf(letter);
        if (!picture) {
            checkFailed("Classes/UI/NumericLabel", "setString", __LINE__, ("no picture for " + text).c_str());
            // Such a letter leaves no gap in the row but stays in the text that getString returns.
            continue;
        }
        picture->setAnchorPoint({0, 0});
        picture->setPosition(x, 0);
        picture->setOpacity(opacity);
        addChild(picture);
        x += picture->getContentSize().width + margin;
        height = std::max(height, picture->getContentSize().height);
    }
    // Takes off the margin behind the last letter: two letters 10 wide with a margin of 2 give 24
    // - 2 = 22.
    setContentSize({text.empty() ? 0 : x - margin, height});
}

void NumericLabel::setFont(const DigitFont* changed) {
    if (std::exchange(font, changed) != changed) setString(std::string(text));
}

void NumericLabel::setMargin(float changed) {
    if (std::exchange(margin, changed) != changed) setString(std::string(text));
}

void NumericLabel::setOpacity(uint8_t changed) {
    if (std::exchange(opacity, changed) != changed) setString(std::string(text));
}

void NumericLabel::setAlign(Align changed) {
    alignment = changed;
    setAnchorPoint({alignment == Align::left ? 0 : alignment == Align::right ? 1 : 0.5f, 0});
}

void NumericLabel::setNumericColor(Color3 colour) {
    setColor(colour);
    for (const auto& picture : getChildren()) picture->setColor(colour);
}

NumericLabel* addNumber(Node* holder, const DigitFont& font, Vec2 anchor, float margin) {
    auto* label = make<NumericLabel>(Align::centre, &font, "", margin);
    // Replaces the anchor from the constructor, which lies on the lower edge.
    label->setAnchorPoint(anchor);
    holder->addChild(label);
    return label;
}
