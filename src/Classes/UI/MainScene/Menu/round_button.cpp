#include "Classes/UI/MainScene/Menu/round_button.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/Utils/CustomLoader.h"
#include "Classes/Utils/SpriteFactory.h"

Button* makeRoundButton(Str name, Str picture, Str pressedPicture, Str labelKey) {
    SpriteFactory::getInstance()->addSpriteFrames(picture);
    SpriteFactory::getInstance()->addSpriteFrames(pressedPicture);
    Button* button = Button::create(picture, pressedPicture);
    button->setName(name);
    if (auto* label = dynamic_cast<Button*>(CustomLoader::createNode("csd/editorcommon/ButtonLabel.csb"))) {
        label->setTitleText(getUIString(labelKey));
        label->setX(button->getContentSize().width / 2);
        button->addChild(label);
    }
    return button;
}
