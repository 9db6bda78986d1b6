#include "Classes/UI/MainScene/Router.h"

#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"

namespace {

constexpr float doubleTapSeconds = 0.25f;

// The second half of a double tap in the town would land on the new screen, and close it more often than not.
void ignoreSecondTap() {
    const MainSceneUIManager* screens = MainSceneUIManager::getInstance();
    if (!screens->getRootNode() || screens->getRuningNodesCount() > 0) return;
    screens->getRootNode()->addChild(routing::makeTouchBlocker(doubleTapSeconds), screens->getMaxLocalZorder() + 1);
}

}  // namespace

Node* routing::makeTouchBlocker(float seconds) {
    Panel* blocker = make<Panel>();
    blocker->setContentSize(Director::get().getWindowSize());
    blocker->setTouchEnabled(true);
    blocker->runAction(sequence(delay(seconds), removeSelf()));
    return blocker;
}

void routing::open(Str className, Opening how, std::function<bool(KLWidget&)> fill) {
    MainSceneUIManager* screens = MainSceneUIManager::getInstance();
    KLWidget* open = how == Opening::inPlace ? screens->findNode(className) : nullptr;
    if (open && open->isVisible()) {
        if (fill) fill(*open);
        return;
    }
    const auto show = [how, fill = std::move(fill)](KLWidget* screen) {
        if (!screen || (fill && !fill(*screen))) return;
        ignoreSecondTap();
        how == Opening::alone ? screen->replaceShow() : screen->show();
    };
    const bool isBuilt = !layoutPathOf(className).empty();
    if (how == Opening::atOnce && isBuilt) return show(screens->getNode(className));
    screens->loadNode(className, show, how != Opening::fresh);
}

bool routing::passesGate(const char* feature) {
    if (!feature || account().isOpenByFunctionName(feature)) return true;
    FunctionOpenPanelUI::showFuntionOpenTips(feature);
    return false;
}
