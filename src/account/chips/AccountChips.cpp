#include "account/chips/AccountChips.h"

#include <algorithm>

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/chips/GameCoder.h"
#include "account/chips/events.h"
#include "account/events.h"
#include "account/upgrade.h"
#include "proto/MessageGameInit.h"
#include "proto/chip_messages.h"
#include "proto/replies.h"
#include "world/avatar/GameAvatar.h"

namespace qd {

void AccountChips::load(const MessageGameInit& snapshot) {
    for (const auto& [group, chipIds] : snapshot.chipGroupEquips)
        for (const std::string& id : chipIds)
            if (!id.empty()) addGameEquip(group, getChip(GameObject::getObjectId(id)));
    for (const auto& [group, avatarId] : snapshot.chipGroupAvatars) setChipGroupDefaultAvatar(group, avatarId);
}

// --- The groups ---

GameEquip* AccountChips::getChip(Id id) const { return dynamic_cast<GameEquip*>(account.getGameItem(id)); }

GameEquip* AccountChips::getGameEquipByPosition(int group, int position) const {
    if (!isGroup(group)) return nullptr;
    const auto place = chipGroups[group].find(position);
    return place == chipGroups[group].end() ? nullptr : getChip(place->second);
}

std::vector<GameEquip*> AccountChips::chipsOf(int group) const {
    std::vector<GameEquip*> chips;
    if (!isGroup(group)) return chips;
    for (const auto& [position, id] : chipGroups[group])
        if (GameEquip* chip = getChip(id)) chips.push_back(chip);
    return chips;
}

bool AccountChips::hasOtherGroup() const {
    for (int group = 0; group < chipGroupCount; ++group)
        if (group != account.getCurrentChipGroupId() && !chipGroups[group].empty()) return true;
    return false;
}

void AccountChips::addGameEquip(int group, GameEquip* chip) {
    if (!chip || !isGroup(group)) return;
    if (GameEquip* before = getGameEquipByPosition(group, chip->getEquipPosition())) before->discharge(group);
    chip->euqip(group);
    chipGroups[group][chip->getEquipPosition()] = chip->getId();
}

void AccountChips::removeGameEquip(int group, Id chipId) {
    const GameEquip* named = getChip(chipId);
    GameEquip* fitted = named ? getGameEquipByPosition(group, named->getEquipPosition()) : nullptr;
    if (!fitted) return;
    fitted->discharge(group);
    chipGroups[group].erase(fitted->getEquipPosition());
}

void AccountChips::setChipGroupDefaultAvatar(int group, Id avatarId) {
    if (isGroup(group)) chipGroupDefaultAvatars[group] = avatarId;
}

Id AccountChips::getChipGroupDefaultAvatar(int group) const {
    return isGroup(group) ? chipGroupDefaultAvatars[group] : 0;
}

GameAvatar* AccountChips::getChipGroupAvatar(int group) const {
    GameAvatar* own = account.getGameAvatar(getChipGroupDefaultAvatar(group));
    return own ? own : account.getCurrentGameAvatar();
}

// --- What a group gives ---

void AccountChips::getChipGroupBaseAttrList(AttributeMap& sum, int group) const {
    for (const GameEquip* chip : chipsOf(group)) addAttribute(sum, chip->getBaseAttrId(), chip->getBaseAttrValue());
}

void AccountChips::getChipGroupMainAttrList(AttributeMap& sum, int group) const {
    for (const GameEquip* chip : chipsOf(group))
        for (const auto& [id, value] : chip->getMainAttrs()) addAttribute(sum, id, value);
}

void AccountChips::getChipGroupExtraAttrList(AttributeMap& sum, int group) const {
    for (const GameEquip* chip : chipsOf(group))
        for (const auto& [id, value] : chip->getExtraAttrs()) addAttribute(sum, id, value);
}

std::map<uint32_t, int> AccountChips::getChipGroupStatus(int group) const {
    std::map<uint32_t, int> counts;
    for (const GameEquip* chip : chipsOf(group))
        if (getTemplate<ChipGroupEffectTemplate>(chip->getGroupEffectTmplId())) ++counts[chip->getGroupEffectTmplId()];
    return counts;
}

int AccountChips::getChipCount(uint32_t setId) const {
    int most = 0;
    for (int group = 0; group < chipGroupCount; ++group) most = std::max(most, getChipGroupStatus(group)[setId]);
    return most;
}

void AccountChips::getChipAttrVec(AttributeMap& sum) const {
    for (const GameEquip* chip : chipsOf(account.getCurrentChipGroupId())) {
        AttributeMap own;
        chip->getEquipAttrList(own);
        for (const auto& [id, value] : own) addAttribute(sum, id, value);
    }
}

std::vector<GroupEffect> AccountChips::getChipGroupEffect(int targetType, uint32_t targetTmplId) const {
    const auto isMeant = [&](const GroupEffect& effect) {
        return targetType == 0 || (effect.targetType == targetType &&
                                   (effect.targetTmplId == 0 || uint32_t(effect.targetTmplId) == targetTmplId));
    };
    std::vector<GroupEffect> effects;
    for (const auto& [setId, count] : getChipGroupStatus(account.getCurrentChipGroupId()))
        for (const GroupEffect& effect : getTemplate<ChipGroupEffectTemplate>(setId)->effectList)
            if (unsigned(count) >= effect.count && isMeant(effect)) effects.push_back(effect);
    return effects;
}

// --- Spare chips ---

GameEquip* AccountChips::findSpareChip(auto suits) const {
    GameEquip* first = nullptr;
    account.forEachGameItem([&](GameItem* item) {
        if (first || !suits(*item)) return;
        if (auto* chip = dynamic_cast<GameEquip*>(item); chip && !chip->isInAnyGroup()) first = chip;
    });
    return first;
}

bool AccountChips::isChipCanOperation() const {
    return findSpareChip([](const GameItem& item) { return item.isNew; });
}

bool AccountChips::isChipPositionCanOperation(int /*group*/, int position) const {
    return findSpareChip([position](const GameItem& item) {
        const auto* chip = item.isNew ? dynamic_cast<const GameEquip*>(&item) : nullptr;
        return chip && chip->getEquipPosition() == position;
    });
}

bool AccountChips::hasChipCanEquip(GameEquip*& first) const {
    GameEquip* found =
        findSpareChip([this](const GameItem& item) { return item.getRequireLevel() <= account.getLevel(); });
    if (found) first = found;
    return found;
}

uint64_t AccountChips::getSmelt() const { return account.getFinance(FinanceName::smelt); }

void AccountChips::setSmelt(uint64_t points) {
    account.setFinance(FinanceName::smelt, points);
    emit(account, ev::EventChipSmeltChanged);
}

// --- Coders ---

void AccountChips::getGameCoderList(std::vector<GameCoder*>& list) const {
    for (const auto& [id, coder] : coders) list.push_back(coder);
}

GameCoder* AccountChips::getGameCoder(Id id) const { return coders.contains(id) ? coders.at(id) : nullptr; }

bool AccountChips::addGameCoder(GameCoder* coder) { return coder && coders.emplace(coder->getId(), coder).second; }

void AccountChips::setCurrentGameCoder(Id id) {
    if (coders.contains(id)) currentGameCoder = id;
}

// --- Replies ---

void AccountChips::handle_equip(MessageEquip& reply) {
    addGameEquip(int(reply.groupId), getChip(reply.equipGid));
    for (const auto& [number, formation] : reply.fightFormation) {
        account.setBattleFormation(number, formation);
        if (number == account.getCurrentFormationId()) account.applyFormation(formation, number);
    }
    emit(account, ev::equipChange);
}

void AccountChips::handle_unEquip(MessageUnEquip& reply) {
    removeGameEquip(int(reply.groupId), reply.equipGid);
    emit(account, ev::equipChange);
}

void AccountChips::handle_chipCoding(MessageChipCoding& reply) {
    const GameEquip* chip = getChip(GameObject::getObjectId(reply.chipId));
    if (!chip) return;
    account.setGold(left(account.getGold(), chip->getRecastGold()));
    account.setCode(left(account.getCode(), chip->getRecastCode()));
    emit(account, ev::onChipCoding, reply);
}

void AccountChips::handle_chipCodingConfirm(MessageChipCodingConfirm& reply) {
    GameEquip* chip = getChip(GameObject::getObjectId(reply.chipId));
    if (!chip) return;
    const AttributeMap before = chip->getExtraAttrs();
    chip->setExtraAttr(reply.extraAttrs);
    emit(account, ev::AttrChange, writtenChanges(before, chip->getExtraAttrs()));
    emit(account, ev::onChipCodingConfirm, reply);
}

void AccountChips::discard(const std::vector<Id>& chipIds) {
    for (const Id id : chipIds) {
        for (auto& places : chipGroups) std::erase_if(places, [id](const auto& place) { return place.second == id; });
        if (getChip(id)) account.removeFromWorld(id);
    }
}

void AccountChips::handle_chipResolve(MessageChipResolve& reply) {
    discard(reply.chipIdList);
    for (const auto& [type, amount] : reply.finances)
        account.setFinance(uint8_t(type), account.getFinance(uint8_t(type)) + std::max(0, amount));
    emit(account, ev::onChipResolve, reply);
}

void AccountChips::handle_chipSmelt(MessageChipSmelt& reply) {
    discard(reply.chipList);
    setSmelt(getSmelt() + reply.smelt);
    account.addGameItem(reply.items, true);
    emit(account, ev::chipSmelt, reply);
}

void AccountChips::addReplies(Replies& replies) {
    replies.on(&AccountChips::handle_equip);
    replies.on(&AccountChips::handle_unEquip);
    replies.say<MessageSetChipGroupAvatar>(ev::SetChipGroupAvatarFinished);
    replies.on(&AccountChips::handle_chipCoding);
    replies.on(&AccountChips::handle_chipCodingConfirm);
    replies.on(&AccountChips::handle_chipResolve);
    replies.on(&AccountChips::handle_chipSmelt);
}

}  // namespace qd
