#include "Classes/Object/CutScene/CutSceneBlackFrame.h"

void CutSceneBlackFrame::initFields() {
    setScale(2);
    top->setPosition(0, Director::get().getVisibleSize().height / getScale() + getBarHeight());
    bottom->setPosition(0, -getBarHeight());
}

void CutSceneBlackFrame::onShow() {
    if (leaving) return;
    slide(0, [this] {
        if (showCallback) showCallback();
    });
}

void CutSceneBlackFrame::onHide() {
    if (std::exchange(leaving, true)) return;
    slide(getBarHeight(), [this] {
        const Ref<Node> kept = this;
        hideCallback ? hideCallback() : removeFromParent();
    });
}

void CutSceneBlackFrame::slide(float outside, Fn<> then) {
    constexpr float seconds = 0.5f;
    top->stopAllActions();
    bottom->stopAllActions();
    top->runAction(moveTo(seconds, {0, Director::get().getVisibleSize().height / getScale() + outside}));
    bottom->runAction(sequence(moveTo(seconds, {0, -outside}), call(std::move(then))));
}
