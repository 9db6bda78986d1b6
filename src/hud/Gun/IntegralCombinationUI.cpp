#include "hud/Gun/IntegralCombinationUI.h"

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/TemplateManager.h"
#include "Classes/Utils/SpriteFactory.h"
#include "hud/BattleUILayer.h"

void IntegralCombinationUI::wire() {
    CountDownWidget::wire();
    bonusTitle->setOutline({139, 74, 213}, 1);
    bonusText->setOutline({139, 74, 213}, 1);
    for (Slot& slot : slots) {
        slot.head = ImageView::create();
        addChild(slot.head, -1);
        slot.hide();
    }
    setVisible(false);
    setSumTime(secondsLeft);
    on(ev::updateCombinationArray, [this](std::vector<int>& monsters) {
        combination = monsters;
        resetCombination();
    });
    on(ev::updateCombinationIndex, [this](int& index) { updateCombination(index); });
    on(ev::updateCombinationExternScore, [this](int& points) {
        bonus = points;
        bonusText->setString(std::to_string(points));
    });
}

void IntegralCombinationUI::setSumTime(int seconds) {
    secondsLeft = seconds;
    time->setVisible(seconds >= 0);
    time->setString(format("%ds", {seconds}));
}

void IntegralCombinationUI::updateCombination(int next) {
    nextSlot = next;
    for (int i = 0; i < std::ssize(slots); ++i) {
        i < std::ssize(combination) ? slots[i].show(combination[i], i == next) : slots[i].hide();
        slots[i].head->setColor(i < next ? Color3{90, 90, 110} : Color3{});
    }
}

// The heads that were done fade, and the new ones come.
void IntegralCombinationUI::resetCombination() {
    nextSlot = 0;
    if (std::exchange(first, false)) return updateCombination(0);
    for (const Slot& slot : slots) {
        for (Node* part : std::initializer_list<Node*>{slot.small, slot.big, slot.head}) {
            part->stopAllActions();
            part->runAction(sequence(fadeOut(0.5f), fadeIn(0.5f)));
        }
    }
    runAction(sequence(delay(0.5f), call([this] { updateCombination(nextSlot); })));
    sendBonusToScore();
}

void IntegralCombinationUI::sendBonusToScore() {
    const BattleUILayer* layer = BattleField::running ? BattleField::running->getUILayer() : nullptr;
    if (!layer) return;
    Text* flying = Text::create(bonusText->getString());
    flying->copyStyle(bonusText);
    flying->setAnchorPoint(bonusText->getAnchorPoint());
    flying->setPosition(bonusText->getPosition());
    flying->setScale(2);
    addChild(flying);
    flying->runAction(sequence(moveTo(0.5f, toLocal(layer->getScoreTextPos())), removeSelf()));
    raise(ev::addCombinationExternScoreEvent, int{bonus});  // before the time may be up
}

void IntegralCombinationUI::Slot::show(int monsterTmplId, bool next) const {
    small->setVisible(!next);
    big->setVisible(next);
    const Node* frame = next ? big : small;
    const float width = frame->getContentSize().width;
    head->setVisible(true);
    head->setContentSize({width, width});
    head->setPosition(frame->getPosition() + Vec2{0, next ? 0.0f : 5.0f});
    if (const auto* kind = qd::getTemplate<qd::MonsterTemplate>(monsterTmplId)) {
        SpriteFactory::getInstance()->loadTexture(head, kind->icon);
    }
}

void IntegralCombinationUI::Slot::hide() const {
    for (Node* part : std::initializer_list<Node*>{small, big, head}) part->setVisible(false);
}
