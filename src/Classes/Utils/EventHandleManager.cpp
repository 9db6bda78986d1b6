#include "Classes/Utils/EventHandleManager.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/NetUI.h"
#include "Classes/UI/SystemMessageUI.h"
#include "account/GameAccount.h"
#include "world/GameWorld.h"

namespace {

void tellLost(NetUI::Lost how) {
    if (NetUI::showDisconnected) NetUI::showDisconnected(how);
}

}  // namespace

EventHandleManager* EventHandleManager::getInstance() {
    static auto* only = new EventHandleManager;
    return only;
}

void EventHandleManager::addCustomEventListener(Str name, Fn<Event&> callback) {
    listeners.add(name, std::move(callback));
}

void EventHandleManager::startEventHandle() {
    addCustomEventListener("SocketDisConnectEvent", [](Event&) {
        if (qd::GameAccount* account = qd::getCurrentGameAccount()) account->updateBattleHeartbeat(true);
    });
    addCustomEventListener("SocketDisConnectPassiveEvent", [](Event&) { tellLost(NetUI::Lost::socket); });
    addCustomEventListener("SocketServerConnectFailEvent", [](Event&) {
        Events::get().dispatch("ReChoose");
        tellLost(NetUI::Lost::socketNotReached);
    });
    addCustomEventListener("showSocketInDisconnectEvent",
                           [](Event&) { SystemMessageUI::showText(getUIString("STR_SOCKET_IN_DISCONNECT")); });
}
