// The account's counters: energy and vigour as they recover, what can be bought, and the sign of life from a battle.
#pragma once
#include "proto/message.h"

namespace qd {

struct MessageEnergy : Message<MessageEnergy, 1010, GameWorld> {
    int energy = 0;
    int64_t next = 0;      // when it recovers, server seconds
    // Keeps -1 when the reply has no server time, which tells that case from a real time.
    int64_t sysTime = -1;  // server seconds

    void read(In in) {
        // A reply whose energy is missing or no whole number is marked as lacking its answer,
        // whatever the other fields say.
        lacksAnswer = !in.at("energy").isWhole();
        in.REQUIRED(energy, next);
        in.optional<int64_t>("sysTime", sysTime);
    }
};

struct MessageVigour : Message<MessageVigour, 1009, GameWorld> {
    int vigour = 0;
    int64_t next = 0;

    void read(In in) {
        lacksAnswer = !in.at("vigour").isWhole();
        in.REQUIRED(vigour, next);
    }
};

// Premium money for another currency.
struct MessageCostFinace : Message<MessageCostFinace, 240, GameWorld> {
    struct Offer {
        float ratio = 0;
        int addMoney = 0;
    };
    Balance superMoney;
    Balance currentNum;  // of the currency bought
    int costCount = 0;
    int64_t costDate = 0;
    uint8_t type = 0;
    int buyCount = 0;
    // Holds as long as the reply names no other price.
    int costSuperMoney = 10;
    std::vector<Offer> buyList;

    void write(Body& body) const {
        body.put("type", uint32_t(type));
        body.FIELDS(buyCount);
    }
    // buyCount is not read back, so it keeps what was asked for. The two balances are optional and
    // may stay untold.
    void read(In in) {
        in.REQUIRED(costCount);
        in.optionalBalance("superMoney", superMoney);
        in.optionalBalance("currentNum", currentNum);
        in.REQUIRED(costDate, type);
        in.OPTIONAL(costSuperMoney);
        for (const In offer : in.items("buyList"))
            buyList.push_back({float(offer.at("ratio").real()), offer.at("addMoney").num<int>()});
    }
};

// More battles of a stage today.
struct MessageStageCostCount : Message<MessageStageCostCount, 248, GameWorld> {
    uint32_t stageId = 0;
    int costCount = 0;
    Balance superMoney;

    void write(Body& body) const { body.FIELDS(stageId); }
    // stageId is taken from the reply too, so the count can be booked on its stage without the
    // request at hand.
    void read(In in) {
        in.REQUIRED(costCount, stageId);
        in.optionalBalance("superMoney", superMoney);
    }
};

struct MessageVipPoints : Message<MessageVipPoints, 1003> {
    static constexpr const char* receiverKey = "accountId";
    int vipLevel = 0;
    int64_t vipPoints = 0;

    void read(In in) {
        lacksAnswer = !in.at("vipLevel").isWhole();
        in.REQUIRED(vipLevel, vipPoints);
    }
};

struct MessageChipBagExpand : Message<MessageChipBagExpand, 336> {
    int expandTimes = 0;
    Balance superMoney;

    // Neither field is required: expandTimes stays 0 when it is not told, so a 0 does not show
    // whether the reply named it.
    void read(In in) {
        in.OPTIONAL(expandTimes);
        in.optionalBalance("superMoney", superMoney);
    }
};

// Adds no fields and no read of its own; all it says is that it was sent.
struct MessageFightHeartBeat : Message<MessageFightHeartBeat, 12345, Nobody> {};

}  // namespace qd
