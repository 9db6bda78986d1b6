/*
 * Reads from the templates what each step of growth costs, and what gems buy. The public functions
 * take the present grade and look up the row of the next one, then leave the work to a few helpers
 * that put gold and items together. A step that a needed table doesn't know comes back with its
 * gap set instead of a price of 0, so callers must look at the gap before they charge. Offers have
 * no gap; there a price of 0 says that no more is sold.
 */
#include "account/terms/prices.h"

#include <algorithm>

#include "Classes/Template/AvatarTemplate.h"
#include "Classes/Template/ClothesTemplate.h"
#include "Classes/Template/CommonDictTemplate.h"
#include "Classes/Template/PartnerTemplate.h"
#include "Classes/Template/PartnerWeaponTemplate.h"
#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/names.h"
#include "account/terms/levels.h"
#include "account/terms/trade.h"
#include "account/upgrade.h"

namespace qd {
namespace {

const ServerConfigTemplate& priceConfig() { return *ServerConfigTemplate::getInstance(); }

// A missing row and a row of 0 differ: the first sets the gap, the second is a step that costs no
// gold.
Price goldOnly(int goldDictId, int grade) {
    const auto gold = tableValue(goldDictId, grade);
    return gold ? Price{.gold = *gold} : Price{.gap = Price::noGold};
}

// Gold and count stand under the same key in two dictionaries. When both are missing, the gap
// stays noGold, as the lack of items is noted only if gold was found.
Price goldAndPieces(int goldDictId, int countDictId, int key, uint32_t itemId) {
    Price price = goldOnly(goldDictId, key);
    const auto count = tableValue(countDictId, key);
    if (count)
        price.items[itemId] = int(*count);
    else if (price.gap == Price::none)
        price.gap = Price::noItems;
    return price;
}

// A star without a row of growth would leave its fighter with nothing.
Price starPrice(Price price, unsigned growthId, int star) {
    const auto* growth = getTemplate<GrowUpStarTemplate>(growthId);
    // Only a growth record that exists but lacks the star blocks the step; with no record at all
    // the price passes unchanged.
    if (growth && !growth->starGrowths.contains(star)) price.gap = Price::noGold;
    return price;
}

// An item that is listed twice for a grade is added up, not overwritten. A grade without a list
// gives noItems even when its gold is missing as well.
Price partnerWeaponPrice(int goldDictId, const std::map<int, std::vector<PartnerEquipConsumeItem>>& needs, int grade) {
    Price price = goldOnly(goldDictId, grade);
    const auto found = needs.find(grade);
    if (found == needs.end()) return {.gold = price.gold, .gap = Price::noItems};
    for (const auto& need : found->second) price.items[need.itemId] += need.count;
    return price;
}

// Here the lack of gold is reported first and ends the search, and items are looked up only after
// it. The needs are already a map by item, so they are copied as they are.
Price gearPrice(int goldDictId, const std::map<uint16_t, std::map<unsigned, uint16_t>>& needs, int grade) {
    Price price = goldOnly(goldDictId, grade);
    if (price.gap) return price;
    const auto found = needs.find(uint16_t(grade));
    if (found == needs.end()) return {.gold = price.gold, .gap = Price::noItems};
    price.items = {found->second.begin(), found->second.end()};
    return price;
}

// Goods that aren't found are worth 0 gems, which makes an offer built on them read as sold out.
int gemsFor(int64_t goodsId) {
    const auto* goods = getTemplate<GoodsTemplate>(unsigned(goodsId));
    return goods ? goods->moneyValue : 0;
}

}  // namespace

// The star less one, since weaponStarPrice adds one again: a weapon that starts with 3 stars costs
// what the step from 2 to 3 does.
Price weaponPrice(const WeaponTemplate& weapon) { return weaponStarPrice(weapon, weapon.weaponStar - 1); }

Price weaponLevelPrice(const WeaponTemplate& weapon, int level) {
    Price price = goldOnly(weapon.levelUpConsumeDictId, level + 1);
    // From stoneLevel on, the number in the gold table is meant in gems. With a stoneLevel of 20,
    // the step from 19 to 20 costs gold and the step from 20 to 21 gems.
    if (level >= weapon.stoneLevel) std::swap(price.gold, price.gems);
    // A level without an item list needs no items here and sets no gap, unlike the weapons of
    // partners.
    if (const auto needs = weapon.levelUpItemConsume.find(level + 1); needs != weapon.levelUpItemConsume.end())
        for (const auto& need : needs->second) price.items[need.id] += need.count;
    return price;
}

// The whole price stands in the row of the next rank. Without that row, as past the last rank, the
// step can't be taken.
Price weaponRankPrice(const WeaponTemplate& weapon, int rank) {
    const auto next = weapon.rankInfoMap.find(uint16_t(rank + 1));
    if (next == weapon.rankInfoMap.end()) return {.gap = Price::noGold};
    Price price;
    for (const auto& money : next->second.moneyCost) price.gold += money.count;
    for (const auto& need : next->second.itemCost) price.items[need.id] += need.count;
    return price;
}

// Gold and count come from tables that all these weapons share; only the item is the weapon's own.
Price weaponStarPrice(const WeaponTemplate& weapon, int star) {
    return goldAndPieces(priceConfig().avWeaponUpstarConsumeGold, priceConfig().avWeaponUpstarConsumeItemCount,
                         star + 1, weapon.upstarConsumeItemId);
}

Price weaponLevelPrice(const PartnerWeaponTemplate& weapon, int level) {
    return partnerWeaponPrice(weapon.levelMoneyDict, weapon.levelItemList, level + 1);
}

Price weaponRankPrice(const PartnerWeaponTemplate& weapon, int rank) {
    return partnerWeaponPrice(weapon.rankMoneyDict, weapon.rankItemList, rank + 1);
}

Price weaponStarPrice(const PartnerWeaponTemplate& weapon, int star) {
    return goldAndPieces(priceConfig().parWeaponUpstarConsumeGold, priceConfig().parWeaponUpstarConsumeItemCount,
                         star + 1, weapon.upstarConsumeItemId);
}

Price gearLevelPrice(const ClothesTemplate& piece, int level) {
    return gearPrice(piece.levelUpGoldDictId, piece.levelUpItemList, level + 1);
}

Price gearRankPrice(const ClothesTemplate& piece, int rank) {
    return gearPrice(piece.stepUpGoldDictId, piece.stepUpItemList, rank + 1);
}

// The count goes by the star in the hero's template. No gap is ever set here, so a caller can't
// tell from it that the table lacks the star.
Price callingPrice(const AvatarTemplate& hero) {
    return {.items = {{hero.starItemId, getCommonDictValue(priceConfig().avatarStarComposeDictId, hero.star)}}};
}

Price callingPrice(const PartnerTemplate& partner) {
    return {.items = {{partner.starItemId, getCommonDictValue(priceConfig().partnerStarComposeDictId, partner.star)}}};
}

Price starPrice(const AvatarTemplate& hero, int star) {
    // At star 6 this is 7, and at 7 it stays 7, so a hero with all stars gets the price of the
    // last one and no gap.
    const int next = std::min(star + 1, heroStarLimit);
    return starPrice(
        goldAndPieces(priceConfig().avatarStarGoldDictId, priceConfig().avatarStarItemDictId, next, hero.starItemId),
        hero.upstarTmplId, next);
}

// The partner's own limit caps the star: with a limit of 5, star 3 asks for 4 and star 5 again for
// 5. Without a growth record the limit is 0, and the inner max then keeps the present star's row
// instead of row 0.
Price starPrice(const PartnerTemplate& partner, int star) {
    return goldAndPieces(priceConfig().partnerStarGoldDictId, priceConfig().partnerStarItemDictId,
                         std::min(star + 1, std::max(star, starLimit(partner))), partner.starItemId);
}

Price geneRankPrice(FighterKind kind, int rank) {
    const auto& config = priceConfig();
    return goldOnly(kind == FighterKind::hero ? config.avGeneUpRankConsumeGold : config.parGeneUpRankConsumeGold,
                    rank + 1);
}

Price spellLevelPrice(int goldDictId, int level) { return goldOnly(goldDictId, level + 1); }

int piecesInsteadOf(const AvatarTemplate& hero) {
    return int(getCommonDictValue(priceConfig().partnerDecomposeItemDictId, hero.star));
}

int piecesInsteadOf(const PartnerTemplate& partner) {
    return int(getCommonDictValue(priceConfig().partnerDecomposeItemDictId, partner.star));
}

// Gold, energy and vigour go by the VIP level; any other name gets the fixed number, also a
// misspelt one.
int purchasesADay(const VipTemplate& vip, const std::string& currency) {
    constexpr int ofAnyOther = 3;
    if (currency == FinanceName::gold) return vip.buyGoldCount;
    if (currency == FinanceName::energy) return vip.buyEnergyCount;
    if (currency == FinanceName::vigour) return vip.buyVigourCount;
    return ofAnyOther;
}

// The dictionary holds a multiplier for each purchase. After 2 purchases key 3 is read; a value of
// 4 with goods worth 50 gems makes 200. The amount is the same each time.
Offer energyOffer(int bought) {
    const auto& config = priceConfig();
    return {getCommonDictValue(config.costEnergyDictId, bought + 1) * gemsFor(config.costEnergyGoodsId),
            config.costBaseEnergy};
}

Offer vigourOffer(int bought) {
    const auto& config = priceConfig();
    return {getCommonDictValue(config.costVigourDictId, bought + 1) * gemsFor(config.costVigourGoodsId),
            config.costBaseVigour};
}

// Past the last listed purchase the price stays at the last one, where energy and vigour look for
// the exact key. The amount grows by 4 percent of the VIP level's base with each purchase: a base
// of 1000 after 5 purchases gives 1000 * 120 / 100 = 1200. Multiplying before dividing keeps the
// fraction from being cut too early.
Offer goldOffer(int bought, int vipLevel) {
    const auto& config = priceConfig();
    return {valueAtOrBelow(config.costGoldPaySuperMoneyDict, bought + 1) * gemsFor(config.costGoldGoodsId),
            getCommonDictValue(config.costGoldDict, vipLevel) * (100 + 4 * bought) / 100};
}

// Unlike in the offers above, the dictionary's value is no multiplier but the id of the goods
// whose worth is the price.
int stageCountPrice(int bought) { return gemsFor(getCommonDictValue(priceConfig().costStageCountDictId, bought + 1)); }
int chipCabinetPrice(int bought) { return gemsFor(getCommonDictValue(priceConfig().expandConsumesDictId, bought + 1)); }

}  // namespace qd
