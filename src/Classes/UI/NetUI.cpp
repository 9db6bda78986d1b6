#include "Classes/UI/NetUI.h"

#include "Classes/UI/NetWaitingUI.h"
#include "Classes/UI/SystemMessageUI.h"
#include "Classes/UI/events.h"

void NetUI::onEnter() {
    Node::onEnter();
    listeners.add(qd::ev::ShowNetWait, [](Event&) { NetWaitingUI::showUI(); });
    listeners.add(qd::ev::HideNetWait, [](Event&) { NetWaitingUI::hideUI(); });
    listeners.add(ev::showLoadUI, [](Event&) { NetWaitingUI::showLoadingUI(); });
    listeners.add(ev::hideLoadUI, [](Event&) { NetWaitingUI::hideUI(); });
    listeners.on<std::string>(qd::ev::ShowSysMsg, [](std::string* text) {
        if (text) SystemMessageUI::showText(*text);
    });
    listeners.add(qd::ev::ShowNoNetwork, [](Event&) {
        if (showDisconnected) showDisconnected(Lost::noNetwork);
    });
    listeners.add(qd::ev::ShowTimeOut, [](Event&) {
        if (showDisconnected) showDisconnected(Lost::timeOut);
    });
    listeners.on<qd::ev::LoginNotices>(qd::ev::ShowLoginNotice, [](qd::ev::LoginNotices* notices) {
        if (notices && !notices->empty() && showNotices) showNotices(*notices);
    });
    listeners.add("ReturnMainScene", [](Event&) {
        if (returnMainScene) returnMainScene();
    });
}

void NetUI::onExit() {
    Node::onExit();
    listeners.clear();
}
