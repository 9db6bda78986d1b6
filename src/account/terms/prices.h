// What growing costs. The game and its server both ask here; each function takes the grade that a thing has now.
#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace qd {

struct AvatarTemplate;
struct ClothesTemplate;
struct PartnerTemplate;
struct PartnerWeaponTemplate;
struct VipTemplate;
struct WeaponTemplate;

struct Price {
    int64_t gold = 0;
    int64_t gems = 0;
    std::map<uint32_t, int> items;                  // count by item
    enum Gap { none, noGold, noItems } gap = none;  // what the tables lack for this step, which then cannot be taken
};

enum class FighterKind { hero, partner };

Price weaponPrice(const WeaponTemplate& weapon);  // to build it from its plans
Price weaponLevelPrice(const WeaponTemplate& weapon, int level);
Price weaponRankPrice(const WeaponTemplate& weapon, int rank);
Price weaponStarPrice(const WeaponTemplate& weapon, int star);

Price weaponLevelPrice(const PartnerWeaponTemplate& weapon, int level);
Price weaponRankPrice(const PartnerWeaponTemplate& weapon, int rank);
Price weaponStarPrice(const PartnerWeaponTemplate& weapon, int star);

// A hero's clothes and a partner's equipment.
Price gearLevelPrice(const ClothesTemplate& piece, int level);
Price gearRankPrice(const ClothesTemplate& piece, int rank);

Price callingPrice(const AvatarTemplate& hero);
Price callingPrice(const PartnerTemplate& partner);
Price starPrice(const AvatarTemplate& hero, int star);  // with all stars: that of the last
Price starPrice(const PartnerTemplate& partner, int star);
Price geneRankPrice(FighterKind kind, int rank);
Price spellLevelPrice(int goldDictId, int level);

// What one gets for a fighter who is here already.
int piecesInsteadOf(const AvatarTemplate& hero);
int piecesInsteadOf(const PartnerTemplate& partner);

// What gems buy, by how often it has been bought: today, or for the cabinet ever. A price of 0: no more.
struct Offer {
    int64_t gems = 0;
    int64_t amount = 0;
};
int purchasesADay(const VipTemplate& vip, const std::string& currency);
Offer energyOffer(int bought);
Offer vigourOffer(int bought);
Offer goldOffer(int bought, int vipLevel);
int stageCountPrice(int bought);
int chipCabinetPrice(int bought);

}  // namespace qd
