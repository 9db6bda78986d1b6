#include "Classes/Utils/EventHandleManager.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/DisconnectUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/events.h"
#include "account/GameAccount.h"
#include "account/errands/events.h"
#include "net/NetHandler.h"
#include "world/GameWorld.h"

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
    addCustomEventListener("SocketDisConnectPassiveEvent",
                           [](Event&) { DisconnectUI::showUI(DisConnectType::socketClosed); });
    addCustomEventListener("SocketServerConnectFailEvent", [](Event&) {
        raise(ev::ReChoose);
        DisconnectUI::showUI(DisConnectType::socketFailed);
    });
    addCustomEventListener("showSocketInDisconnectEvent",
                           [](Event&) { SystemMessageUI::showText(getUIString("STR_SOCKET_IN_DISCONNECT")); });
    listeners.on<uint32_t>(qd::ev::PartnerTaskTimeOver, [](uint32_t* chapterId) {
        if (chapterId) net().checkPartnerTaskStatus(*chapterId, false);
    });
    listeners.on<uint32_t>(qd::ev::PartnerTaskExpried, [](uint32_t* chapterId) {
        if (chapterId) net().partnerTaskExpriedUpdate(*chapterId, false);
    });
}
