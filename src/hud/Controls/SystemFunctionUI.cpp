#include "hud/Controls/SystemFunctionUI.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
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

void SystemFunctionUI::decideAutoFightVisible() {
    autoFightButton->setVisible(autoFightAllowed);
    if (autoFight) raise(ev::SetAutoFight, true);  // as she came in, nobody heard it
}

void SystemFunctionUI::toggleAutoFight() {
    autoFight = !autoFight;
    autoFightButton->setHighlighted(autoFight);
    raise(ev::SetAutoFight, bool{autoFight});
}

void SystemFunctionUI::startUnseen() {
    if (autoFight || !autoFightAllowed || autoFightButton->isShown()) return;
    toggleAutoFight();
    SystemMessageUI::showText(getUIString("UI_AUTO_ON"));
}

void SystemFunctionUI::guideAutoFightButtonClick(GuideEvent* step) {
    if (autoFightButton->isVisible()) {
        autoFightButton->setScale(1);
        toggleAutoFight();
    }
    step->onComplete();
}
