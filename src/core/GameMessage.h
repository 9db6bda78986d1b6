#pragma once
#include <functional>
#include <string>
#include <unordered_map>

#include "core/event.h"

namespace qd {

// Something a game object is asked to do, now or later. For a server's reply the type is its op code.
class GameMessage : public RefObject {
 public:
    GameMessage(int type, Id receiverId, Id senderId) : type(type), receiverId(receiverId), senderId(senderId) {}

    int type;
    Id receiverId;              // 0: the game world
    Id senderId;                // 0: it does not matter
    bool keepsItsTime = false;  // no pause of a battle puts it off
};

// Hands a due message to its receiver.
class GameMessageDeliverer {
 public:
    virtual ~GameMessageDeliverer() = default;
    virtual void deliver(GameMessage* message) = 0;
};

// The table of a receiving class: what it does for each message type.
//
//     logic.registerHandler(HeartbeatMessage::Type, &GameEffect::handle_heartbeat);
//     int GameEffect::handleMessage(GameMessage* message) { return logic.handleMessage(this, message); }
template <class T>
class MessageHandlingLogic {
 public:
    using Handler = std::function<int(T*, GameMessage*)>;

    void registerHandler(int type, Handler handler) { handlers[type] = std::move(handler); }
    bool hasHandler(int type) const { return handlers.contains(type); }

    // -1 when there is no handler.
    int handleMessage(T* receiver, GameMessage* message) const {
        if (!message) return -1;
        const auto found = handlers.find(message->type);
        return found == handlers.end() ? -1 : found->second(receiver, message);
    }

 private:
    std::unordered_map<int, Handler> handlers;
};

// A message that says all by its type: `world->enqueueMessage(HeartbeatMessage::create(id, id), 1000);`
template <int N>
class TimerMessage : public GameMessage {
 public:
    static constexpr int Type = N;
    static Ref<TimerMessage> create(Id receiverId, Id senderId) {
        return Ref<TimerMessage>::adopt(new TimerMessage(receiverId, senderId));
    }

 private:
    TimerMessage(Id receiverId, Id senderId) : GameMessage(N, receiverId, senderId) {}
};

using HeartbeatMessage = TimerMessage<100>;              // an effect's next beat
using RefreshSpellMessage = TimerMessage<102>;           // a monster chooses its spell anew
using SwitchSpellMessage = TimerMessage<104>;            // a boss changes its spell
using FrequencyServerEnergyMessage = TimerMessage<105>;  // the account asks the server for …
using MessageWeaponReloadStart = TimerMessage<106>;
using MessageWeaponReloadEnd = TimerMessage<107>;
using MessageWeaponResetAttackList = TimerMessage<108>;
using ChangeStateDeathMessage = TimerMessage<109>;  // a monster's time is up
using MessageSpellRepower = TimerMessage<110>;      // a spell has cooled down
using FrequencyServerMailMessage = TimerMessage<111>;
using MessageHpRecoveryAuto = TimerMessage<112>;
using FrequencyServerChatMsgMessage = TimerMessage<114>;
using FrequencyServerVigourMessage = TimerMessage<115>;
using VendorFreeMessage = TimerMessage<116>;
using FrequencyGetRevolvingLantrenMessage = TimerMessage<117>;  // scrolling notices
using FrequencyServerRechargeMessage = TimerMessage<118>;
using DelayMessage = TimerMessage<119>;  // an effect begins
using FrequencyBattleHeartbeatMessage = TimerMessage<121>;

class ChangeStateMessage : public GameMessage {
 public:
    static constexpr int Type = 101;
    static Ref<ChangeStateMessage> create(int state, Id receiverId, Id senderId) {
        return Ref<ChangeStateMessage>::adopt(new ChangeStateMessage(state, receiverId, senderId));
    }

    int state;

 private:
    ChangeStateMessage(int state, Id receiverId, Id senderId) : GameMessage(Type, receiverId, senderId), state(state) {}
};

// Makes the world emit an event with a text as its data; the creator fills in both.
class EventDelayMessage : public GameMessage {
 public:
    static constexpr int Type = 120;
    static Ref<EventDelayMessage> create(Id receiverId = 0, Id senderId = 0) {
        return Ref<EventDelayMessage>::adopt(new EventDelayMessage(receiverId, senderId));
    }

    std::string eventName;
    std::string text;

 private:
    EventDelayMessage(Id receiverId, Id senderId) : GameMessage(Type, receiverId, senderId) {}
};

}  // namespace qd
