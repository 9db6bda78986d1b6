#include "Classes/Object/Talk/ChatPopo.h"

#include "Classes/UI/ResourceName.h"

using namespace engine;

ChatPopo* ChatPopo::create(Node*, const std::string&) { return make<ChatPopo>(); }

bool ChatPopo::init() {
    background = NineSlice::create(ResourceName::pictureChatPopoBG, {0, 0, 480, 136}, {115, 40, 300, 70});
    background->setAnchorPoint({0, 0});
    addChild(background);
    return true;
}

void ChatPopo::showConversation(const std::string& text) {
    constexpr float margin = 20;
    constexpr float tailBand = 50;
    if (textLabel) textLabel->removeFromParent();
    textLabel = Text::create(text, ResourceName::fontWQYWMH, 30, maxWidth - 2 * margin);
    addChild(textLabel);
    textLabel->setAnchorPoint({0, 1});
    textLabel->setShadow({0, 0, 0}, {2, -2});
    const Size size = textLabel->getContentSize();
    textLabel->setPosition(margin, size.height + tailBand);
    background->setContentSize({size.width + 2 * margin, size.height + tailBand + margin});
    setVisible(true);
    setContentSize(background->getContentSize());
}
