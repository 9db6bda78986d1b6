// Fetching mail, reading it, and taking what is attached.
#pragma once
#include "proto/account_record_readers.h"
#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

struct MessageMail : Message<MessageMail, 245, GameWorld> {
    std::vector<MailTmp> mails;

    void read(In in) {
        for (const In mail : in.items("mails")) mails.push_back(readMail(mail));
    }
};

struct MessageReadMail : Message<MessageReadMail, 246, GameWorld> {
    std::string mailId;

    void write(Body& body) const { body.FIELDS(mailId); }
    void read(In in) { in.OPTIONAL(mailId); }
};

struct MeaasgeGetAttachment : Message<MeaasgeGetAttachment, 247, GameWorld> {
    std::string mailId;
    RewardData reward;  // what was added, not the new totals

    void write(Body& body) const { body.FIELDS(mailId); }
    void read(In in) {
        in.OPTIONAL(mailId);
        in.optional<int64_t>("superMoney", reward.superMoney);
        readRewardList(in.at("items"), reward);
        readFinanceList(in.at("finance"), reward);
    }
};

}  // namespace qd
