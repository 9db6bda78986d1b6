#include "Classes/UI/MainScene/Adventure/DoubleRewardBadge.h"

#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/schedules/AccountSchedules.h"

namespace {

const qd::LimitActivityContent* festival() {
    return account().schedules().getActContentTmplByStageId(qd::DoubleRewardType::adventure);
}

}  // namespace

DoubleRewardBadge::DoubleRewardBadge(KLWidget* screen, Str buttonName, Str bubbleName, Str wordsName)
    : screen(screen),
      button(screen, buttonName),
      bubble(screen, buttonName + "/" + bubbleName),
      words(screen, buttonName + "/" + bubbleName + "/" + wordsName) {}

void DoubleRewardBadge::wire() {
    hideWords();
    button->setTouchListener([this](Widget*, TouchType type) {
        if (type == TouchType::moved) return;
        button->setScale(type == TouchType::began ? 0.9f : 1);
        if (type == TouchType::began && festival()) sayWords(festival()->contentDes);
        if (type == TouchType::ended) hideWords();
    });
}

void DoubleRewardBadge::refresh() { button->setVisible(festival() != nullptr); }

void DoubleRewardBadge::sayWords(Str text) {
    constexpr float shortest = 55;
    words->setString(text);
    const float width = words->getContentSize().width;
    bubble->setContentSize({width >= shortest ? width + 40 : 70, bubble->getContentSize().height});
    words->setPosition(bubble->getContentSize().width / 2, words->getY());
    bubble->stopAllActions();
    bubble->setVisible(true);
    bubble->setOpacity(0);
    bubble->runAction(sequence(fadeIn(0.1f), delay(1.8f), fadeOut(0.6f)));
}
