// How experience becomes levels, and how far things may grow. The game and its server both ask here.
#pragma once

#include "account/terms/prices.h"

namespace qd {

struct AccountLevelInfoTemplate;
struct FunctionOpenTemplate;

const AccountLevelInfoTemplate* accountLevelRow(int level);  // null when there is none

// Takes the price of the account's next level out of the experience, and gives that level's row; null when there is no
// next level yet. At the highest no experience is kept.
const AccountLevelInfoTemplate* payNextAccountLevel(int level, uint64_t& exp);

// Turns a fighter's experience into levels, each at its price in the dictionary. At the limit one level's worth is
// kept, and nothing at a level without a price, the highest. Gives what is lost so.
uint64_t gainLevels(int& level, uint64_t& exp, int limit, int priceDictId);

int heroLevelLimit(const AvatarTemplate& hero, int accountLevel);
int partnerLevelLimit(int accountLevel);
inline constexpr int heroStarLimit = 7;
int starLimit(const PartnerTemplate& partner);  // 0 without a record of its growth

// By the level of who carries it; for a hero's second weapon that of the highest hero.
int weaponLevelLimit(const WeaponTemplate& weapon, int carrierLevel);
int weaponRankLimit(FighterKind kind, int carrierLevel);
int gearLevelLimit(FighterKind kind, int carrierLevel);
int gearRankLimit(FighterKind kind, int carrierLevel);
int spellLevelLimit(int levelDictId, int carrierLevel);
int gearOpeningLevel(FighterKind kind, int position);  // 0: the place never opens

// The levels that open features; of heroes and partners the highest.
struct Standing {
    int accountLevel = 0;
    int avatarLevel = 0;
    int partnerLevel = 0;
    int vipLevel = 0;
};
bool isReached(const FunctionOpenTemplate& feature, const Standing& standing);  // but for its stage

}  // namespace qd
