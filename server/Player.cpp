#include "Player.h"

#include <algorithm>
#include <ctime>
#include <random>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "base/clock.h"

using namespace qd;

namespace {

constexpr int largestStack = 65535;  // replies have 16 bits for it

const AccountTemplate& rules() { return *getTemplate<AccountTemplate>(1); }

const AccountLevelInfoTemplate& levelInfo(int level) {
    const auto& levels = rules().accountLevelInfoTable;
    const auto found = levels.find(uint16_t(level));
    return found == levels.end() ? levels.rbegin()->second : found->second;
}

// Experience of a fighter: it stands still at the highest level that the account allows.
void addExp(Json& fighter, unsigned dictId, int highest, int64_t amount) {
    int level = fighter["level"];
    int64_t exp = fighter["exp"].get<int64_t>() + amount;
    for (int64_t need = getCommonDictValue(dictId, level); need > 0 && exp >= need;
         need = getCommonDictValue(dictId, level)) {
        if (level >= highest) {
            exp = need;
            break;
        }
        exp -= need;
        ++level;
    }
    fighter["level"] = level;
    fighter["exp"] = exp;
}

// The game's days begin at its reset hour, in local time.
int64_t dayOf(time_t seconds) {
    tm local{};
    localtime_r(&seconds, &local);
    return (seconds + local.tm_gmtoff - ServerConfigTemplate::getInstance()->resetGameTimeHourByDay * 3600) / 86400;
}

int errorFor(const std::string& currency) {
    if (currency == "gold") return Refused::notEnoughGold;
    return currency == "superMoney" ? Refused::notEnoughGems : Refused::notEnoughEnergy;
}

}  // namespace

int64_t now() { return base::Clock::get().wallMs() / 1000; }

int randomBetween(int first, int last) {
    static std::mt19937 generator(std::random_device{}());
    return std::uniform_int_distribution(first, std::max(first, last))(generator);
}

// Time.

void Player::passTime() {
    recover("energy", levelInfo(level()).energyLimit, rules().energyRecoveryInterval);
    recover("vigour", levelInfo(level()).vigourLimit, rules().vigourRecoveryInterval);
    if (dayOf(now()) > dayOf(hidden.value("day", int64_t(0)))) startDay();
}

void Player::recover(const char* name, int limit, int64_t interval) {
    Json& since = hidden["recovery"][name];
    if (!since.is_number() || money(name) >= limit || interval <= 0) {
        since = now();
        return;
    }
    const int64_t steps = std::max<int64_t>(0, (now() - since.get<int64_t>()) / interval);
    setMoney(name, std::min<int64_t>(limit, money(name) + steps));
    since = since.get<int64_t>() + steps * interval;
}

int64_t Player::nextRecovery(const char* name) {
    const bool isEnergy = std::string_view(name) == "energy";
    const int64_t interval = isEnergy ? rules().energyRecoveryInterval : rules().vigourRecoveryInterval;
    return std::max(now() + 1, hidden["recovery"][name].get<int64_t>() + interval);
}

void Player::startDay() {
    hidden["day"] = now();
    for (Json& stage : data["stages"]) stage["todayTimes"] = stage["costCount"] = 0;
    data["cost"] = Json::array();
}

// Money.

int64_t Player::money(const char* name) const {
    if (std::string_view(name) == "superMoney") return data["account"]["superMoney"];
    const unsigned type = getMoneyTmplIdByTypeName(name);
    for (const Json& entry : data["account"]["finance"])
        if (entry["type"] == type) return entry["value"];
    return 0;
}

void Player::setMoney(const char* name, int64_t amount) {
    if (std::string_view(name) == "superMoney") {
        data["account"]["superMoney"] = amount;
        return;
    }
    const unsigned type = getMoneyTmplIdByTypeName(name);
    Json& finance = data["account"]["finance"];
    for (Json& entry : finance)
        if (entry["type"] == type) {
            entry["value"] = amount;
            return;
        }
    finance.push_back({{"type", type}, {"value", amount}});
}

void Player::pay(const char* name, int64_t amount) {
    if (amount < 0 || money(name) < amount) throw Refused{errorFor(name)};
    setMoney(name, money(name) - amount);
    if (std::string_view(name) == "gold") hidden["goldSpent"] = hidden.value("goldSpent", int64_t(0)) + amount;
}

// Growth.

void Player::addAccountExp(int64_t amount) {
    Json& account = data["account"];
    const int highest = ServerConfigTemplate::getInstance()->accountLevelLimit;
    if (level() >= highest) return;
    int64_t exp = account["exp"].get<int64_t>() + amount;
    while (level() < highest && exp >= levelInfo(level()).needExp) {
        exp -= levelInfo(level()).needExp;
        account["level"] = level() + 1;
        earn("energy", levelInfo(level()).rewardEnergy);
    }
    account["exp"] = level() >= highest ? 0 : exp;
}

void Player::addFighterExp(int64_t amount) {
    Json& avatar = currentAvatar();
    const auto* hero = getTemplate<AvatarTemplate>(avatar["tplId"]);
    const auto& limits = levelInfo(level());
    if (hero) addExp(avatar, hero->levelExpDictId, std::min<int>(hero->levelMax, limits.playerLevelLimit), amount);
    for (Json& partner : data["partners"]) {
        const auto* friendly = getTemplate<PartnerTemplate>(partner["partnerId"]);
        if (friendly && partner["position"] != 0)
            addExp(partner, friendly->levelDictId, limits.partnerLevelLimit, amount);
    }
}

int Player::updatePower(Json& fighter) {
    int power = 380 + 40 * fighter["level"].get<int>() + 60 * fighter["star"].get<int>();
    if (const Json* weapon = seek("weapons", "gId", fighter.value("specialWeaponId", "")))
        power += 12 * (*weapon)["level"].get<int>() + 40 * (*weapon)["rank"].get<int>();
    power += 12 * fighter.value("weaponLevel", 0) + 40 * fighter.value("weaponRank", 0);
    for (const char* gear : {"clothes", "equips"})
        for (const Json& piece : fighter.value(gear, Json::array())) power += 8 * piece["level"].get<int>();
    fighter["power"] = power;
    return power;
}

// Things.

Json* Player::seek(const char* list, const char* key, const Json& value) {
    Json& entries = data[list];
    const auto found = std::ranges::find_if(entries, [&](const Json& entry) { return entry[key] == value; });
    return found == entries.end() ? nullptr : &*found;
}

Json& Player::find(const char* list, const char* key, const Json& value) {
    if (Json* found = seek(list, key, value)) return *found;
    throw Refused{Refused::noSuchThing};
}

Json& Player::currentAvatar() { return find("avatars", "status", 1); }

std::vector<Json*> Player::fighters() {
    std::vector<Json*> all = {&currentAvatar()};
    for (Json& partner : data["partners"])
        if (partner["position"] != 0) all.push_back(&partner);
    return all;
}

Json Player::addItem(uint32_t itemId, int count) {
    const auto* kind = getTemplate<ItemTemplate>(itemId);
    const int most = kind && kind->ownCap > 0 ? std::min(kind->ownCap, largestStack) : largestStack;
    Json* item = seek("items", "itemId", itemId);
    if (!item) {
        data["items"].push_back({{"gId", newId("GameItem")}, {"itemId", itemId}, {"stack", 0}});
        item = &data["items"].back();
    }
    count = std::min(count, most - (*item)["stack"].get<int>());
    (*item)["stack"] = (*item)["stack"].get<int>() + count;
    return {{"gId", (*item)["gId"]}, {"accountId", accountId()}, {"itemId", itemId}, {"stack", count}};
}

void Player::takeItem(uint32_t itemId, int count) {
    Json* item = seek("items", "itemId", itemId);
    const int held = item ? (*item)["stack"].get<int>() : 0;
    if (held < count) throw Refused{Refused::missingMaterials};
    if (held == count)
        data["items"].erase(item - &data["items"][0]);
    else
        (*item)["stack"] = held - count;
}

std::string Player::newId(const char* kind) {
    const int64_t number = hidden["nextId"];
    hidden["nextId"] = number + 1;
    return std::string(kind) + "-1-" + std::to_string(number);
}
