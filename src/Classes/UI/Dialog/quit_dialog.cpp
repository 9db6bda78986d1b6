#include "Classes/UI/Dialog/quit_dialog.h"

#include <ranges>

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/events.h"
#include "Classes/Utils/cover.h"
#include "net/SDKHelper.h"

namespace {

constexpr const char* dialogName = "ExitGamePromptUI";
constexpr const char* loginDialogName = "LogInAgainPromptUI";
constexpr int inFrontOfAll = 99999;

void quit() {
    log("gameQuit gameQuit 33");
    Director::get().end();
}

void resumeBattle() { raise(ev::Resume); }

// The invitation to tap, or the only yellow button that lies open; null when there is none, or a choice.
const Node* whatGoesOn(bool alsoButtons) {
    const std::vector<Node*> shown = sight::shownNodes();
    const std::string invitation = getUIString("UI_TAP_TO_GO_ON");
    const Node* only = nullptr;
    for (const Node* node : shown | std::views::reverse) {
        const auto* text = dynamic_cast<const Text*>(node);
        if (text && text->getString() == invitation) return node;
        const auto* button = alsoButtons ? dynamic_cast<const Button*>(node) : nullptr;
        const bool isOpen = button && button->getPicture().find("button-primary") != std::string::npos &&
                            sight::takesTouches(*node) && !sight::coverOf(*node, sight::middleOf(*node), shown);
        if (isOpen && std::exchange(only, node)) return nullptr;
    }
    return only;
}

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
    dialog->setResourcebarShowType(ResourcebarUntouched);
    scene->addChild(dialog, inFrontOfAll);
}

void quitOnBackKey(Node* node) {
    const auto keys = Ref<KeyListener>::adopt(new KeyListener);
    keys->onKeyReleased = [](int key) {
        if (key == keyBack) SDKHelper::getInstance()->gameQuit(false);
    };
    Input::get().add(keys, node);
}

void goOnByKeys(Node* node, std::function<bool()> isFiring) {
    const auto keys = Ref<KeyListener>::adopt(new KeyListener);
    keys->onKeyPressed = [isFiring = std::move(isFiring)](int key) {
        if (key != '\r' && (key != keyFire || (isFiring && isFiring()))) return;
        const Node* target = whatGoesOn(key == '\r');
        if (!target) return;
        const Vec2 at = sight::middleOf(*target);
        for (const TouchType type : {TouchType::began, TouchType::ended}) Input::get().touch(type, at, -key);
    };
    Input::get().add(keys, node);
}
