#include "player/newcomer.h"

#include "frame/Feature.h"

namespace server {

std::string newAccountId(Store& store) { return "GameAccount-1-" + std::to_string(store.next("account")); }

void christen(Player& player, const std::string& name) {
    Account& account = player.account;
    account.gId = player.id;
    account.name = name;
    for (int number = 2; !player.turn.store.takeName(Account::kind, account.name, player.id); ++number)
        account.name = name + " " + std::to_string(number);
}

void makeNewcomer(Player& player, const std::string& name, const Json& gifts) {
    constexpr int slots = 4;
    gifts.value("account", Json::object()).get_to(player.account);
    christen(player, name);
    player.account.createTime = player.account.loginTime = now();

    const int level = gifts.value("fighterLevel", 1);
    for (const uint32_t tmplId : gifts.at("avatars")) {
        Hero& hero = player.addHero(tmplId);
        hero.level = level;
        player.updatePower(hero);
    }
    for (int slot = 1; const uint32_t tmplId : gifts.at("partners")) {
        Partner& partner = player.addPartner(tmplId);
        partner.level = level;
        partner.position = slot <= slots ? slot++ : 0;
        player.updatePower(partner);
    }
    for (const Json& won : gifts.value("stages", Json::array()))
        player.stage(won.at("stageId")) = {.star = won.at("star"), .totalTimes = won.at("totalTimes")};
    player.give(readReward(gifts));

    player.state<Tallies>() = {};  // gifts are no deeds
    for (const Feature& feature : features())
        if (feature.welcome) feature.welcome(player, gifts);
}

}  // namespace server
