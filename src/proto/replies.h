// Every reply the client understands, and what is done with it. Each feature has one list:
//
//     void AccountMail::addReplies(Replies& replies) {
//         replies.on(&AccountMail::handle_sendGuildMail);    // a call of one of the account's features
//         replies.on(handle_read_mail);                      // void handle_read_mail(GameWorld&, MessageReadMail&)
//         replies.say<MessageWorship>(ev::WorshipFinished);  // nothing changes; the screens hear of it
//     }
//
// A line makes its message known to the transports too. Timers are listed the same way.
#pragma once
#include <map>

#include "core/GameMessage.h"
#include "core/event.h"
#include "proto/message.h"

namespace qd {

using ReplyReader = Ref<ServerMessage> (*)(In reply);

GameAccount* getCurrentGameAccount();

class Replies {
 public:
    static const Replies& all();

    template <class T, class M>
    void on(void (*handle)(T&, M&)) {
        add<T, M>(handle);
    }
    // A reply that names no receiver comes to the world, which may have no account any more.
    template <class M>
        requires std::is_same_v<typename M::Receiver, GameWorld>
    void on(void (*handle)(GameAccount&, M&)) {
        add<GameWorld, M>([handle](auto&, M& reply) {
            if (GameAccount* account = getCurrentGameAccount()) handle(*account, reply);
        });
    }
    template <class Feature, class M>
    void on(void (Feature::*handle)(M&)) {
        add<GameAccount, M>(
            [handle](auto& account, M& reply) { (account.template feature<Feature>().*handle)(reply); });
    }
    // The reply goes along with an event that carries its class.
    template <class M, class Payload>
    void say(Ev<Payload> event) {
        add<typename M::Receiver, M>([event](auto&, M& reply) {
            if constexpr (std::is_same_v<Payload, M>) {
                raise(event, &reply);
            } else {
                raise(event);
            }
        });
    }
    // Replies without a handler. Unless their receiver is Nobody, one that arrives is an error.
    template <class... M>
    void read() {
        (addReader(M::op, decode<M>), ...);
    }

    ReplyReader readerOf(int op) const;  // null for an op without one
    template <class T>
    const MessageHandlingLogic<T>& tableOf() const {
        return table<T>();
    }

 private:
    template <class T, class M, class Handle>
    void add(Handle handle) {
        int number = 0;
        if constexpr (requires { M::op; }) {
            static_assert(std::is_base_of_v<typename M::Receiver, T>, "the message names another receiver");
            number = M::op;
            if (!M::isOnlyNested) read<M>();
        } else {
            number = M::Type;
        }
        if (table<T>().hasHandler(number)) reportTwice(number);
        table<T>().registerHandler(number, [handle](T* receiver, GameMessage* message) {
            auto* reply = dynamic_cast<M*>(message);
            if (!reply) return -1;
            handle(*receiver, *reply);
            return 0;
        });
    }
    template <class T>
    static MessageHandlingLogic<T>& table() {
        static auto* only = new MessageHandlingLogic<T>;
        return *only;
    }
    template <class M>
    static Ref<ServerMessage> decode(In reply) {
        return M::decode(reply);
    }
    void addReader(int op, ReplyReader reader);
    static void reportTwice(int op);

    std::map<int, ReplyReader> readers;
};

// Decodes a successful reply. Null when nobody knows the op, or when the reply lacks what it is about; either way
// there is one log line.
Ref<ServerMessage> readReply(int op, JsonText& text);

}  // namespace qd
