#include "Classes/UI/Dialog/SystemMessageUI.h"

#include <algorithm>

#include "Classes/UI/ResourceName.h"

namespace {

constexpr float widestLine = 340;
constexpr float stillSeconds = 1;
constexpr float risingSeconds = 2;

}  // namespace

void SystemMessageUI::showText(Str text) {
    if (text.empty()) return;
    const int64_t now = Clock::get().wallMs() / 1000;
    const int64_t passed = now - lastShowTime;
    if (lastShowTime != 0 && (passed == 0 || passed == 1)) return;
    Scene* scene = Director::get().getRunningScene();
    if (!scene) return;
    lastShowTime = now;  // first: a missing layout is a message too
    auto* message = newWidget<SystemMessageUI>();
    scene->addChild(message);
    message->setText(text);
    message->autoHide();
}

void SystemMessageUI::initFields() {
    setScale(2);
    messageLabel = Text::create("", ResourceName::fontWQYWMH, 30, widestLine);
    messageLabel->setBreakAnywhere(true);
    messageLabel->setTextColor(Color3{63, 63, 63});
    addChild(messageLabel);
}

// The panel grows with a text that needs more lines than it was drawn for.
void SystemMessageUI::setText(Str text) {
    messageLabel->setString(text);
    const Size panel = background->getContentSize();
    const float needed = messageLabel->getContentSize().height + 32;
    if (needed > panel.height) background->setContentSize({panel.width, needed});
}

void SystemMessageUI::autoHide() {
    const Size window = Director::get().getVisibleSize();
    const float reach = background->toWorld({0, background->getContentSize().height}).y - getY();
    const float highest = window.height - reach;  // from there on the text would leave the window
    setPosition(window.width / 2, std::min(window.height / 2, highest));
    runAction(sequence(delay(stillSeconds),
                       moveTo(risingSeconds, {window.width / 2, std::min(window.height * 0.8f, highest)}),
                       call([this] { moveEnd(); })));
    for (Node* part : {static_cast<Node*>(messageLabel), static_cast<Node*>(background)}) {
        part->runAction(sequence(delay(stillSeconds), fadeOut(risingSeconds)));
    }
}
