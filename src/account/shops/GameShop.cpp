/*
 * Builds a trader from its template row and finds its goods; for a timed one it also arms a timer
 * that delivers a MessageTraderTimeOver at the end.
 */
#include "account/shops/GameShop.h"

#include <algorithm>

#include "account/GameAccount.h"
#include "core/clock.h"

namespace qd {

Ref<GameShop> GameShop::create(Id id, uint32_t tmplId) {
    const auto* row = qd::getTemplate<ShopTemplate>(tmplId);
    return row ? Ref<GameShop>::adopt(new GameShop(id, *row)) : Ref<GameShop>();
}

GameGoods* GameShop::getGoodsByIndex(int16_t index) {
    // Matches the index field, not the position in the vector. The pointer holds only until goods
    // is replaced.
    const auto found = std::ranges::find(goods, index, &GameGoods::index);
    return found == goods.end() ? nullptr : &*found;
}

void GameShop::setEndTime(int64_t seconds) {
    const GameAccount* account = getCurrentGameAccount();
    // An unchanged end leaves the running timer alone.
    if (type != timedShop || seconds == endTime || !account) return;
    endTime = seconds;
    const auto message = MessageTraderTimeOver::create(account->getId(), 0);
    message->traderId = tmpl.tmplId;
    // The timer takes milliseconds from now: an end at second 1000 with the clock at 990000 gives
    // 10000.
    timeOver.arm(message.get(), seconds * 1000 - GetCurrentServerTime());
}

}  // namespace qd
