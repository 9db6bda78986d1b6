// The growth fund, and the gift for the first payment. Signing in stands with the tasks.
#pragma once
#include "proto/account_record_readers.h"
#include "proto/message.h"
#include "proto/record_readers.h"

namespace qd {

struct MessageFirstPayReward : Message<MessageFirstPayReward, 318> {
    RewardData reward;

    void read(In in) {
        const In told = in.at("reward");
        readRewardList(told.at("item"), reward);
        readFinanceList(told.at("finance"), reward);
        told.optional<int64_t>("superMoney", reward.superMoney);
    }
};

struct MessageBuyFund : Message<MessageBuyFund, 330> {
    uint32_t investTmplId = 0;

    void write(Body& body) const { body.FIELDS(investTmplId); }
    void read(In in) { in.REQUIRED(investTmplId); }
};

struct MessageFundRewardInfo : Message<MessageFundRewardInfo, 331> {
    GameFund fund;

    void write(Body& body) const { body.FIELDS(fund.investTmplId); }
    // Of several funds the last one names them all; the payouts of each that is bought come together.
    void read(In in) {
        for (const In entry : in.items("investInfo")) {
            GameFund told = readFund(entry);
            fund.investTmplId = told.investTmplId;
            fund.isOpen = told.isOpen;
            fund.prizes.merge(told.prizes);
        }
    }
};

struct MessageFundGetReward : Message<MessageFundGetReward, 332> {
    uint32_t investTmplId = 0;
    uint32_t prizeTmplId = 0;
    RewardData reward;

    void write(Body& body) const { body.FIELDS(investTmplId, prizeTmplId); }
    void read(In in) {
        const In prize = in.at("prizedInfo");
        prize.REQUIRED(investTmplId, prizeTmplId);
        readFinanceList(prize.at("financeList"), reward);
        readRewardList(prize.at("itemList"), reward);
    }
};

}  // namespace qd
