/*
 * Tracks how far an avatar or partner has come along a line of ranks and which slots of the
 * present rank are filled. The attributes are a cache computed from rank and filled, so a change
 * to either has to be followed by updateAttrData. The can methods test unlocks, items, levels and
 * gold; equip and upRank then apply a step that has been agreed, refresh the cache and send events
 * with the difference.
 */
#include "account/GameGene.h"

#include "Classes/Template/AttributeTemplate.h"
#include "Classes/Template/EquipTemplate.h"
#include "account/GameAccount.h"
#include "account/events.h"
#include "account/names.h"
#include "account/terms/power.h"
#include "account/upgrade.h"
#include "core/Platform.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/partner/GamePartner.h"

namespace qd {

Ref<GameGene> GameGene::create(Id id, uint32_t lineTmplId, uint32_t rank, const Slots& slots,
                               GeneralGameObject* owner) {
    const auto* line = qd::getTemplate<GeneLineTemplate>(lineTmplId);
    if (!owner || !line) return nullptr;
    auto gene = Ref<GameGene>::adopt(new GameGene(id, line, rank, owner));
    gene->setEventContainer(Platform::getInstance()->createEventContainer());
    // Slots come before attributes, because updateAttrData adds up what initEquip has put into
    // filled. Slot indices that the rank doesn't have are dropped by addEqup.
    gene->initEquip(slots);
    gene->updateAttrData();
    return gene;
}

GameGene::GameGene(Id id, const GeneLineTemplate* line, uint32_t rank, GeneralGameObject* owner)
    : GameObject(id), line(line), owner(owner), rank(rank) {}

uint32_t GameGene::getTmplId() const { return line->tmplId; }
// The key of the last entry is the highest rank. An empty line gives 0, so canUpRank then answers
// UPGRADE_NEVER at every rank.
uint32_t GameGene::getMaxRank() const { return line->rankList.empty() ? 0 : line->rankList.rbegin()->first; }

void GameGene::setRank(uint32_t rank) {
    // The filled slots stay as they are, unlike in upRank, and are counted against the slots of
    // the new rank.
    this->rank = rank;
    updateAttrData();
}

const GeneTemplate* GameGene::getGeneTemplate(uint32_t rank) const {
    return geneOfRank(*line, rank ? rank : this->rank);
}

const GeneEquipData* GameGene::getSlot(uint32_t index) const {
    const auto* gene = getGeneTemplate();
    // Null also marks the end of the slots, which the loop in canOperation relies on to stop.
    return gene && index < gene->geneEquipList.size() ? &gene->geneEquipList[index] : nullptr;
}

GameAccount* GameGene::getAccount() const {
    if (const auto* avatar = dynamic_cast<GameAvatar*>(owner.get())) return avatar->getOwner();
    if (const auto* partner = dynamic_cast<GamePartner*>(owner.get())) return partner->getOwner();
    return nullptr;
}

// Attributes.

void GameGene::addEqup(uint32_t index) {
    if (const auto* slot = getSlot(index)) filled[index] = slot->geneEquipId;
}

void GameGene::initEquip(const Slots& slots) {
    for (const auto& [index, isFilled] : slots)
        if (isFilled) addEqup(index);
}

AttributeMap GameGene::getEquipAttr(uint32_t index) const {
    const auto* slot = getSlot(index);
    return slot ? genePlaceAttributes(*slot) : AttributeMap();
}

void GameGene::updateAttrData() {
    // Starts afresh from the rank's own attributes, so repeated calls don't add a slot twice.
    attributes = attributesOf(line->rankAttrDict, rank);
    for (const auto& [index, item] : filled)
        for (const auto& [id, value] : getEquipAttr(index)) addAttribute(attributes, id, value);
}

void GameGene::announceChange() { emit(*this, ev::GeneChange, {owner ? owner->getId() : 0, int(getTmplId())}); }

// Filling a slot.

int GameGene::canEquip(uint32_t index) const {
    const auto* account = getAccount();
    const bool isAvatars = GameAvatar::isGameAvatar(owner);
    // getAccount gives null once the owner is gone, so this check must stay ahead of the
    // owner->getLevel() call below.
    if (!account ||
        !account->isOpenByFunctionName(isAvatars ? FunctionName::equipGene : FunctionName::partnerEquipGene))
        return UPGRADE_NOT_OPEN;
    const auto* slot = getSlot(index);
    if (!slot || isFilled(index)) return UPGRADE_NEVER;
    if (account->getItemStack(slot->geneEquipId) < slot->count) return UPGRADE_ITEMS_SHORT;
    // Here UPGRADE_LEVEL_AT_MAXIMUM means that the owner's level is below what the slot demands.
    // Items are tested first, so a shortage hides a level that is too low.
    return owner->getLevel() < slot->demandLevel ? UPGRADE_LEVEL_AT_MAXIMUM : UPGRADE_POSSIBLE;
}

bool GameGene::canComposeEquip(uint32_t index) const {
    const auto* account = getAccount();
    const auto* slot = getSlot(index);
    return account && slot && !isFilled(index) && account->getItemComposeStack(slot->geneEquipId, slot->count);
}

void GameGene::equip(uint32_t index) {
    const auto* slot = getSlot(index);
    if (!slot || isFilled(index)) return;
    addEqup(index);
    // addEqup touches only filled, so attributes still holds the old values here; the copy has to
    // be made before updateAttrData for the events to show a difference.
    const AttributeMap before = attributes;
    updateAttrData();
    announceChange();
    emit(*this, ev::AttrChange, writtenChanges(before, attributes));
}

// The next rank.

uint64_t GameGene::getUpRankConsumeGold() const {
    return geneRankPrice(GameAvatar::isGameAvatar(owner) ? FighterKind::hero : FighterKind::partner, rank).gold;
}

int GameGene::canUpRank() const {
    if (rank >= getMaxRank()) return UPGRADE_NEVER;
    const auto* gene = getGeneTemplate();
    if (!gene) return UPGRADE_SLOTS_OPEN;
    for (uint32_t index = 0; index < gene->geneEquipList.size(); ++index) {
        const auto found = filled.find(index);
        // The item is compared as well as the index, so an entry left from another rank doesn't
        // count if this slot asks for something else.
        if (found == filled.end() || found->second != gene->geneEquipList[index].geneEquipId) return UPGRADE_SLOTS_OPEN;
    }
    const auto* account = getAccount();
    if (!account || !account->isOpenByFunctionName(FunctionName::geneUpRank)) return UPGRADE_NOT_OPEN;
    return account->getGold() < getUpRankConsumeGold() ? UPGRADE_GOLD_SHORT : UPGRADE_POSSIBLE;
}

void GameGene::upRank() {
    clearEquip();
    // Has to precede ++rank, since the price is looked up by the rank being left.
    if (auto* account = getAccount()) account->setGold(left(account->getGold(), getUpRankConsumeGold()));
    ++rank;
    // Still includes the slots cleared above, because the cache hasn't been rebuilt. The change
    // sent below therefore covers both the new rank's gain and the loss of the old slots.
    const AttributeMap before = attributes;
    updateAttrData();
    announceChange();
    emit(*this, ev::UpQuality, {int(rank), calcAttrChange(before, attributes)});
    emit(*this, ev::AttrChange, writtenChanges(before, attributes));
}

bool GameGene::canEquipAll() const {
    const auto* account = getAccount();
    const auto* gene = getGeneTemplate();
    if (!account || !gene) return false;
    // Needs are summed by item, since slots may share one: two slots asking for 2 and 3 of the
    // same item need 5, and a stock of 4 would pass each slot alone but not both. With no slot
    // left to fill, the map stays empty and the answer is true.
    std::map<uint32_t, int> needs;
    for (uint32_t index = 0; index < gene->geneEquipList.size(); ++index) {
        const GeneEquipData& slot = gene->geneEquipList[index];
        if (isFilled(index)) continue;
        if (owner->getLevel() < slot.demandLevel) return false;
        needs[slot.geneEquipId] += slot.count;
    }
    for (const auto& [item, count] : needs)
        if (!account->getItemStackWithCompound(item, count)) return false;
    return true;
}

bool GameGene::canOperation() {
    if (rank == getMaxRank()) return false;
    if (canUpRank() == UPGRADE_POSSIBLE) return true;
    for (uint32_t index = 0; getSlot(index); ++index)
        if (canEquip(index) == UPGRADE_POSSIBLE) return true;
    // Reached only when neither a rank nor a single slot can be taken right now. The event is the
    // only sign of this case, as the result is still false.
    if (canEquipAll()) emit(*this, ev::GameGeneCanUpRank, *this);
    return false;
}

}  // namespace qd
