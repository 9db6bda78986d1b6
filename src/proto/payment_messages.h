// Buying gems with real money. The payment itself is the platform's: the game asks the server whether one has arrived.
#pragma once
#include "proto/message.h"

namespace qd {

// An offer. The server has its own: they come from no table.
struct PayGoodsServerData {
    int tmplId = 0;  // of a month card also its row in the table of cards
    std::string icon;
    int base = 0;  // gems
    bool isFirstReward = false;
    int firstReward = 0;   // gems more, the first time
    int normalReward = 0;  // and every later time
    int monthCardId = 0;   // 0: gems
    uint32_t price = 0;
    int index = 0;  // its place
    int buyCount = 0;
    std::string description;
    std::string name;
    std::string iosTmplId;
};

struct MonthCardTimeInfo {
    uint32_t tmplId = 0;
    int64_t endTime = 0;  // server seconds
};

struct MessageGetPayGoodsList : Message<MessageGetPayGoodsList, 10001, GameWorld> {
    std::vector<PayGoodsServerData> goods;
    int crowns = INT32_MAX, crownsADay = 0;  // play money in the purse; of real money nobody knows

    void read(In in) {
        in.OPTIONAL(crowns, crownsADay);
        for (const In entry : in.items("goodsList")) {
            PayGoodsServerData& offer = goods.emplace_back();
            entry.OPTIONAL(offer.tmplId, offer.base, offer.description, offer.name, offer.icon, offer.iosTmplId);
            entry.optional<bool>("isFirstReward", offer.isFirstReward);
            entry.OPTIONAL(offer.firstReward, offer.normalReward, offer.monthCardId);
            entry.optional<uint32_t>("price", offer.price);
            entry.OPTIONAL(offer.buyCount, offer.index);
        }
    }
};

struct MessageQueryPayGoodsInfo : Message<MessageQueryPayGoodsInfo, 10000, GameWorld> {
    Balance superMoney;
    int vipLevel = -1;  // this and the points: -1 changes nothing
    int64_t vipPoints = -1;
    bool isNewRecharge = false;

    void read(In in) {
        in.optionalBalance("superMoney", superMoney);
        in.optional<bool>("isNewRecharge", isNewRecharge);
        in.OPTIONAL(vipLevel);
        in.optional<int64_t>("vipPoints", vipPoints);
    }
};

struct MessageQueryMonthInfo : Message<MessageQueryMonthInfo, 317, GameWorld> {
    std::vector<MonthCardTimeInfo> monthCardTime;

    void read(In in) {
        for (const In entry : in.items("monthCardTime")) {
            MonthCardTimeInfo& card = monthCardTime.emplace_back();
            entry.OPTIONAL(card.tmplId);
            entry.optional<int64_t>("endTime", card.endTime);
        }
    }
};

}  // namespace qd
