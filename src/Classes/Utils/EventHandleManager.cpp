#include "Classes/Utils/EventHandleManager.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/DisconnectUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/events.h"
#include "account/GameAccount.h"
#include "account/errands/events.h"
#include "account/events.h"
#include "account/survival/events.h"
#include "net/NetHandler.h"
#include "net/socket_events.h"
#include "proto/survival_messages.h"
#include "world/GameWorld.h"

EventHandleManager* EventHandleManager::getInstance() {
    static auto* only = new EventHandleManager;
    return only;
}

void EventHandleManager::addCustomEventListener(Str name, Fn<Event&> callback) {
    listeners.add(name, std::move(callback));
}

void EventHandleManager::startEventHandle() {
    addCustomEventListener(qd::ev::frequencyBattleHeartbeat.name,
                           [](Event&) { net().survivalHeartbeat(qd::GameWorld::getInstance()->heartbeatCount); });
    addCustomEventListener(qd::ev::SocketDisConnectEvent.name, [](Event&) {
        if (qd::GameAccount* account = qd::getCurrentGameAccount()) account->updateBattleHeartbeat(true);
    });
    listeners.on<qd::MessageSurvivalServerEnd>(qd::ev::SurvivalServerEndEvent, [](qd::MessageSurvivalServerEnd* end) {
        SystemMessageUI::showText(getUIString(end->reason));
    });
    listeners.on<uint32_t>(qd::ev::PartnerTaskTimeOver, [](uint32_t* chapterId) {
        if (chapterId) net().checkPartnerTaskStatus(*chapterId, false);
    });
    listeners.on<uint32_t>(qd::ev::PartnerTaskExpried, [](uint32_t* chapterId) {
        if (chapterId) net().partnerTaskExpriedUpdate(*chapterId, false);
    });
    // What a level opens, wherever its news arrives: in a fight, in the town, or on the way there.
    listeners.on<qd::IdInt>(qd::ev::AvatarClothesUnlock, [](qd::IdInt* place) {
        if (place) net().avatarClothesUnlock(place->id, place->value);
    });
    listeners.on<qd::IdInt>(qd::ev::PartnerEquipUnlock, [](qd::IdInt* place) {
        if (place) net().partnerEquipUnlock(place->id, place->value);
    });
    addCustomEventListener(qd::ev::SocketDisConnectPassiveEvent.name,
                           [](Event&) { DisconnectUI::showUI(DisConnectType::socketClosed); });
    addCustomEventListener(qd::ev::SocketServerConnectFailEvent.name, [](Event&) {
        raise(ev::ReChoose);
        DisconnectUI::showUI(DisConnectType::socketFailed);
    });
    addCustomEventListener(qd::ev::showSocketInDisconnectEvent.name,
                           [](Event&) { SystemMessageUI::showText(getUIString("STR_SOCKET_IN_DISCONNECT")); });
}
