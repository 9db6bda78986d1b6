#include "Classes/Object/Talk/ChatPopo.h"

#include <algorithm>

#include "Classes/UI/ResourceName.h"

using namespace engine;

ChatPopo* ChatPopo::create(Node*, const std::string&) { return make<ChatPopo>(); }

bool ChatPopo::init() {
    background = NineSlice::create(ResourceName::pictureChatPopoBG, {0, 0, 480, 136}, {115, 40, 300, 70});
    background->setAnchorPoint({0, 0});
    addChild(background);
    return true;
}

void ChatPopo::updatePosition(Vec2 head) {
    constexpr float tail = 0.2f;  // of its width
    const float width = getContentSize().width;
    const float at = getParent()->toWorld(head).x;
    const bool leansLeft = at + (1 - tail) * width > Director::get().getWindowSize().width;
    const float room = std::clamp(static_cast<float>(ratio(at, width)), 0.0f, tail);
    setAnchorPoint({leansLeft ? 1 - tail : room, 0});
    setPosition(head);
    background->setX(leansLeft ? width : 0);
    background->setScaleX(leansLeft ? -1 : 1);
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
