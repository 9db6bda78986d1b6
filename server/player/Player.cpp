// Money, the account's level, and deeds.
#include "player/Player.h"

#include <algorithm>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "frame/Feature.h"

namespace server {

using namespace qd;

namespace {

// Each balance that earn() writes stays at or below this, and it cuts what goes beyond.
constexpr int64_t mostMoney = INT32_MAX;  // some replies have no more bits for it

struct Recovery {
    int64_t limit = 0, interval = 0;  // 0: the currency doesn't come back by itself
};

// The limit comes from the row of the account's level, so gaining a level changes it. A level
// without a row gives zeros, and recover() then leaves the currency alone.
Recovery recoveryOf(const std::string& currency, int level) {
    const AccountTemplate& rules = existing(getTemplate<AccountTemplate>(1));
    const auto* row = accountLevelRow(level);
    if (row && currency == FinanceName::energy) return {row->energyLimit, rules.energyRecoveryInterval};
    if (row && currency == FinanceName::vigour) return {row->vigourLimit, rules.vigourRecoveryInterval};
    return {};
}

// A currency not named here, vigour included, is refused as notEnoughMoney.
int errorForLackOf(const std::string& currency) {
    if (currency == FinanceName::gold) return Refused::notEnoughGold;
    if (currency == FinanceName::superMoney) return Refused::notEnoughGems;
    return currency == FinanceName::energy ? Refused::notEnoughEnergy : Refused::notEnoughMoney;
}

}  // namespace

Reward readReward(const Json& written) {
    Reward reward;
    readStored(written, "money", reward.money);
    readStored(written, "exp", reward.exp);
    // JSON keys are strings, so the item ids are parsed back into numbers; a key that doesn't
    // begin with a number throws.
    for (const auto& [item, count] : written.value("items", std::map<std::string, int>()))
        reward.items[std::stoi(item)] = count;
    return reward;
}

const std::string& currencyName(unsigned moneyTmplId) {
    return existing(getTemplate<MoneyTemplate>(moneyTmplId)).typeName;
}

Json toldMoney(const std::string& currency, int64_t amount) {
    return {{"type", getMoneyTmplIdByTypeName(currency)}, {"value", amount}};
}

Player::Player(Turn& turn, const std::string& id) : turn(turn), id(id), account(turn.doc<Account>(id)) {}

// Money.

// While the store is full no time is noted, so that asking changes nothing.
void Player::recover(const std::string& currency) {
    const auto [limit, interval] = recoveryOf(currency, account.level);
    if (interval <= 0) return;
    int64_t& amount = account.money[currency];
    // With limit 100, interval 300, amount 40, a noted time of 1000 and now 1700, two steps are
    // due: the amount becomes 42 and the noted time 1600, so the 100 already waited count towards
    // the next step. An amount above the limit, from a reward say, is not cut.
    if (amount < limit) {
        // try_emplace keeps a time that is already noted and starts from now only when there is
        // none.
        int64_t& since = account.recovery.try_emplace(currency, now()).first->second;
        // A noted time that lies ahead of the clock is pulled back, or the steps would be negative
        // and take money away.
        since = std::min(since, now());
        const int64_t steps = (now() - since) / interval;
        amount = std::min(limit, amount + steps);
        since += steps * interval;
    }
    // Dropping the time of a full store makes the next spending start a fresh interval, instead of
    // crediting the time it lay full.
    if (amount >= limit) account.recovery.erase(currency);
}

int64_t Player::money(const std::string& currency) {
    recover(currency);
    const int64_t* amount = seek(account.money, currency);
    return amount ? *amount : 0;
}

int64_t Player::nextRecovery(const std::string& currency) {
    recover(currency);
    const int64_t* since = seek(account.recovery, currency);
    // A full store has no noted time, so the answer is one whole interval from now. The lower
    // bound of now() + 1 matters for a currency that doesn't recover, whose interval is 0.
    return std::max(now() + 1, (since ? *since : now()) + recoveryOf(currency, account.level).interval);
}

void Player::earn(const std::string& currency, int64_t amount) {
    require(amount >= 0 && getMoneyTmplByTypeName(currency), Refused::nonsense);
    // The amount is cut before the addition, so that a huge one can't overflow the sum. Holding
    // 2147483000 and earning 1000 ends at 2147483647, and 353 are lost.
    account.money[currency] = std::min(mostMoney, money(currency) + std::min(mostMoney, amount));
    // What was earned may have filled the store, and then the noted time must go.
    recover(currency);
}

void Player::setAside(const std::string& currency, int64_t amount) {
    require(amount >= 0, Refused::nonsense);
    // money() first credits what has recovered by now, so the player can spend that too.
    require(money(currency) >= amount, errorForLackOf(currency));
    if (amount == 0) return;
    account.money[currency] -= amount;
    // Falling below the limit starts the clock here, at the moment of spending.
    recover(currency);
}

// Only gold, gems and energy are told as deeds; other currencies are taken without one.
void Player::pay(const std::string& currency, int64_t amount) {
    setAside(currency, amount);
    if (amount == 0) return;
    if (currency == FinanceName::gold) did(Deed::goldSpent, amount);
    if (currency == FinanceName::superMoney) did(Deed::gemsSpent, amount);
    if (currency == FinanceName::energy) did(Deed::energySpent, amount);
}

Json Player::pay(const Price& price) {
    // The parts are not checked together: gold is already deducted when gems or items turn out to
    // be lacking, so a refusal from here must end the request.
    require(price.gap == Price::none, Refused::atItsLimit);
    pay(FinanceName::gold, price.gold);
    pay(FinanceName::superMoney, price.gems);
    Json remains = Json::object();
    for (const auto& [item, count] : price.items) remains[std::to_string(item)] = takeItems(item, count);
    // These totals are read after the deeds were told, so they include what a feature's onDeed
    // changed.
    return {{"gold", money(FinanceName::gold)},
            {"superMoney", money(FinanceName::superMoney)},
            {"consumeItemsRemain", remains}};
}

Json Player::give(const Reward& reward) {
    addAccountExp(reward.exp);
    Json told = {{"exp", reward.exp}, {"superMoney", 0}, {"finance", Json::array()}};
    for (const auto& [currency, amount] : reward.money) {
        earn(currency, amount);
        if (currency == FinanceName::superMoney)
            told["superMoney"] = amount;
        else
            told["finance"].push_back(toldMoney(currency, amount));
    }
    told["items"] = giveItems(reward.items);
    return told;
}

// Growing.

void Player::addAccountExp(int64_t amount) {
    require(amount >= 0, Refused::nonsense);
    if (amount == 0) return;
    for (const char* currency : {FinanceName::energy, FinanceName::vigour}) recover(currency);  // by the old limits
    account.exp += amount;
    const int before = account.level;
    // One call can gain several levels. The level rises before earn(), so the energy is settled by
    // the new limit.
    while (const auto* reached = payNextAccountLevel(account.level, account.exp)) {
        ++account.level;
        earn(FinanceName::energy, reached->rewardEnergy);
        // Vigour that was full may now lie below a higher limit, and its clock has to start.
        recover(FinanceName::vigour);
    }
    // Told once for all levels together: going from 3 to 5 is one deed with the amount 2.
    if (account.level > before) did(Deed::levelGained, account.level - before);
}

void Player::addVipPoints(int64_t points) {
    account.vipPoints += points;
    // All rows are looked at and the highest one reached counts, so their order doesn't matter and
    // the level never falls.
    for (const auto& [level, row] : *TemplateManager<VipTemplate>::getInstance())
        if (account.vipPoints >= row->needRechargeAmount) account.vipLevel = std::max(account.vipLevel, int(level));
}

// How far the player has come.

StageRecord& Player::stage(uint32_t stageId) { return state<Progress>().stages[stageId]; }

bool Player::hasWon(uint32_t stageId) {
    // seek() only looks, while stage() would leave an empty record for each stage asked about.
    const StageRecord* record = seek(state<Progress>().stages, stageId);
    return record && record->totalTimes > 0;
}

bool Player::isOpen(const std::string& function) {
    const auto* row = getFunctionTmplByTypeName(function);
    // A function without a row has no condition and is open to everybody.
    if (!row) return true;
    // The levels of heroes and partners are looked up only when the row asks for them.
    Standing standing{account.level, row->avatarLevel ? highestHeroLevel() : 0, 0, account.vipLevel};
    if (row->partnerLevel)
        for (const auto& [gId, partner] : team().partners)
            standing.partnerLevel = std::max(standing.partnerLevel, partner.level);
    return isReached(*row, standing) && (row->stageId <= 0 || hasWon(row->stageId));
}

// Deeds.

void Player::did(Deed deed, int64_t amount, uint32_t subject) {
    // The tally is updated before the features hear of the deed, so a handler that asks tally()
    // finds this deed counted.
    Tally& tally = state<Tallies>().deeds[deed];
    tally.today.add(amount);
    tally.ever += amount;
    // The "most" fields keep the largest single amount, not a sum: after deeds of 5 and 3, ever is
    // 8 and mostEver is 5.
    tally.mostToday.set(std::max(tally.mostToday.get(), amount));
    tally.mostEver = std::max(tally.mostEver, amount);
    for (const Feature& feature : features())
        if (feature.onDeed) feature.onDeed(*this, {deed, amount, subject});
}

Tally Player::tally(Deed deed) {
    const Tally* known = seek(state<Tallies>().deeds, deed);
    return known ? *known : Tally{};
}

}  // namespace server
