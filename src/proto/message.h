// Every operation of the server is one small class: its fields, what its request says and what its reply tells.
//
//     struct MessageChipSmelt : Message<MessageChipSmelt, 319> {
//         std::vector<Id> chipList;
//         uint64_t smelt = 0;
//
//         void write(Body& body) const { body.ids("chipList", chipList); }
//         void read(In in) { in.optional<uint64_t>("smelt", smelt); }
//     };
//
// and one line in its feature's list of replies. A message whose request begins otherwise writes its own
// toJsonString().
#pragma once
#include "proto/ServerMessage.h"
#include "proto/json.h"

namespace qd {

// One log line for all that a reader missed.
void reportFaults(int op, const ReplyFaults& faults);

class GameAccount;
class GameAvatar;
class GamePartner;
class GameWeapon;
class GameWorld;
class GeneralGameObject;
struct Nobody;  // a reply that says only "done", or goes to whoever asked

// To: the class that handles the reply. The world is found without a key; any other is named by the reply.
template <class M, int Op, class To = GameAccount>
struct Message : ServerMessage {
    using Receiver = To;
    static constexpr int op = Op;
    static constexpr const char* receiverKey = std::is_same_v<To, GameWorld> ? nullptr : "dest";
    static constexpr bool isOnlyNested = false;  // comes inside another reply, never by itself

    Message() : ServerMessage(Op, 0, 0, MessageType::reply) {}
    static Ref<M> create(MessageType type, Id receiverId = 0) {
        auto message = Ref<M>::adopt(new M);
        message->messageType = type;
        message->receiverId = receiverId;
        return message;
    }

    bool needsHandler() const override { return !std::is_same_v<To, Nobody>; }

    std::string toJsonString() const override {
        Body body;
        body.envelope(*this);
        self().write(body);
        return body.text();
    }

    // Also for a reply inside another reply.
    static Ref<M> decode(In in) {
        const Id receiver = M::receiverKey ? in.at(M::receiverKey).id() : 0;
        auto message = M::create(MessageType::reply, receiver);
        message->copySessionFields();
        message->read(in);
        return message;
    }
    static Ref<M> createFormJson(const char* text) {
        JsonText reply(text);
        auto message = M::decode(reply.root());
        reportFaults(Op, reply.faults);
        return message;
    }

    void write(Body&) const {}
    void read(In) {}

 private:
    const M& self() const { return static_cast<const M&>(*this); }
};

}  // namespace qd
