/*
 * Turns parts of a parsed reply into plain records such as items, avatars, weapons, partners,
 * finances and ranking lines. Large readers are built from small ones: readRewardList() reads the
 * item part of an entry itself and passes its "data" to readRewardObject(), which picks the reader
 * by the kind of object. Nothing is kept here between calls; a function returns a new record or
 * fills the one it is given. Those that fill a list or map of RewardData clear it first, while
 * addFinances() adds to what is there.
 */
#include "proto/record_readers.h"

#include <algorithm>

#include "core/GameObject.h"

namespace qd {
namespace {

// The map is keyed by the number at the start of the member's name, so two names that give the
// same number share one list. Values are appended, never cleared, which is why the item passed in
// should be a fresh one.
void readAttributes(In lists, AttributeLists& attributes) {
    for (const auto& [name, values] : lists.members()) {
        auto& list = attributes[leadingReal(name)];
        for (const In value : values.items()) list.push_back(float(value.real()));
    }
}

// What both forms of an item have in common.
void readItemCore(In in, ItemTmp& item) {
    in.OPTIONAL(item.gId);
    in.optional<int64_t>("expiredTime", item.expiredTime);
    in.OPTIONAL(item.mainAttrsRandTplId);
    readAttributes(in.at("baseAttrs"), item.baseAttrs);
    readAttributes(in.at("mainAttrs"), item.mainAttrs);
    readAttributes(in.at("extraAttrs"), item.extraAttrs);
}

// The kind is taken from the object's gId, not from templateType. For a kind without a case the
// optionals stay empty and the entry is just its item. collectPower belongs to the whole reward,
// so an entry that tells it overwrites what an earlier one told.
void readRewardObject(In data, RewardData& reward, BuyRewardItemInfo& entry) {
    data.OPTIONAL(reward.collectPower);
    switch (GameObject::extractType(data.at("gId").id())) {
        case ObjectKind::Avatar:
            entry.avatar = readAvatar(data);
            // AvatarTmp has no place for weapons, so those that come with the avatar are read
            // apart and kept beside it in the entry.
            entry.avatarWeapons = readWeapons(data.at("weapons"));
            break;
        case ObjectKind::Weapon:
            entry.weapon = readWeapon(data);
            // readWeapon() may have filled the owner from the reply; a weapon in a reward is
            // passed on without one.
            entry.weapon->owner.clear();
            break;
        case ObjectKind::Partner:
            entry.partner = readRewardPartner(data);
            break;
    }
}

}  // namespace

ItemTmp getItemTmpFromJson(In in) {
    ItemTmp item;
    readItemCore(in, item);
    in.OPTIONAL(item.itemId);
    // "stack" goes before "count": a row with stack 5 and count 3 gives 5, a row with just count 3
    // gives 3.
    if (!in.at("stack").to(item.stack)) in.optional("count", item.stack);
    return item;
}

std::vector<ItemTmp> readItems(In list) {
    std::vector<ItemTmp> items;
    items.reserve(list.items().size());
    for (const In item : list.items()) items.push_back(getItemTmpFromJson(item));
    return items;
}

std::vector<AvatarSpellTmp> readSpells(In list) {
    std::vector<AvatarSpellTmp> spells;
    for (const In in : list.items()) {
        AvatarSpellTmp& spell = spells.emplace_back();
        in.REQUIRED(spell.index, spell.level, spell.spellId);
    }
    return spells;
}

// Assigning through [] means that for a position listed twice the last state stays, unlike the
// try_emplace() readers below, where the first does. A position that isn't listed has no entry in
// the map at all.
GeneSlots readGenes(In list) {
    GeneSlots genes;
    for (const In gene : list.items()) genes[gene.at("geneEquipPosition").num<uint32_t>()] = gene.at("isActive").yes();
    return genes;
}

AvatarTmp readAvatar(In in) {
    AvatarTmp avatar;
    in.OPTIONAL(avatar.gId, avatar.accountId);
    in.REQUIRED(avatar.tplId, avatar.level, avatar.exp, avatar.status, avatar.star);
    in.OPTIONAL(avatar.generalWeaponId, avatar.specialWeaponId);
    for (const In clothes : in.items("clothes")) {
        AvatarClothesTmp& piece = avatar.clothes.emplace_back();
        clothes.REQUIRED(piece.tmplId, piece.rank, piece.level);
    }
    avatar.spells = readSpells(in.at("spells"));
    in.OPTIONAL(avatar.geneRank);
    avatar.genes = readGenes(in.at("genes"));
    in.OPTIONAL(avatar.power);
    return avatar;
}

WeaponTmp readWeapon(In in) {
    WeaponTmp weapon;
    in.OPTIONAL(weapon.gId, weapon.owner);
    in.REQUIRED(weapon.weaponId, weapon.rank, weapon.level);
    in.OPTIONAL(weapon.star);
    return weapon;
}

RewardPartnerTmp readRewardPartner(In in) {
    RewardPartnerTmp partner;
    in.idOrZero("gId", partner.id);
    in.REQUIRED(partner.partnerId, partner.level, partner.exp, partner.star, partner.weaponId, partner.weaponLevel,
                partner.weaponRank, partner.weaponStar, partner.position, partner.status);
    partner.spells = readSpells(in.at("spells"));
    in.OPTIONAL(partner.power);
    return partner;
}

std::vector<WeaponTmp> readWeapons(In list) {
    std::vector<WeaponTmp> weapons;
    for (const In weapon : list.items()) weapons.push_back(readWeapon(weapon));
    return weapons;
}

void readRewardList(In list, RewardData& reward) {
    reward.rewardItems.clear();
    for (const In in : list.items()) {
        // The reference holds for the whole round, since nothing below adds to rewardItems before
        // the next emplace_back(). Code that did so could move the entries and leave it dangling.
        BuyRewardItemInfo& entry = reward.rewardItems.emplace_back();
        readItemCore(in, entry.item);
        in.REQUIRED(entry.item.itemId, entry.item.stack);
        in.OPTIONAL(entry.item.accountId);
        // templateType is required only along with a templateId. An entry without one keeps
        // templateId 0 and type NONE.
        if (in.at("templateId")) {
            in.REQUIRED(entry.templateId, entry.templateType);
        }
        if (const In data = in.at("data")) readRewardObject(data, reward, entry);
    }
}

void readFinanceList(In list, RewardData& reward) {
    reward.finances.clear();
    for (const In finance : list.items()) {
        uint32_t type = 0;
        uint64_t amount = 0;
        finance.optional<uint32_t>("type", type);
        // The amount may come under either name, and "value" is tried first. With type 1 listed as
        // 50 and again as 70, try_emplace() below keeps 50.
        if (!finance.at("value").to(amount)) finance.optional<uint64_t>("count", amount);
        reward.finances.try_emplace(type, amount);
    }
}

void readPartnersPower(In list, RewardData& reward) {
    reward.partnerPowers.clear();
    for (const In partner : list.items())
        reward.partnerPowers.try_emplace(partner.at("partnerId").num<uint32_t>(), partner.at("power").num<int32_t>());
}

// Adds to the caller's amounts without clearing them. Values are read signed and negative ones
// count as 0, because the sums are unsigned and a negative value would lower or wrap them: 100 in
// hand with rows of 30 and -5 gives 130.
void addFinances(In list, Finances& finances) {
    for (const In finance : list.items())
        finances[finance.at("type").num<uint32_t>()] += std::max<int64_t>(0, finance.at("value").num<int64_t>());
}

ConsumeItemsRemain getConsumeItemsRemainJson(In in) {
    ConsumeItemsRemain remain;
    in.OPTIONAL(remain.itemId);
    for (const In item : in.items("items")) {
        int stack = 0;
        item.OPTIONAL(stack);
        remain.items.try_emplace(item.at("gId").id(), uint16_t(stack));
    }
    return remain;
}

std::vector<ConsumeItemsRemain> getVecConsumeItemsRemainJson(In object) {
    std::vector<ConsumeItemsRemain> remains;
    // The members' names are dropped; the item id comes from inside the member.
    for (const auto& [name, item] : object.members()) remains.push_back(getConsumeItemsRemainJson(item));
    return remains;
}

void Growth::readGrowth(In in) {
    in.OPTIONAL(power);
    // This list is replaced whole, whatever it held before, while the two powers around it are
    // optional in the reply.
    consumeItemsRemain = getVecConsumeItemsRemainJson(in.at("consumeItemsRemain"));
    in.OPTIONAL(collectPower);
}

std::unordered_map<uint32_t, uint16_t> readItemCounts(In list) {
    std::unordered_map<uint32_t, uint16_t> counts;
    for (const In item : list.items())
        counts.try_emplace(item.at("itemId").num<uint32_t>(), item.at("count").num<uint16_t>());
    return counts;
}

LimitActivityRankInfo getLimitActivityRankInfo(In in) {
    LimitActivityRankInfo line;
    in.optional<int64_t>("owner", line.owner);
    in.OPTIONAL(line.rank, line.iconId, line.level, line.vipLevel, line.score, line.serverId, line.name);
    return line;
}

}  // namespace qd
