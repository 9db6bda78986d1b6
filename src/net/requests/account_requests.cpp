// The account's counters.
#include "net/send.h"
#include "proto/counter_messages.h"

using namespace qd;

void NetHandler::getEnergy() { send<MessageEnergy>({.wait = false}); }

void NetHandler::getVigour() { send<MessageVigour>({.wait = false}); }

void NetHandler::reqCostFinace(uint8_t type, int buyCount) {
    send<MessageCostFinace>({}, [&](auto& m) {
        m.type = type;
        m.buyCount = buyCount;
    });
}

void NetHandler::chipBagExpand() { send<MessageChipBagExpand>(); }
