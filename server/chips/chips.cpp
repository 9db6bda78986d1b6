// Chips: their values, the groups they are fitted into, rewriting and melting them.
#include "chips/chips.h"

#include <algorithm>
#include <cmath>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/GameEquip.h"
#include "account/terms/chips.h"
#include "account/upgrade.h"
#include "basics/fighters.h"
#include "frame/Feature.h"
#include "frame/dice.h"
#include "proto/chip_messages.h"

namespace server {

using namespace qd;

namespace {

constexpr int chipIsFitted = 476, chipTooPlain = 477, chipTooHigh = 478;
constexpr int mostMelted = 6, mostResolved = 200;
constexpr int slagForACard = 10;

struct ChipGroup {
    std::string avatarId;
    std::map<int, std::string> chips;  // by position
    STORED(ChipGroup, avatarId, chips)
};

struct Chips {
    static constexpr const char* kind = "chips";
    std::map<int, ChipGroup> groups;
    // The last rewriting, until it is confirmed.
    std::string proposedFor;
    Item::Attributes proposal;
    STORED(Chips, groups, proposedFor, proposal)
};

const ItemTemplate& kindOf(const Item& chip) {
    existing(getTemplate<EquipTemplate>(chip.itemId));
    return existing(getTemplate<ItemTemplate>(chip.itemId));
}

int positionOf(const Item& chip) { return existing(getTemplate<EquipTemplate>(chip.itemId)).equipPosition; }

// --- Values ---

const AttributeMap& valuesAtLevelOf(const ItemTemplate& kind) {
    return attributesOf(ServerConfigTemplate::getInstance()->EquipMainAttrValDict, kind.level);
}

// As the screens write it: whole numbers, or tenths of a per cent; never nothing.
float evened(uint16_t attributeId, float value) {
    const auto* attribute = getTemplate<AttributeTemplate>(attributeId);
    const float steps = attribute && attribute->isPercent ? 1000 : 1;
    return std::max(1.f, std::round(value * steps)) / steps;
}

// Some of the attributes that it doesn't have yet; their number and size go by its quality, and by luck.
Item::Attributes rollExtras(const Item& chip) {
    const ItemTemplate& kind = kindOf(chip);
    const QualityTemplate& quality = existing(getTemplate<QualityTemplate>(kind.quality));
    std::vector<std::pair<uint16_t, float>> choices;
    for (const auto& [id, value] : valuesAtLevelOf(kind))
        if (const auto key = std::to_string(id); !chip.baseAttrs.contains(key) && !chip.mainAttrs.contains(key))
            choices.emplace_back(id, value.first);

    Item::Attributes extras;
    const auto [fewest, most] = GameEquip::getRandomAttrCount(chip.itemId);  // as the game tells it
    int count = randomBetween(fewest, std::max(fewest, most));
    for (; count > 0 && !choices.empty(); --count) {
        const auto drawn = choices.begin() + randomBetween(0, int(choices.size()) - 1);
        const float luck = float(randomBetween(30, 70)) / 100;
        extras[std::to_string(drawn->first)] = {evened(drawn->first, drawn->second * quality.attrRatio * luck)};
        choices.erase(drawn);
    }
    return extras;
}

void giveValues(Player&, Item& chip) {
    const auto* equip = getTemplate<EquipTemplate>(chip.itemId);
    if (!equip) return;
    for (const auto& [id, value] : GameEquip::getBaseAttrTemplate(chip.itemId))
        chip.baseAttrs[std::to_string(id)] = {value.first};

    const auto* library = getTemplate<ChipMainAttrTemplate>(equip->mainAttrLibId);
    if (library && !library->tmpList.empty()) {
        const auto drawn = std::next(library->tmpList.begin(), randomBetween(0, int(library->tmpList.size()) - 1));
        chip.mainAttrsRandTplId = int(drawn->first);
        AttributeMap main;
        addAttributes(main, valuesAtLevelOf(kindOf(chip)), drawn->second.tmpAttrList);
        for (const auto& [id, value] : main) chip.mainAttrs[std::to_string(id)] = {value.first};
    }
    chip.extraAttrs = rollExtras(chip);
}

// --- Groups ---

ChipGroup& openGroup(Turn& turn, Ask ask) {
    const int groupId = ask.number("groupId", 0, chipGroupCount - 1);
    turn.me.requireOpen(chipGroupFeatures[groupId]);
    return turn.me.state<Chips>().groups[groupId];
}

Json withGroupId(Ask ask, const Json& keys) {
    return with(keys, {{"groupId", ask.number("groupId", 0, chipGroupCount)}});
}

Json equip(Turn& turn, Ask ask) {
    const Item& chip = turn.me.item(ask.id("equipGid"));
    require(kindOf(chip).requireLevel <= turn.me.account.level, chipTooHigh);
    const bool isFirst = std::ranges::all_of(turn.me.state<Chips>().groups,
                                             [](const auto& entry) { return entry.second.chips.empty(); });
    openGroup(turn, ask).chips[positionOf(chip)] = chip.gId;
    const Json reply = withGroupId(ask, {{"equipGid", chip.gId}});
    return isFirst ? with(reply, {{"fightFormation", takeChipsAlong(turn.me, reply.at("groupId"))}}) : reply;
}

Json unEquip(Turn& turn, Ask ask) {
    const Item& chip = turn.me.item(ask.id("equipGid"));
    auto& places = openGroup(turn, ask).chips;
    require(std::erase_if(places, [&](const auto& place) { return place.second == chip.gId; }), Refused::notNow);
    return withGroupId(ask, {{"equipGid", chip.gId}});
}

Json setChipGroupAvatar(Turn& turn, Ask ask) {
    const Hero& hero = turn.me.hero(ask.id("avatarId"));
    openGroup(turn, ask).avatarId = hero.gId;
    return withGroupId(ask, {{"avatarId", hero.gId}});
}

void tellGroups(Player& player, Json& data) {
    Json& groups = data["equips"] = Json::array();
    for (const auto& [groupId, group] : player.state<Chips>().groups) {
        Json told = {{"groupId", groupId}};
        if (!group.avatarId.empty()) told["avatarId"] = group.avatarId;
        for (const auto& [position, chipId] : group.chips) told["position" + std::to_string(position)] = chipId;
        groups.push_back(told);
    }
}

// --- Rewriting ---

Json proposeExtras(Turn& turn, Ask ask) {
    turn.me.requireOpen(FunctionName::chip);
    const Item& chip = turn.me.item(ask.id("chipId"));
    const ItemTemplate& kind = kindOf(chip);
    require(kind.quality >= ServerConfigTemplate::getInstance()->CoderBaseQuality, chipTooPlain);
    turn.me.pay(FinanceName::gold, chipRecastGold(kind));
    turn.me.pay(FinanceName::code, chipRecastCode(kind));

    Chips& chips = turn.me.state<Chips>();
    chips.proposedFor = chip.gId;
    chips.proposal = rollExtras(chip);
    Json extras = Json::array();
    for (const auto& [id, values] : chips.proposal) extras.push_back({{"attrId", id}, {"attrValue", values}});
    return {{"chipId", chip.gId}, {"extraAttrs", extras}};
}

Json confirmExtras(Turn& turn, Ask ask) {
    Item& chip = turn.me.item(ask.id("chipId"));
    Chips& chips = turn.me.state<Chips>();
    require(std::exchange(chips.proposedFor, "") == chip.gId, Refused::notNow);
    chip.extraAttrs = std::exchange(chips.proposal, {});
    return {{"chipId", chip.gId}, {"extraAttrs", chip.extraAttrs}};
}

// --- Taking apart and melting ---

struct Scrap {
    int64_t cards = 0;
    int lowestQuality = INT32_MAX;
};

Scrap takeSpareChips(Player& player, const std::vector<std::string>& chipIds) {
    player.requireOpen(FunctionName::chip);
    require(!chipIds.empty(), Refused::nonsense);
    Scrap scrap;
    for (const std::string& id : chipIds) {
        const ItemTemplate& kind = kindOf(player.item(id));
        require(!isFitted(player, id), chipIsFitted);
        player.takeItem(id, 1);
        scrap.cards += chipResolveCode(kind);
        scrap.lowestQuality = std::min<int>(scrap.lowestQuality, kind.quality);
    }
    return scrap;
}

Json resolveChips(Turn& turn, Ask ask) {
    const auto chipIds = ask.ids("chipIdList", mostResolved);
    const Scrap scrap = takeSpareChips(turn.me, chipIds);
    turn.me.earn(FinanceName::code, scrap.cards);
    return {{"chipIdList", chipIds}, {"finance", Json::array({toldMoney(FinanceName::code, scrap.cards)})}};
}

// Any chip of the next quality; where there is none, of this one.
Drops drawChipAbove(int quality) {
    for (const int wanted : {quality + 1, quality}) {
        std::vector<uint32_t> kinds;
        for (const auto& [id, equip] : *TemplateManager<EquipTemplate>::getInstance())
            if (const auto* item = getTemplate<ItemTemplate>(id); item && item->quality == wanted) kinds.push_back(id);
        if (!kinds.empty()) return {{kinds[randomBetween(0, int(kinds.size()) - 1)], 1}};
    }
    return {};
}

// Each chip is a sixth of the chance of a new one.
Json smeltChips(Turn& turn, Ask ask) {
    const auto chipIds = ask.ids("chipList", mostMelted);
    const Scrap scrap = takeSpareChips(turn.me, chipIds);
    const int64_t slag = scrap.cards * slagForACard;
    turn.me.earn(FinanceName::smelt, slag);
    const bool isLucky = randomBetween(1, mostMelted) <= std::ssize(chipIds);
    const Json yield = {{"smelt", slag},
                        {"item", turn.me.giveItems(isLucky ? drawChipAbove(scrap.lowestQuality) : Drops{})}};
    turn.did(Deed::chipSmelted, std::ssize(chipIds));
    return {{"chipList", chipIds}, {"newChipList", Json::array({yield})}};
}

}  // namespace

bool isFitted(Player& player, const std::string& chipId) {
    for (const auto& [groupId, group] : player.state<Chips>().groups)
        for (const auto& [position, fitted] : group.chips)
            if (fitted == chipId) return true;
    return false;
}

Feature chipsFeature() {
    return {.name = "chips",
            .operations =
                {
                    answer<MessageEquip>(equip),
                    answer<MessageUnEquip>(unEquip),
                    answer<MessageSetChipGroupAvatar>(setChipGroupAvatar),
                    answer<MessageChipResolve>(resolveChips),
                    answer<MessageChipCoding>(proposeExtras),
                    answer<MessageChipCodingConfirm>(confirmExtras),
                    answer<MessageChipSmelt>(smeltChips),
                },
            .snapshot = tellGroups,
            .onNewItem = giveValues};
}

}  // namespace server
