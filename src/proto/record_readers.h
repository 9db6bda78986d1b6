// The records that several replies share, read from their place in a reply.
#pragma once
#include "proto/json.h"
#include "proto/records.h"

namespace qd {

ItemTmp getItemTmpFromJson(In item);
std::vector<ItemTmp> readItems(In list);
AvatarTmp readAvatar(In avatar);
WeaponTmp readWeapon(In weapon);
RewardPartnerTmp readRewardPartner(In partner);
std::vector<WeaponTmp> readWeapons(In list);
std::vector<AvatarSpellTmp> readSpells(In list);
GeneSlots readGenes(In list);

void readRewardList(In list, RewardData& reward);
void readFinanceList(In list, RewardData& reward);    // of a type listed twice the first amount stays
void readPartnersPower(In list, RewardData& reward);  // likewise
void addFinances(In list, Finances& finances);        // of a type listed twice all amounts count

ConsumeItemsRemain getConsumeItemsRemainJson(In item);
std::vector<ConsumeItemsRemain> getVecConsumeItemsRemainJson(In object);

// What a reply brings besides when a fighter has grown.
struct Growth {
    int power = 0;  // the fighter's
    std::vector<ConsumeItemsRemain> consumeItemsRemain;
    int collectPower = 0;  // the account's

    void readGrowth(In in);
};

std::unordered_map<uint32_t, uint16_t> readItemCounts(In list);  // of an item listed twice the first count stays

LimitActivityRankInfo getLimitActivityRankInfo(In line);

}  // namespace qd
