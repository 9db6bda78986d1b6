#include "Classes/UI/Dialog/quit_dialog.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/events.h"

namespace {

constexpr const char* dialogName = "ExitGamePromptUI";
constexpr const char* loginDialogName = "LogInAgainPromptUI";
constexpr int inFrontOfAll = 99999;

void quit() {
    log("gameQuit gameQuit 33");
    Director::get().end();
}

void resumeBattle() { raise(ev::Resume); }

}  // namespace

void askToQuit(bool inBattle) {
    Scene* scene = Director::get().getRunningScene();
    if (!scene) return;
    if (Node* open = scene->getChildByName(dialogName)) {
        if (!inBattle) open->removeFromParent();
        return;
    }
    const std::string question = getUIString("STR_IS_QUIT_GAME");
    const std::string ok = getUIString("OK");
    const std::string cancel = getUIString("CANCEL");
    if (inBattle) {
        PromptUI::showWithCallbackInRunningScene(question, ok, cancel, quit, resumeBattle)->setName(dialogName);
        return raise(ev::Pause);
    }
    PromptUI* dialog = PromptUI::createPromptUI(question, ok, cancel, quit, {});
    dialog->setName(dialogName);
    dialog->setResourcebarShowType(ResourcebarUntouched);
    scene->addChild(dialog, inFrontOfAll);
}

void askToLogInAgain(Str reason, Fn<> logIn) {
    Scene* scene = Director::get().getRunningScene();
    if (!scene || scene->getChildByName(loginDialogName)) return;
    PromptUI* dialog =
        PromptUI::createPromptUI(reason, getUIString("UI_LOG_IN"), getUIString("UI_QUIT"), std::move(logIn), quit);
    dialog->setName(loginDialogName);
    dialog->leaveCancelToFingers();
    dialog->setResourcebarShowType(ResourcebarUntouched);
    scene->addChild(dialog, inFrontOfAll);
}
