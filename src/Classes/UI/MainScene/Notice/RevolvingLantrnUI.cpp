#include "Classes/UI/MainScene/Notice/RevolvingLantrnUI.h"

#include <algorithm>

#include "Classes/UI/Widget/RichTextUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/events.h"

namespace {

constexpr float pointsASecond = 50, margin = 16;
constexpr uint8_t stripOpacity = 215;

}  // namespace

void RevolvingLantrnUI::initFields() {
    window->setClipping(true);
    style->setVisible(false);
    strip->setOpacity(stripOpacity);
    line = RichTextUI::create({0, 0}, true);
    line->setAnchorPoint(style->getAnchorPoint());
    window->addChild(line);
    on(qd::ev::GetRevolvingLanternFinished, [this] { refreashData(); });
}

void RevolvingLantrnUI::onEnter() {
    KLWidget::onEnter();
    refreashData();
}

void RevolvingLantrnUI::refreashData() {
    if (line->hasActions()) return;
    const std::string text = account().getRevolvingLantern();
    panel->setVisible(!text.empty());
    if (!text.empty()) showContent(text);
}

void RevolvingLantrnUI::showContent(Str text) {
    const Color4 colour = style->getTextColor();
    line->setContentData(text, {colour.r, colour.g, colour.b}, style->getFontSize());

    const float windowWidth = window->getContentSize().width;
    const float way = windowWidth + line->getContentSize().width, seconds = way / pointsASecond;
    const auto goOn = [this] {
        line->stopAllActions();
        refreashData();
    };
    line->stopAllActions();
    line->setPosition(windowWidth, strip->getY());
    line->runAction(sequence(moveBy(seconds, {-way, 0}), call(goOn)));
    update(0);
    scheduleUpdate();
}

void RevolvingLantrnUI::update(float) {
    const float from = std::max(0.0f, line->getX());
    const float to = std::min(window->getContentSize().width, line->getX() + line->getContentSize().width);
    strip->setVisible(from < to);
    strip->setContentSize({to - from + 2 * margin, strip->getContentSize().height});
    strip->setX(window->getX() + (from + to) / 2);
}
