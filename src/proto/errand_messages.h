/*
 * Covers the errands that partners are sent on, from the list through refresh and start to the
 * reward. PartnerTaskMessage gives the messages about a single errand one shape: the request names
 * the chapter, and chapterId is then taken again from the errand in the reply. PartnerTaskTimer
 * stands apart as a plain GameMessage with a receiver and a sender.
 */
#pragma once
#include "proto/account_record_readers.h"
#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

struct MessagePartnerTaskList : Message<MessagePartnerTaskList, 320> {
    std::vector<PartnerTaskData> list;

    void read(In in) {
        for (const In task : in.items("list")) list.push_back(readPartnerTask(task));
    }
};

// Asks about one errand, and is told its whole state.
template <class M, int Op>
struct PartnerTaskMessage : Message<M, Op> {
    static constexpr const char* taskKey = "partnerTask";
    uint32_t chapterId = 0;
    PartnerTaskData task;

    void write(Body& body) const { body.FIELDS(chapterId); }
    void read(In in) {
        // Looked up through M, so a message that declares its own taskKey is read from that key,
        // and the others from the one above.
        task = readPartnerTask(in.at(M::taskKey));
        chapterId = task.chapterId;
    }
};

struct MessagePartnerTaskRefresh : PartnerTaskMessage<MessagePartnerTaskRefresh, 321> {};

struct MessagePartnerTaskStart : PartnerTaskMessage<MessagePartnerTaskStart, 322> {
    std::vector<uint32_t> partnerList;  // their templates

    void write(Body& body) const {
        PartnerTaskMessage::write(body);
        body.list("partnerList", partnerList);
    }
};

struct MessagePartnerTaskReward : PartnerTaskMessage<MessagePartnerTaskReward, 323> {
    RewardData reward;  // its experience is that of each partner

    // Items, money and power stand beside the errand in the reply, so they are read here, and the
    // errand itself is left to the base.
    void read(In in) {
        readRewardList(in.at("items"), reward);
        readFinanceList(in.at("finance"), reward);
        readPartnersPower(in.at("powerList"), reward);
        in.REQUIRED(reward.exp);
        PartnerTaskMessage::read(in);
    }
};

struct MessagePartnerTaskExpriedUpdate : PartnerTaskMessage<MessagePartnerTaskExpriedUpdate, 324> {};

struct MessagePartnerTaskStatus : PartnerTaskMessage<MessagePartnerTaskStatus, 325> {
    static constexpr const char* taskKey = "partnerTaskFinish";
};

// What an errand sends to the account when it is time to ask the server.
template <int N>
struct PartnerTaskTimer : GameMessage {
    static constexpr int Type = N;
    // Sets only receiver and sender; whoever creates the timer has to fill in chapterId, or it
    // stays 0.
    static Ref<PartnerTaskTimer> create(Id receiverId, Id senderId) {
        return Ref<PartnerTaskTimer>::adopt(new PartnerTaskTimer(receiverId, senderId));
    }

    uint32_t chapterId = 0;

 private:
    PartnerTaskTimer(Id receiverId, Id senderId) : GameMessage(N, receiverId, senderId) {}
};
using MessageParnterTaskTimeOver = PartnerTaskTimer<122>;
using MessageParnterTaskExpried = PartnerTaskTimer<123>;

}  // namespace qd
