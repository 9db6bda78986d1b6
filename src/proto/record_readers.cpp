#include "proto/record_readers.h"

#include "core/GameObject.h"

namespace qd {
namespace {

void readAttributes(In lists, AttributeLists& attributes) {
    for (const auto& [name, values] : lists.members()) {
        auto& list = attributes[leadingReal(name)];
        for (const In value : values.items()) list.push_back(float(value.real()));
    }
}

// What both forms of an item have in common.
void readItemCore(In in, ItemTmp& item) {
    in.text("gId", item.gId);
    in.get<int64_t>("expiredTime", item.expiredTime);
    in.get("mainAttrsRandTplId", item.mainAttrsRandTplId);
    readAttributes(in.at("baseAttrs"), item.baseAttrs);
    readAttributes(in.at("mainAttrs"), item.mainAttrs);
    readAttributes(in.at("extraAttrs"), item.extraAttrs);
}

void readRewardObject(In data, RewardData& reward, BuyRewardItemInfo& entry) {
    data.get("collectPower", reward.collectPower);
    switch (GameObject::extractType(data.at("gId").id())) {
        case ObjectKind::Avatar:
            entry.avatar = readAvatar(data);
            entry.avatarWeapons = readWeapons(data.at("weapons"));
            break;
        case ObjectKind::Weapon:
            entry.weapon = readWeapon(data);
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
    in.get("itemId", item.itemId);
    if (!in.at("stack").to(item.stack)) in.get("count", item.stack);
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
        in.raw("index", spell.index);
        in.raw("level", spell.level);
        in.raw("spellId", spell.spellId);
    }
    return spells;
}

GeneSlots readGenes(In list) {
    GeneSlots genes;
    for (const In gene : list.items()) genes[gene.at("geneEquipPosition").num<uint32_t>()] = gene.at("isActive").yes();
    return genes;
}

AvatarTmp readAvatar(In in) {
    AvatarTmp avatar;
    in.text("gId", avatar.gId);
    in.text("accountId", avatar.accountId);
    in.raw("tplId", avatar.tplId);
    in.raw("level", avatar.level);
    in.raw("exp", avatar.exp);
    in.raw("status", avatar.status);
    in.raw("star", avatar.star);
    in.text("generalWeaponId", avatar.generalWeaponId);
    in.text("specialWeaponId", avatar.specialWeaponId);
    for (const In clothes : in.items("clothes")) {
        AvatarClothesTmp& piece = avatar.clothes.emplace_back();
        clothes.raw("tmplId", piece.tmplId);
        clothes.raw("rank", piece.rank);
        clothes.raw("level", piece.level);
    }
    avatar.spells = readSpells(in.at("spells"));
    in.get("geneRank", avatar.geneRank);
    avatar.genes = readGenes(in.at("genes"));
    in.get("power", avatar.power);
    return avatar;
}

WeaponTmp readWeapon(In in) {
    WeaponTmp weapon;
    in.text("gId", weapon.gId);
    in.text("owner", weapon.owner);
    in.raw("weaponId", weapon.weaponId);
    in.raw("rank", weapon.rank);
    in.raw("level", weapon.level);
    in.get("star", weapon.star);
    return weapon;
}

RewardPartnerTmp readRewardPartner(In in) {
    RewardPartnerTmp partner;
    in.id("gId", partner.id);
    in.raw("partnerId", partner.partnerId);
    in.raw("level", partner.level);
    in.raw("exp", partner.exp);
    in.raw("star", partner.star);
    in.raw("weaponId", partner.weaponId);
    in.raw("weaponLevel", partner.weaponLevel);
    in.raw("weaponRank", partner.weaponRank);
    in.raw("weaponStar", partner.weaponStar);
    in.raw("position", partner.position);
    in.raw("status", partner.status);
    partner.spells = readSpells(in.at("spells"));
    in.get("power", partner.power);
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
        BuyRewardItemInfo& entry = reward.rewardItems.emplace_back();
        readItemCore(in, entry.item);
        in.raw("itemId", entry.item.itemId);
        in.raw("stack", entry.item.stack);
        in.text("accountId", entry.item.accountId);
        if (in.at("templateId")) {
            in.raw("templateId", entry.templateId);
            in.raw("templateType", entry.templateType);
        }
        if (const In data = in.at("data")) readRewardObject(data, reward, entry);
    }
}

void readFinanceList(In list, RewardData& reward) {
    reward.finances.clear();
    for (const In finance : list.items()) {
        uint32_t type = 0;
        uint64_t amount = 0;
        finance.get<uint32_t>("type", type);
        if (!finance.at("value").to(amount)) finance.get<uint64_t>("count", amount);
        reward.finances.try_emplace(type, amount);
    }
}

void readPartnersPower(In list, RewardData& reward) {
    reward.partnerPowers.clear();
    for (const In partner : list.items())
        reward.partnerPowers.try_emplace(partner.at("partnerId").num<uint32_t>(), partner.at("power").num<int32_t>());
}

void addFinances(In list, Finances& finances) {
    for (const In finance : list.items())
        finances[finance.at("type").num<uint32_t>()] += finance.at("value").num<uint32_t>();
}

ConsumeItemsRemain getConsumeItemsRemainJson(In in) {
    ConsumeItemsRemain remain;
    in.get("itemId", remain.itemId);
    for (const In item : in.items("items")) {
        int stack = 0;
        item.get("stack", stack);
        remain.items.try_emplace(item.at("gId").id(), uint16_t(stack));
    }
    return remain;
}

std::vector<ConsumeItemsRemain> getVecConsumeItemsRemainJson(In object) {
    std::vector<ConsumeItemsRemain> remains;
    for (const auto& [name, item] : object.members()) remains.push_back(getConsumeItemsRemainJson(item));
    return remains;
}

std::unordered_map<uint32_t, uint16_t> readItemCounts(In list) {
    std::unordered_map<uint32_t, uint16_t> counts;
    for (const In item : list.items())
        counts.try_emplace(item.at("itemId").num<uint32_t>(), item.at("count").num<uint16_t>());
    return counts;
}

LimitActivityRankInfo getLimitActivityRankInfo(In in) {
    LimitActivityRankInfo line;
    in.get<int64_t>("owner", line.owner);
    in.get("rank", line.rank);
    in.get("iconId", line.iconId);
    in.get("level", line.level);
    in.get("vipLevel", line.vipLevel);
    in.get("score", line.score);
    in.get("serverId", line.serverId);
    in.text("name", line.name);
    return line;
}

}  // namespace qd
