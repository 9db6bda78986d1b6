/*
 * Answers level questions from the template tables: what a level costs, how far experience
 * carries, and which ceiling holds for a star, weapon, gear piece or spell. The two functions that
 * spend experience change the caller's numbers in place. Ceilings that differ between heroes and
 * partners go through one helper that picks the dictionary by kind.
 */
#include "account/terms/levels.h"

#include <algorithm>
#include <utility>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "base/seek.h"

namespace qd {
namespace {

using Config = ServerConfigTemplate;

// The member pointers let a caller name both config fields, of which only the one for this kind is
// read. That field holds a dictionary's id, and the key is looked up there.
int valueByKind(FighterKind kind, int Config::* ofHeroes, int Config::* ofPartners, int key) {
    return int(getCommonDictValue(Config::getInstance()->*(kind == FighterKind::hero ? ofHeroes : ofPartners), key));
}

}  // namespace

// The table lies in the single record 1 and has 16-bit keys, so the level must fit into those.
const AccountLevelInfoTemplate* accountLevelRow(int level) {
    const auto* rules = getTemplate<AccountTemplate>(1);
    if (!rules) return nullptr;
    return base::seek(rules->accountLevelInfoTable, uint16_t(level));
}

const AccountLevelInfoTemplate* payNextAccountLevel(int level, uint64_t& exp) {
    const auto* present = accountLevelRow(level);
    const auto* next = accountLevelRow(level + 1);
    const bool isHighest = level == Config::getInstance()->accountLevelLimit;
    // A missing row for the present level makes the step free, while at the highest level a price
    // of 0 makes the cap below empty the experience.
    const uint64_t price = present && !isHighest ? present->needExp : 0;
    // Without a next row, experience stops at one level's price: with 250 in hand and a price of
    // 100, 100 stay.
    if (isHighest || !next) exp = std::min(exp, price);
    if (isHighest || !next || exp < price) return nullptr;
    exp -= price;
    return next;
}

// With prices of 100 at level 4 and 200 at level 5, a limit of 5 and 450 experience, level 4 is
// paid and 350 remain. At level 5 the limit holds, 200 are kept and 150 returned as lost.
uint64_t gainLevels(int& level, uint64_t& exp, int limit, int priceDictId) {
    while (const uint64_t price = getCommonDictValue(priceDictId, level)) {
        if (exp < price) return 0;
        if (level >= limit) return std::exchange(exp, price) - price;
        exp -= price;
        ++level;
    }
    return std::exchange(exp, 0);
}

int heroLevelLimit(const AvatarTemplate& hero, int accountLevel) { return std::min<int>(hero.levelMax, accountLevel); }

int partnerLevelLimit(int accountLevel) {
    const auto* row = accountLevelRow(accountLevel);
    return row ? row->partnerLevelLimit : 0;
}

// The keys are sorted, so the last one is the highest star.
int starLimit(const PartnerTemplate& partner) {
    const auto* growth = getTemplate<GrowUpStarTemplate>(partner.upstarTmplId);
    return growth && !growth->starGrowths.empty() ? growth->starGrowths.rbegin()->first : 0;
}

int weaponLevelLimit(const WeaponTemplate& weapon, int carrierLevel) {
    return std::min<int>(weapon.levelMax, carrierLevel);
}

int weaponRankLimit(FighterKind kind, int carrierLevel) {
    return valueByKind(kind, &Config::WeaponRankLimit, &Config::PartnerWeaponRankLimit, carrierLevel);
}

int gearLevelLimit(FighterKind kind, int carrierLevel) {
    return valueByKind(kind, &Config::clothesLevelLimitDict, &Config::partnerEquipLevelLimitDict, carrierLevel);
}

int gearRankLimit(FighterKind kind, int carrierLevel) {
    return valueByKind(kind, &Config::ClothesRankLimit, &Config::PartnerEquipRankLimit, carrierLevel);
}

int spellLevelLimit(int levelDictId, int carrierLevel) { return int(getCommonDictValue(levelDictId, carrierLevel)); }

int gearOpeningLevel(FighterKind kind, int position) {
    return valueByKind(kind, &Config::avatarClothesUnlockPositionDict, &Config::partnerEquipUnlockPositionDict,
                       position);
}

// All four levels must be met; a requirement of 0 asks nothing of a level that starts at 0.
bool isReached(const FunctionOpenTemplate& feature, const Standing& standing) {
    return standing.accountLevel >= feature.accountLevel && standing.avatarLevel >= feature.avatarLevel &&
           standing.partnerLevel >= feature.partnerLevel && standing.vipLevel >= feature.vipLevel;
}

}  // namespace qd
