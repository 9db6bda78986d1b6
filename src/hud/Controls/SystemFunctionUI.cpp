#include "hud/Controls/SystemFunctionUI.h"

#include "guide/GuideEvent.h"

void SystemFunctionUI::wire() {
    tap(pauseButton, [] { raise(ev::Pause, true); });
    tap(autoFightButton, [this] { toggleAutoFight(); });
    autoFightButton->setVisible(false);
}

void SystemFunctionUI::setAutoFightShouldVisiable(bool allowed) {
    autoFightAllowed = allowed;
    if (!allowed) autoFightButton->setVisible(false);
}

void SystemFunctionUI::toggleAutoFight() {
    autoFight = !autoFight;
    autoFightButton->setHighlighted(autoFight);
    raise(ev::SetAutoFight, bool{autoFight});
}

void SystemFunctionUI::guideAutoFightButtonClick(GuideEvent* step) {
    if (autoFightButton->isVisible()) {
        autoFightButton->setScale(1);
        toggleAutoFight();
    }
    step->onComplete();
}
