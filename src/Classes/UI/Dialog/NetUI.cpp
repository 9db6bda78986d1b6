#include "Classes/UI/Dialog/NetUI.h"

#include "Classes/UI/Dialog/DisconnectUI.h"
#include "Classes/UI/Dialog/NetWaitingUI.h"
#include "Classes/UI/Dialog/NoticeUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/events.h"
#include "account/events.h"
#include "net/NetHandler.h"
#include "net/events.h"
#include "world/GameWorld.h"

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
        const std::string& reason = DisconnectUI::whyNoServer;
        DisconnectUI::showUI(reason.empty() ? DisConnectType::noNetwork : DisConnectType::noServer, reason);
    });
    listeners.on<std::string>(qd::ev::ShowNotSaved, [](std::string* reason) {
        if (reason) DisconnectUI::showUI(DisConnectType::notSaved, *reason);
    });
    listeners.add(qd::ev::ShowTimeOut, [](Event&) { DisconnectUI::showUI(DisConnectType::timeOut); });
    listeners.on<qd::ev::LoginNotices>(qd::ev::ShowLoginNotice, [](qd::ev::LoginNotices* notices) {
        if (notices) NoticeUI::show(*notices);
    });
    listeners.add("ReturnMainScene", [](Event&) {
        if (returnMainScene && qd::GameWorld::getInstance()) returnMainScene();
    });
    net().resendUnasked();  // no dialog comes while a scene loads
}

void NetUI::onExit() {
    Node::onExit();
    listeners.clear();
}
