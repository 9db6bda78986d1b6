#include "Classes/UI/MainScene/Notice/RevolvingLantrnUI.h"

#include "Classes/UI/Widget/RichTextUI.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "world/GameWorld.h"

namespace {

constexpr float pointsASecond = 50;

}  // namespace

void RevolvingLantrnUI::initFields() {
    panel->setClipping(true);
    style->setVisible(false);
    line = RichTextUI::create({0, 0}, true);
    line->setAnchorPoint(style->getAnchorPoint());
    panel->addChild(line);
    on(qd::ev::GetRevolvingLanternFinished, [this] { refreashData(); });
}

void RevolvingLantrnUI::onEnter() {
    KLWidget::onEnter();
    refreashData();
}

void RevolvingLantrnUI::refreashData() {
    if (line->hasActions()) return;
    qd::GameAccount* account = qd::getCurrentGameAccount();
    const std::string text = account ? account->getRevolvingLantern() : "";
    panel->setVisible(!text.empty());
    if (!text.empty()) showContent(text);
}

void RevolvingLantrnUI::showContent(Str text) {
    const Color4 colour = style->getTextColor();
    line->setContentData(text, {colour.r, colour.g, colour.b}, style->getFontSize());

    const float stripWidth = strip->getContentSize().width;
    const float way = stripWidth + line->getContentSize().width;
    const auto goOn = [this] {
        line->stopAllActions();
        refreashData();
    };
    line->stopAllActions();
    line->setPosition(strip->getX() + stripWidth / 2, strip->getY());
    line->runAction(sequence(moveBy(way / pointsASecond, {-way, 0}), call(goOn)));
}
