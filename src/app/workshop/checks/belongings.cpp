#include "app/workshop/checks/belongings.h"

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "account/GameAccount.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace {

void countFighter(Belongings& all, const char* kind, auto& fighter) {
    const std::string name = kind + std::to_string(fighter.getTmplId());
    all[name + " level"] = fighter.getLevel();
    all[name + " exp"] = fighter.getExp();
    all[name + " power"] = fighter.getPower();
}

}  // namespace

Belongings countBelongings() {
    qd::GameAccount* account = qd::getCurrentGameAccount();
    if (!account) return {};
    Belongings all = {{"level", account->getLevel()}, {"exp", account->getExp()}, {"vip", account->getVipLevel()}};
    for (const auto& [id, money] : *qd::TemplateManager<qd::MoneyTemplate>::getInstance())
        all[money->typeName] = account->getFinance(uint8_t(id));
    for (const auto& item : account->getGameItemList())
        all["item " + std::to_string(item->getTemplate()->tmplId)] += item->getStack();
    for (const auto& hero : account->getGameAvatarList()) countFighter(all, "hero ", *hero);
    const auto& lent = account->getTemporaryPartners();
    for (const auto& partner : account->getGamePartnerList())
        if (std::ranges::none_of(lent, [&](const auto& other) { return other->getId() == partner->getId(); }))
            countFighter(all, "partner ", *partner);
    for (const auto& weapon : account->getGameWeaponList()) {
        const std::string name = "weapon " + std::to_string(weapon->getTmplId());
        all[name + " level"] += weapon->getLevel();
        all[name + " rank"] += weapon->getRank();
    }
    account->forEachGameStage([&](qd::GameStage* stage) {
        const std::string name = "stage " + std::to_string(stage->getTmplId());
        all[name + " stars"] = stage->star;
        all[name + " wins"] = stage->totalTimes;
    });
    return all;
}

std::string describeDifferences(const Belongings& believed, const Belongings& told) {
    std::map<std::string, std::pair<int64_t, int64_t>> both;
    for (const auto& [name, amount] : believed) both[name].first = amount;
    for (const auto& [name, amount] : told) both[name].second = amount;
    std::string lines;
    for (const auto& [name, amounts] : both) {
        const auto [here, there] = amounts;
        if (here == there || ((name == "energy" || name == "vigour") && there > here)) continue;
        lines += "\n  " + name + ": " + std::to_string(here) + " here, " + std::to_string(there) + " on the server";
    }
    return lines;
}
