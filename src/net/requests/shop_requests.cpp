// Traders, the mall and the luck draw.
#include "net/send.h"
#include "proto/shop_messages.h"

using namespace qd;

void NetHandler::getTraderInfo(uint32_t traderId) {
    send<MessageGetTraderInfo>({}, [&](auto& request) { request.trader.traderId = traderId; });
}

void NetHandler::refreshTrader(uint32_t traderId) {
    send<MessageRefreshTrader>({}, [&](auto& request) { request.trader.traderId = traderId; });
}

void NetHandler::buyTrader(uint32_t traderId, uint32_t goodsId, uint32_t amount, int16_t index) {
    send<MessageBuyTrader>({}, [&](auto& request) {
        request.traderId = traderId;
        request.goodsId = goodsId;
        request.amount = amount;
        request.index = index;
    });
}

void NetHandler::getMallShelfInfo() { send<MessageMallGetShelfInfo>({}); }

void NetHandler::refreshMallShelf(uint32_t shelfId) {
    send<MessageRefreshMallShelf>({}, [&](auto& request) { request.shelf.shelfId = shelfId; });
}

void NetHandler::buyMallShelfGoods(uint32_t shelfId, uint32_t shelfType, uint32_t goodsId, uint32_t goodsNum) {
    send<MessageBuyMallShelfGoods>({}, [&](auto& request) {
        request.shelfId = shelfId;
        request.shelfType = shelfType;
        request.goodsId = goodsId;
        request.count = goodsNum;
    });
}

void NetHandler::getVendorInfo() { send<MessageVendorInfo>({}); }

void NetHandler::getVendorBuy(uint32_t tmplId, bool isTen) {
    send<MessageVendorBuy>({}, [&](auto& request) {
        request.tmplId = tmplId;
        request.isTen = isTen;
    });
}
