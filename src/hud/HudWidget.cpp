#include "hud/HudWidget.h"

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/UI/player.h"
#include "Classes/Utils/SkeletonResourceManager.h"
#include "account/GameAccount.h"
#include "world/instance/GameInstance.h"

void HudWidget::initFields() {
    if (!std::exchange(wired, true)) wire();
}

void HudWidget::onEnter() {
    initFields();
    KLWidget::onEnter();
}

void HudWidget::onExit() {
    Widget::onExit();
    stopListening();
}

void HudWidget::pauseWithBattle() {
    on(ev::TimePause, [this] { pause(); });
    on(ev::Resume, [this] { resume(); });
}

namespace hud {

qd::GameAvatar* avatar() { return account().getCurrentGameAvatar(); }

qd::GameInstance* instance() { return BattleField::running ? BattleField::running->getGameInstance() : nullptr; }

qd::GamePartner* partnerAt(int location) { return account().getPartnerWithLocation(location); }

qd::GamePartner* activePartner(int n) {
    if (BattleField::running && !BattleField::running->views().getActivePartner(n)) return nullptr;
    return partnerAt(2 * partnerGroup() + n);
}

int partnerGroup() { return BattleField::running ? BattleField::running->views().getCurrentPartnerGroup() : 0; }

int secondsLeft() {
    const qd::GameInstance* running = instance();
    return running ? static_cast<int>(std::max<int64_t>(0, running->getCountdownRemaining() / 1000)) : 0;
}

NumericLabel* addDigits(Node* holder, const DigitFont& font, Vec2 anchor, float margin) {
    return addNumber(holder, font, anchor, margin);
}

NumericLabel* digitsInPlaceOf(Node* placeholder, const DigitFont& font, float margin) {
    placeholder->setVisible(false);
    NumericLabel* label = addDigits(placeholder->getParent(), font, placeholder->getAnchorPoint(), margin);
    label->setPosition(placeholder->getPosition());
    label->setScale(placeholder->getScale());
    return label;
}

ProgressTimer* addSweep(Node* holder, Sprite* picture, Vec2 at, int z) {
    ProgressTimer* sweep = ProgressTimer::create(picture);
    sweep->setPosition(at);
    holder->addChild(sweep, z);
    return sweep;
}

void addLoopingSkeleton(Node* holder, int skeletonId) {
    SkeletonNode* figure = createSkeleton(skeletonId);
    if (!figure) return;
    figure->setAnimation(0, "stand", true);
    holder->addChild(figure);
}

void inTurn(Node* button, Fn<> act) {
    constexpr int waitingTag = 9101;
    const Avatar* hero = BattleField::running ? BattleField::running->views().avatarView() : nullptr;
    button->stopActionByTag(waitingTag);
    if (!hero || hero->isShootable()) return act();
    button->runAction(call([button, act = std::move(act)] { inTurn(button, act); }))->setTag(waitingTag);
}

bool covers(const Node& node, const Touch& touch) {
    const Size size = node.getContentSize();
    return Rect{0, 0, size.width, size.height}.contains(node.toLocal(touch.now));
}

}  // namespace hud
