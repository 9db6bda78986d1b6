/*
 * Lays out the wall and the heading row of a page and passes on a tap on the way back. initFields
 * places the button, and refresh lines the other children up with it, so a child added later joins
 * the row when refresh next runs. Depth keeps the layers apart: blurred picture 1, visible image
 * 9, row 10.
 */
#include "Classes/UI/Widget/Background1UI.h"

#include "Classes/UI/MsgName.h"

namespace {

constexpr int blurTag = 10001;
constexpr int zHeader = 10;

}  // namespace

void Background1UI::initFields() {
    const float halfHeight = Director::get().getVisibleSize().height * 0.5f;  // the window in layout units
    returnButton->setLocalZOrder(zHeader);
    returnButton->setY(halfHeight * 0.9435f);
    if (!backgroundImage->isVisible()) return;
    backgroundImage->setAnchorPoint({0, 0});
    backgroundImage->setLocalZOrder(zHeader - 1);
    // Moves evenly from -180 at a half height of 540 to 0 at 720; 630 gives -90.
    backgroundImage->setPosition(0, -180 * (1 - (halfHeight - 540) / 180));
    setBlurBackground("ui/background/stage.png");
}

void Background1UI::refresh() {
    for (const auto& child : getChildren()) {
        if (child.get() == backgroundImage || child->getTag() == blurTag) continue;
        child->setLocalZOrder(zHeader);
        child->setY(returnButton->getY());
    }
}

void Background1UI::setBackground(Str file) { backgroundImage->setPicture(file); }

void Background1UI::setBackgroundColor(Color3 colour) { backgroundImage->setColor(colour); }

void Background1UI::setBlurBackground(Str file) {
    // The tag finds the picture set before, so a second call replaces it.
    if (Node* last = getChildByTag(blurTag)) removeChild(last);
    const Size window = Director::get().getWindowSize();
    Sprite* picture = Sprite::create(file);
    picture->setContentSize({window.width * 0.5f, window.height * 0.5f});
    picture->setAnchorPoint({0, 0});
    addChild(picture, 1, blurTag);
}

Widget::TouchHandler Background1UI::onLocateTouchCallback(Str name) {
    if (name != "onTouchBtnReturn") return {};
    return [this](Widget* button, TouchType type) { onTouchBtnReturn(button, type); };
}

void Background1UI::onTouchBtnReturn(Widget* button, TouchType type) {
    if (type == TouchType::moved) return;
    // Every type but began that gets here restores the full size; only ended raises the message.
    button->setScale(type == TouchType::began ? 0.9f : 1);
    if (type == TouchType::ended) raise(MsgName::clickReturnButton);
}
