#include "Classes/UI/Dialog/DisconnectUI.h"

#include <algorithm>

#include "Classes/Template/StringTemplate.h"
#include "net/NetHandler.h"

namespace {

constexpr int inFront = 10002;

struct Kind {
    const char* content;
    const char* button;
    const char* event;  // null: the last request goes out again
    const char* title = "STR_DISCONNECT_TITLE";
};

Kind kindOf(DisConnectType type) {
    switch (type) {
        case DisConnectType::timeOut:
            return {"STR_DISCONNECT_CONTENT1", "STR_DISCONNECT_BUTTON1", nullptr};
        case DisConnectType::noNetwork:
            return {"STR_DISCONNECT_CONTENT2", "STR_DISCONNECT_BUTTON2", nullptr};
        case DisConnectType::socketClosed:
            return {"STR_SOCKET_DISCONNECT", "OK", "SocketDisConnectPassiveHandlerEvent"};
        case DisConnectType::socketFailed:
            return {"STR_SOCKET_DISCONNECT_FAIL", "OK", "SocketConnectFailHandlerEvent"};
        case DisConnectType::notSaved:
            return {"", "UI_TRY_AGAIN", nullptr, "UI_NOT_SAVED"};
        case DisConnectType::noServer:
            return {"", "UI_TRY_AGAIN", nullptr, "UI_NO_SERVER"};
    }
    return {"", "", nullptr};
}

void act(const Kind& kind) { kind.event ? Events::get().dispatch(kind.event) : net().reSendMessage(); }

}  // namespace

void DisconnectUI::showUI(DisConnectType type, Str reason) {
    Scene* scene = Director::get().getRunningScene();
    if (!scene) return;
    if (DisconnectUI* open = offerToResend(*scene); open && !kindOf(type).event) return open->setType(type, reason);
    auto* dialog = newWidget<DisconnectUI>();
    dialog->setType(type, reason);
    scene->addChild(dialog, inFront);
}

// One is enough, however many requests fail meanwhile: each further one would send the same request once more.
DisconnectUI* DisconnectUI::offerToResend(const Scene& scene) {
    for (const auto& child : scene.getChildren()) {
        auto* dialog = dynamic_cast<DisconnectUI*>(child.get());
        if (dialog && !dialog->confirmed && !kindOf(dialog->type).event) return dialog;
    }
    return nullptr;
}

void DisconnectUI::initFields() {
    const Size visible = Director::get().getVisibleSize();
    setScale(2);
    setPosition(visible.width / 2, visible.height / 2);
    tap(connect, 0.95f, [this] { confirm(); });
}

void DisconnectUI::setType(DisConnectType newest, Str reason) {
    type = lastType = newest;
    title->setString(getUIString(kindOf(type).title));
    content->setString(reason.empty() ? getUIString(kindOf(type).content) : reason);
    connect->setTitleText(getUIString(kindOf(type).button));
    fitSheet();
}

// A reason may name a long path: the sheet is as high as its text needs.
void DisconnectUI::fitSheet() {
    constexpr float lowest = 220;
    constexpr float aroundText = 112;  // title and button
    const Size size = sheet->getContentSize();
    const float height = std::max(lowest, content->getContentSize().height + aroundText);
    const float more = height - size.height;
    sheet->setContentSize({size.width, height});
    for (Node* part : std::initializer_list<Node*>{sheet, content}) part->setY(part->getY() + more / 2);
    for (Node* part : std::initializer_list<Node*>{plate, title}) part->setY(part->getY() + more);
    setY(getY() - more / 2 * getScale());
}

void DisconnectUI::confirm() {
    if (std::exchange(confirmed, true)) return;
    retain();
    autorelease();       // its own handlers can finish
    removeFromParent();  // before the answer comes, which may stop all actions
    act(kindOf(lastType));
    if (type != lastType && kindOf(type).event) act(kindOf(type));  // else its match would never end
}
