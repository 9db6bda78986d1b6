#pragma once

#include <string>
#include <vector>

#include "account/terms/prices.h"
#include "frame/Refused.h"
#include "player/drops.h"
#include "player/state.h"

namespace server {

class Turn;

// What a player is given at once.
struct Reward {
    std::map<std::string, int64_t> money;  // by currency, such as "gold" or "superMoney"
    Drops items;
    int64_t exp = 0;  // of the account
    STORED(Reward, money, items, exp)
};
Reward readReward(const Json& written);  // {"money": {"gold": 5}, "items": {"2001": 3}}, as in content/server/

const std::string& currencyName(unsigned moneyTmplId);        // refused when there is none
Json toldMoney(const std::string& currency, int64_t amount);  // an entry of a reply's "finance"

// One player during one request: the one place that pays and gives, and tells the features what was done. Whatever the
// player lacks or doesn't own refuses the request.
class Player {
 public:
    Player(Turn& turn, const std::string& id);
    Player(const Player&) = delete;

    Turn& turn;
    const std::string id;
    Account& account;

    // A feature's own document about this player.
    template <class T>
    T& state();

    // Paying. The answer has the totals "gold" and "superMoney", and the "consumeItemsRemain" of what was used up.
    Json pay(const qd::Price& price);
    void pay(const std::string& currency, int64_t amount);
    void setAside(const std::string& currency, int64_t amount);  // a stake, say: taken, but not yet spent
    int64_t money(const std::string& currency);
    int64_t nextRecovery(const std::string& currency);  // of energy or vigour: a time, always in the future

    // Giving. The answer has what was added: "items", "finance", "superMoney" and "exp".
    Json give(const Reward& reward);
    void earn(const std::string& currency, int64_t amount);
    // The entries of a reward list. A chip comes singly. The portrait of a hero or partner brings that fighter, or, to
    // one who is here already, their pieces.
    Json giveItems(const Drops& items);

    // Deeds.
    void did(Deed deed, int64_t amount = 1, uint32_t subject = 0);
    Tally tally(Deed deed);

    // The bag.
    Bag& bag();
    Item& item(const std::string& gId);
    int count(uint32_t itemId);
    void takeItem(const std::string& gId, int count);  // from this very stack, which goes when it is empty

    // The team.
    Team& team();
    Hero& hero(const std::string& gId) { return existing(seek(team().heroes, gId)); }
    Partner& partner(const std::string& gId) { return existing(seek(team().partners, gId)); }
    Weapon& weapon(const std::string& gId) { return existing(seek(team().weapons, gId)); }
    Hero* heroOfKind(uint32_t tmplId);
    Partner* partnerOfKind(uint32_t tmplId);
    Weapon* weaponOfKind(uint32_t tmplId);
    Hero* ownerOf(const Weapon& weapon);  // null unless it is a hero's own
    Hero& currentHero();
    std::vector<Partner*> fightingPartners();  // by slot
    int highestHeroLevel();
    int teamPower();  // of the current hero and the fighting partners

    Hero& addHero(uint32_t tmplId);        // with the hero's own weapon
    Partner& addPartner(uint32_t tmplId);  // into no slot
    Weapon& addWeapon(uint32_t tmplId);

    // Growing. After any other change to a fighter, updatePower() gives what the reply tells as "power".
    void addAccountExp(int64_t amount);
    void addVipPoints(int64_t points);
    void addExp(Hero& hero, int64_t amount);
    void addExp(Partner& partner, int64_t amount);
    int updatePower(Hero& hero);
    int updatePower(Partner& partner);
    std::vector<Spell> learnSpells(Hero& hero);  // those that the talisman's rank has opened; gives the new ones
    std::vector<Spell> learnSpells(Partner& partner);

    // How far the player has come.
    StageRecord& stage(uint32_t stageId);
    bool hasWon(uint32_t stageId);
    bool isOpen(const std::string& function);  // one of qd::FunctionName
    void requireOpen(const std::string& function) { require(isOpen(function), Refused::levelTooLow); }

 private:
    void recover(const std::string& currency);
    Json takeItems(uint32_t itemId, int count);
    Json giveStack(uint32_t itemId, int count);
    Json giveFighter(uint32_t itemId);
    Item& newItem(uint32_t itemId);
    int setPower(Fighter& fighter, int power);
};

}  // namespace server
