// What replies tell about the player's things, as plain values. Ids in text form stay texts where a record is passed
// on.
#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/event.h"  // Id

namespace qd {

using AttributeLists = std::unordered_map<float, std::vector<float>>;  // attribute id, its values

struct ItemTmp {
    int itemId = 0;
    int stack = 0;
    int mainAttrsRandTplId = 0;
    int64_t expiredTime = 0;
    std::string gId;
    std::string accountId;
    AttributeLists baseAttrs, mainAttrs, extraAttrs;
};

struct AvatarClothesTmp {
    uint32_t tmplId = 0;
    uint16_t rank = 0;
    uint16_t level = 0;
};

struct AvatarSpellTmp {
    uint32_t spellId = 0;
    uint32_t index = 0;
    uint16_t level = 0;
};

using GeneSlots = std::unordered_map<uint32_t, bool>;  // position, whether it is active

struct AvatarTmp {
    std::string gId;
    std::string accountId;
    uint32_t tplId = 0;
    uint8_t star = 0;
    uint16_t level = 0;
    uint32_t exp = 0;
    uint32_t status = 0;  // 1: in use
    std::string generalWeaponId;
    std::string specialWeaponId;
    std::vector<AvatarClothesTmp> clothes;
    std::vector<AvatarSpellTmp> spells;
    uint32_t geneRank = 1;
    GeneSlots genes;
    uint32_t power = 0;
    uint32_t collectPower = 0;
};

struct WeaponTmp {
    std::string gId;
    std::string owner;
    uint32_t weaponId = 0;
    uint16_t rank = 0;
    uint16_t level = 0;
    uint16_t star = 0;
};

struct PartnerEquipTmp {
    uint32_t tmplId = 0;
    uint32_t rank = 0;
    uint32_t level = 0;
};

struct PartnerTmp {
    std::string gId;
    std::string owner;
    uint32_t partnerId = 0;
    uint8_t star = 0;
    uint16_t level = 0;
    uint32_t exp = 0;
    uint8_t position = 0;  // its slot in the formation; 0: none
    uint8_t status = 0;
    uint32_t weaponId = 0;
    uint32_t weaponRank = 0;
    uint32_t weaponLevel = 0;
    uint32_t weaponStar = 0;
    std::vector<PartnerEquipTmp> equips;
    uint32_t geneRank = 1;
    GeneSlots genes;
    std::vector<AvatarSpellTmp> spells;
    uint32_t power = 0;
};

// A partner that a reward gives.
struct RewardPartnerTmp {
    Id id = 0;
    int partnerId = 0;
    int level = 0;
    int exp = 0;
    int star = 0;
    int weaponId = 0;
    int weaponLevel = 0;
    int weaponRank = 0;
    int weaponStar = 0;
    int position = 0;
    int status = 0;
    std::vector<AvatarSpellTmp> spells;
    int power = 0;
};

// One entry of a reward: an item, or the partner, avatar or weapon that came instead.
struct BuyRewardItemInfo {
    enum TemplateType { NONE, WEAPON_PIECE, PARTNER, AVATAR };

    ItemTmp item;
    int templateId = 0;
    int templateType = NONE;
    std::optional<RewardPartnerTmp> partner;
    std::optional<AvatarTmp> avatar;
    std::vector<WeaponTmp> avatarWeapons;
    std::optional<WeaponTmp> weapon;
};

struct WeaponPiece {
    std::string gId;
    uint32_t itemTmplId = 0;
    uint16_t stack = 0;
};

// A card shown after a reward that gives a weapon or pieces of one.
struct WeaponCardResult {
    enum Type { WEAPON = 1, PIECES };

    int type = 0;
    int weaponTmplId = 0;
    std::string gId;
    std::string name;
    int weaponId = 0;
    uint16_t rank = 0;
    uint16_t level = 0;
    uint16_t star = 0;
    std::vector<WeaponPiece> pieces;
};

using Finances = std::unordered_map<uint32_t, uint64_t>;  // money type, amount

struct RewardData {
    int64_t exp = 0;
    int64_t superMoney = 0;
    std::vector<BuyRewardItemInfo> rewardItems;
    std::vector<WeaponCardResult> weaponCards;  // filled when the account takes the reward
    Finances finances;
    int collectPower = 0;                                 // the account's new one; 0: not told
    std::unordered_map<uint32_t, int64_t> partnerPowers;  // by partner template
};

// What a won battle gave, for the account and for the screen that shows it.
struct StageEndReward {
    int stageId = 0;
    uint64_t exp = 0;
    int64_t accountExp = 0;
    int star = 0;
    uint32_t starMarks = 0;  // what they are for, as in BattleEntranceData
    Finances finances;
    std::unordered_map<int, int> financeBuffs;
    std::vector<ItemTmp> items;
    std::vector<WeaponCardResult> weaponCards;
    std::vector<RewardPartnerTmp> newPartners;
    std::vector<AvatarTmp> newAvatars;
    std::unordered_map<uint32_t, uint16_t> limitItems;
    std::unordered_map<uint32_t, uint16_t> randomItems;
    // The climbing tower's score and what it is made of.
    int layerScore = 0;
    int time = 0;
    int timeScore = 0;
    int reviveCount = 0;
    int reviveScore = 0;
    int buffScore = 0;
    int allScore = 0;
    int score = 0;
};

// What is left of the pieces of one consumed item.
struct ConsumeItemsRemain {
    int itemId = 0;
    std::unordered_map<Id, uint16_t> items;
};

struct SweepStageReward {
    int exp = 0;
    int64_t gold = 0;
    bool isExtra = false;
    std::vector<ItemTmp> items;
};

// A line of a limited activity's ranking.
struct LimitActivityRankInfo {
    Id owner = 0;
    int rank = 0;
    int iconId = 0;
    int level = 0;
    int vipLevel = 0;
    int64_t score = 0;
    int64_t serverId = 0;
    std::string name;
};

}  // namespace qd
