#pragma once
#include "core/GameMessage.h"
#include "core/event.h"

namespace qd {

// What a receiver does with each reply and timer. The handler of a class gets only messages of that class.
//
//     void addStageReplies(ReplyTable<GameAccount>& replies) {
//         replies.on(handle_taskReward);                    // void handle_taskReward(GameAccount&, MessageTaskReward&)
//         replies.say<MessageWorship>(ev::WorshipFinished);  // nothing changes; the screens hear of it
//     }
template <class T>
class ReplyTable : public MessageHandlingLogic<T> {
 public:
    template <class M>
    void on(void (*handle)(T&, M&)) {
        this->registerHandler(numberOf<M>(), [handle](T* receiver, GameMessage* message) {
            auto* reply = dynamic_cast<M*>(message);
            if (!reply) return -1;
            handle(*receiver, *reply);
            return 0;
        });
    }

    // The reply goes along with an event that carries its class.
    template <class M, class Payload>
    void say(Ev<Payload> event) {
        this->registerHandler(numberOf<M>(), [event](T* receiver, GameMessage* message) {
            auto* reply = dynamic_cast<M*>(message);
            if (!reply) return -1;
            if constexpr (std::is_same_v<Payload, M>) {
                emit(*receiver, event, *reply);
            } else {
                emit(*receiver, event);
            }
            return 0;
        });
    }

 private:
    template <class M>
    static constexpr int numberOf() {
        if constexpr (requires { M::op; }) {
            return M::op;
        } else {
            return M::Type;
        }
    }
};

}  // namespace qd
