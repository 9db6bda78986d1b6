// Fetching mail, reading it, and taking what is attached.
#pragma once
#include "proto/account_record_readers.h"
#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

struct MessageMail : Message<MessageMail, 245, GameWorld> {
    using Message::Message;

    std::vector<MailTmp> mails;

    void read(In in) {
        for (const In mail : in.items("mails")) mails.push_back(readMail(mail));
    }
};

struct MessageReadMail : Message<MessageReadMail, 246, GameWorld> {
    using Message::Message;

    std::string mailId;

    void write(Body& body) const { body.put("mailId", mailId); }
    void read(In in) { in.optionalText("mailId", mailId); }
};

struct MeaasgeGetAttachment : Message<MeaasgeGetAttachment, 247, GameWorld> {
    using Message::Message;

    std::string mailId;
    RewardData reward;  // what was added, not the new totals

    void write(Body& body) const { body.put("mailId", mailId); }
    void read(In in) {
        in.optionalText("mailId", mailId);
        in.optional<int64_t>("superMoney", reward.superMoney);
        readRewardList(in.at("items"), reward);
        readFinanceList(in.at("finance"), reward);
    }
};

}  // namespace qd
