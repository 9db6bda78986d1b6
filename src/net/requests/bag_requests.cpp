// Selling and composing items.
#include "net/send.h"
#include "proto/item_messages.h"

using namespace qd;

void NetHandler::sellItem(const std::vector<std::pair<uint64_t, uint16_t>>& items) {
    send<MessageSellItem>({}, [&](auto& request) { request.items = items; });
}

void NetHandler::itemCompose(uint32_t composeId) {
    send<MessageItemCompose>({}, [&](auto& request) { request.composeId = composeId; });
}
