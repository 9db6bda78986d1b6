#include "Classes/UI/Widget/TalkConversation.h"

#include "Classes/UI/KeyRing.h"
#include "Classes/Utils/SpriteFactory.h"
#include "engine/widgets/key_mark.h"

void TalkConversation::initFields() {
    portrait->setVisible(false);
    secondPortrait->setVisible(false);
    secondPanel->setVisible(false);
    nameLeftX = speaker->getX();
    nameRightX = 2 * box->getX() + speaker->getContentSize().width;
    iconLeftX = portrait->getX();
    iconRightX = 2 * box->getX() - iconLeftX;
    TapPlace* place = make<TapPlace>();
    place->isOnly = true;
    constexpr float margin = 6;  // between the words and the ring
    const Size words = more->getContentSize();
    place->setPosition(-margin, 0);
    place->setContentSize({words.width + 2 * margin, words.height});
    more->addChild(place);
    KeyMark::putEnter(*place, true);
}

void TalkConversation::setData(Str name, Str words, Str picture, int newSide) {
    speech->setString(words);
    if (newSide != side) turnTo(newSide);
    if (!picture.empty()) {
        portrait->setVisible(false);  // the one before doesn't belong to the new name
        SpriteFactory::getInstance()->loadTexture(portrait, picture,
                                                  whileAlive([this] { portrait->setVisible(true); }));
    }
    if (!name.empty()) speaker->setString(name);
}

void TalkConversation::hangBelow(float barHeight) {
    setY(Director::get().getWindowSize().height - getScaleY() * (getContentSize().height + barHeight));
}

void TalkConversation::turnTo(int newSide) {
    side = newSide;
    const bool mirrored = side != ownSide;
    box->setScaleX(mirrored ? -1 : 1);
    portrait->setScaleX(mirrored ? -1 : 1);
    portrait->setX(mirrored ? iconRightX : iconLeftX);
    speaker->setAnchorPoint({mirrored ? 1.0f : 0.0f, 1});
    speaker->setAlignment(mirrored ? Align::right : Align::left);
    speaker->setX(mirrored ? nameRightX : nameLeftX);
}
