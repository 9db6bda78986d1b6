#include "Classes/UI/MainScene/Route.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Menu/FunctionOpenPanelUI.h"
#include "Classes/UI/SystemMessageUI.h"
#include "account/GameAccount.h"
#include "world/GameWorld.h"

void routing::open(Str className, Opening how, std::function<bool(KLWidget&)> fill) {
    const auto show = [how, fill = std::move(fill)](KLWidget* screen) {
        if (!screen || (fill && !fill(*screen))) return;
        how == Opening::alone ? screen->replaceShow() : screen->show();
    };
    MainSceneUIManager* screens = MainSceneUIManager::getInstance();
    const bool isBuilt = !layoutPathOf(className).empty();
    if (how == Opening::atOnce && isBuilt) return show(screens->getNode(className));
    screens->loadNode(className, show, how != Opening::fresh);
}

bool routing::passesGate(const char* feature) {
    if (!feature) return true;
    const qd::GameAccount* account = qd::getCurrentGameAccount();
    if (account && account->isOpenByFunctionName(feature)) return true;
    if (account) FunctionOpenPanelUI::showFuntionOpenTips(feature);
    return false;
}

void routing::sayComesLater() { SystemMessageUI::showText(getUIString("UI_COMING_LATER")); }
