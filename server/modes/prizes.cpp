#include "modes/prizes.h"

#include <algorithm>
#include <cmath>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ActivityTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "account/names.h"

namespace server {

using namespace qd;

int secondsFought(Ask end, int64_t begun) {
    const int passed = int(std::clamp<int64_t>(now() - begun, 0, INT32_MAX / 1000));
    return std::min(passed, int(std::ceil(end.numberOr("fightTime", 0, INT32_MAX, passed * 1000) / 1000.)));
}

void addPrize(Reward& reward, int rewardId) {
    const auto* prize = getTemplate<ActivityRewardTemplate>(rewardId);
    if (!prize) return;
    for (const auto& item : prize->itemList) reward.items[item.itemId] += item.count;
    for (const auto& money : prize->financeList) reward.money[currencyName(money.type)] += money.value;
    for (const int box : prize->dropList) draw(box, reward.items);
}

Json givePrize(Player& player, const Reward& reward) {
    Json given = player.give(reward);
    if (given["superMoney"] != 0) given["finance"].push_back(toldMoney(FinanceName::superMoney, given["superMoney"]));
    return {{"item", given["items"]}, {"finance", given["finance"]}};
}

Json payPatrols(Player& player, int count, bool withGems) {
    require(count == 1 || existing(getTemplate<VipTemplate>(player.account.vipLevel)).continuousSweep, Refused::notNow);
    const auto& pass = existing(getTemplate<GoodsTemplate>(ServerConfigTemplate::getInstance()->costPassStagGoodsId));
    return player.pay(withGems ? Price{.gems = int64_t{count} * pass.moneyValue}
                               : Price{.items = {{pass.itemId, count}}});
}

}  // namespace server
