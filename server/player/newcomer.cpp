/*
 * Opens an account: numbers it, claims a free name for it, and fills the player's documents from a
 * JSON of gifts. The account's own fields are read first, because christen() and the times are
 * then written over them. Fighters, won stages and the reward follow. The features are called
 * last, when the rest of the player is complete.
 */
#include "player/newcomer.h"

#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "account/terms/levels.h"
#include "frame/Feature.h"

namespace server {
namespace {

// The game asks for a piece when a level is gained, so one who begins higher is dressed here.
std::vector<Gear> gearOpenAt(int level, qd::FighterKind kind, const auto& pieces) {
    std::vector<Gear> worn;
    // The position counts on for pieces that aren't worn too, since it must match the piece's
    // place in the list. With opening levels 1, 10 and 20, a fighter of level 12 wears the first
    // two; an opening level of 0 or less leaves the piece out.
    for (int position = 1; const uint32_t piece : pieces)
        if (const int needed = qd::gearOpeningLevel(kind, position++); needed > 0 && needed <= level)
            worn.push_back({piece});
    return worn;
}

}  // namespace

std::string newAccountId(Store& store) { return "GameAccount-1-" + std::to_string(store.next("account")); }

void christen(Player& player, const std::string& name) {
    Account& account = player.account;
    account.gId = player.id;
    account.name = name;
    // The number is put after the name asked for, not after the last attempt: "Ann", then "Ann 2",
    // then "Ann 3".
    for (int number = 2; !player.turn.store.takeName(Account::kind, account.name, player.id); ++number)
        account.name = name + " " + std::to_string(number);
}

void makeNewcomer(Player& player, const std::string& name, const Json& gifts) {
    constexpr int slots = 4;
    gifts.value("account", Json::object()).get_to(player.account);
    christen(player, name);
    player.account.createTime = player.account.loginTime = now();

    const int level = gifts.value("fighterLevel", 1), star = gifts.value("fighterStar", 1);
    const int weaponLevel = gifts.value("weaponLevel", 1);
    for (const uint32_t tmplId : gifts.at("avatars")) {
        Hero& hero = player.addHero(tmplId);
        hero.level = level;
        // The gifts only raise a star or weapon level; a kind that starts higher keeps its own.
        hero.star = std::max(hero.star, star);
        Weapon& own = player.weapon(hero.specialWeaponId);
        own.level = std::max(own.level, weaponLevel);
        own.star = std::max(own.star, star);
        hero.clothes =
            gearOpenAt(level, qd::FighterKind::hero, qd::getTemplate<qd::AvatarTemplate>(tmplId)->clothesList);
        // addHero() reckoned the power from the starting values, so it is done again once level,
        // stars and clothes are set.
        player.updatePower(hero);
    }
    for (int slot = 1; const uint32_t tmplId : gifts.at("partners")) {
        Partner& partner = player.addPartner(tmplId);
        partner.level = level;
        partner.star = std::max(partner.star, star);
        partner.weaponLevel = std::max(partner.weaponLevel, weaponLevel);
        partner.weaponStar = std::max(partner.weaponStar, star);
        partner.equips =
            gearOpenAt(level, qd::FighterKind::partner, qd::getTemplate<qd::PartnerTemplate>(tmplId)->equipTmplIds);
        // The first four partners get slots 1 to 4, and the rest get 0, which is no slot.
        partner.position = slot <= slots ? slot++ : 0;
        player.updatePower(partner);
    }
    for (const Json& won : gifts.value("stages", Json::array()))
        player.stage(won.at("stageId")) = {
            .star = won.at("star"), .starMarks = won.value("starMarks", 0), .totalTimes = won.at("totalTimes")};
    player.give(readReward(gifts));

    // Adding fighters and giving the reward both call did(), so this must come after them, and
    // before the features see the player.
    player.state<Tallies>() = {};  // gifts are no deeds
    for (const Feature& feature : features())
        if (feature.welcome) feature.welcome(player, gifts);
}

}  // namespace server
