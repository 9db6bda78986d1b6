// Traders, the mall and the luck draw.
#pragma once
#include "proto/account_records.h"
#include "proto/message.h"
#include "proto/records.h"

namespace qd {

enum GoodsKind : uint32_t { goodsForMoney = 1, goodsForItems };
enum ShopKind : uint32_t { permanentShop = 1, timedShop };
enum ShelfKind : uint32_t { normalShelf, randomShelf };

bool isValid(const GameGoods& goods);  // the tables know them, and the item that they give

struct MessageGetTraderInfo : Message<MessageGetTraderInfo, 251> {
    TraderTmp trader;

    void write(Body& body) const { body.FIELDS(trader.traderId); }
    void read(In in);
};

struct MessageRefreshTrader : Message<MessageRefreshTrader, 253> {
    TraderTmp trader;  // without its type and start

    void write(Body& body) const { body.FIELDS(trader.traderId); }
    void read(In in);
};

struct MessageBuyTrader : Message<MessageBuyTrader, 252> {
    uint32_t traderId = 0;
    uint32_t goodsId = 0;
    uint32_t amount = 0;
    int16_t index = 0;
    RewardData reward;
    std::vector<ConsumeItemsRemain> consumeItemsRemain;

    void write(Body& body) const;
    void read(In in);
};

// A timed trader leaves. The account sends it to itself.
struct MessageTraderTimeOver : GameMessage {
    static constexpr int Type = 113;
    static Ref<MessageTraderTimeOver> create(Id receiverId, Id senderId) {
        return Ref<MessageTraderTimeOver>::adopt(new MessageTraderTimeOver(receiverId, senderId));
    }
    uint32_t traderId = 0;

 private:
    MessageTraderTimeOver(Id receiverId, Id senderId) : GameMessage(Type, receiverId, senderId) {}
};

// The mall's goods are the server's own: it tells their rows of the goods table.
struct MallGoodsInfo {
    uint32_t goodsId = 0;
    std::string name;
    int itemId = 0;
    int moneyType = 0;
    uint16_t itemNum = 0;
    uint16_t vipLevel = 0;
    uint16_t icon = 0;
    int moneyValue = 0;
    int orginPrice = 0;
    int limitNum = -1;
    uint32_t buyTimes = 0;
};

struct MallShelfInfoData {
    struct Entry {
        uint32_t goodsId = 0;
        bool isBuy = false;  // this and the amount: on a random shelf only
        uint32_t goodsNum = 0;
    };
    uint32_t shelfId = 0;
    int refreshTimes = 0;
    std::vector<Entry> goodsList;
};

struct MessageMallGetShelfInfo : Message<MessageMallGetShelfInfo, 327> {
    std::vector<MallGoodsInfo> goodsInfo;
    std::vector<MallShelfInfoData> normalShelves;
    std::vector<MallShelfInfoData> randomShelves;

    void read(In in);
};

struct MessageRefreshMallShelf : Message<MessageRefreshMallShelf, 328> {
    std::vector<MallGoodsInfo> goodsInfo;
    MallShelfInfoData shelf;

    void write(Body& body) const { body.FIELDS(shelf.shelfId); }
    void read(In in);
};

struct MessageBuyMallShelfGoods : Message<MessageBuyMallShelfGoods, 329> {
    uint32_t goodsId = 0;
    uint32_t shelfId = 0;
    uint32_t count = 0;  // asked: how many to buy; told: how many have been bought in all
    uint32_t shelfType = normalShelf;
    RewardData reward;
    std::vector<ConsumeItemsRemain> consumeItemsRemain;

    void write(Body& body) const;
    void read(In in);
};

struct MessageVendorInfo : Message<MessageVendorInfo, 304> {
    std::vector<VendorInfoData> vendInfo;

    void read(In in);
};

struct MessageVendorBuy : Message<MessageVendorBuy, 305> {
    uint32_t tmplId = 0;
    bool isTen = false;
    RewardData reward;    // first what was bought, then the prizes that come with it
    int financeType = 0;  // 0: no balance has changed
    Balance financeCount;

    void write(Body& body) const { body.FIELDS(tmplId, isTen); }
    void read(In in);
};

}  // namespace qd
