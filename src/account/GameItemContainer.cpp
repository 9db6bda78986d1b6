#include <algorithm>
#include <tuple>

#include "Classes/Template/AccountTemplate.h"
#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/ServerConfigTemplate.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "account/GameItem.h"
#include "account/terms/prices.h"
#include "proto/records.h"
#include "world/GameWorld.h"

namespace qd {

// Into and out of the bag.

bool GameItemContainer::addGameItem(GameItem* item) {
    if (!item) return false;
    const int cap = item->getOwnCap();
    if (cap > 0 && getItemStack(item->getItemTemplateId()) + item->getStack() > cap) return false;
    if (GameItem* held = items.get(item->getId())) {
        held->addStack(item->getStack());
        return true;
    }
    byTemplate[item->getItemTemplateId()].push_back(item);
    return items.add(item);
}

bool GameItemContainer::addGameItem(Id id) { return addGameItem(findObject<GameItem>(id).get()); }

bool GameItemContainer::addGameItems(const std::vector<Id>& ids) {
    return !ids.empty() && std::ranges::all_of(ids, [this](Id id) { return addGameItem(id); });
}

void GameItemContainer::addGameItem(const ItemTmp& record, bool isNew) {
    auto* world = GameWorld::getInstance();
    const Id id = GameObject::getObjectId(record.gId);
    if (const ObjectHandle known = world->getGameObject(id)) {
        if (auto* item = known.as<GameItem>()) item->addStack(uint16_t(record.stack));
        return;
    }
    if (GameObject::extractType(id) != ObjectKind::Item) return;
    const auto item = world->createGameItem(id, getCurrentGameAccount(), record.itemId, uint16_t(record.stack), isNew);
    if (!item) return;
    item->expiredTime = record.expiredTime;
    if (auto* chip = dynamic_cast<GameEquip*>(item.get())) chip->setAttributes(record);
    if (addGameItem(item)) world->addGameObject(item);
}

void GameItemContainer::addGameItem(const std::vector<ItemTmp>& records, bool isNew) {
    for (const ItemTmp& record : records) addGameItem(record, isNew);
}

bool GameItemContainer::removeGameItem(Id id) {
    GameItem* item = items.get(id);
    if (!item) return false;
    std::erase(byTemplate[item->getItemTemplateId()], item);
    return items.remove(id);
}

bool GameItemContainer::removeGameItem(const std::vector<Id>& ids) {
    for (const Id id : ids) removeGameItem(id);
    return true;
}

void GameItemContainer::removeFromWorld(Id id) {
    removeGameItem(id);
    GameWorld::getInstance()->removeGameObject(id);
}

void GameItemContainer::consumeGameItem(const std::vector<ConsumeItemsRemain>& remains) {
    for (const ConsumeItemsRemain& remain : remains)
        for (const auto& item : findGameItem(remain.itemId)) {
            const auto left = remain.items.find(item->getId());
            if (left != remain.items.end())
                item->setStack(left->second);
            else
                removeFromWorld(item->getId());
        }
}

void GameItemContainer::clearGameItems() {
    byTemplate.clear();
    items.clear();
}

// What is in it.

std::vector<Ref<GameItem>> GameItemContainer::findGameItem(uint32_t tmplId) const {
    const auto found = byTemplate.find(tmplId);
    if (found == byTemplate.end()) return {};
    return {found->second.begin(), found->second.end()};
}

std::vector<Ref<GameItem>> GameItemContainer::getGameItmeList(int itemType) const {
    return items.list([&](const GameItem* item) { return item->getItemType() == itemType; });
}

int GameItemContainer::getItemStack(uint32_t tmplId) const {
    const auto found = byTemplate.find(tmplId);
    if (found == byTemplate.end()) return 0;
    int sum = 0;
    for (const GameItem* item : found->second) sum += item->getStack();
    return sum;
}

bool GameItemContainer::isCanAddGameItem(uint32_t tmplId, int count) const {
    const auto* tmpl = getTemplate<ItemTemplate>(tmplId);
    return tmpl && (tmpl->ownCap <= 0 || getItemStack(tmplId) + count <= tmpl->ownCap);
}

std::vector<Ref<GameItem>> GameItemContainer::getGameItemListByShowType(int showType, bool withEquipped,
                                                                        int minQuality) const {
    return items.list([&](const GameItem* item) {
        if (showType != ITEM_SHOW_ALL && item->getTemplate()->showType != showType) return false;
        const auto* chip = dynamic_cast<const GameEquip*>(item);
        if (!withEquipped && showType == ITEM_SHOW_CHIPS && chip && chip->isInAnyGroup()) return false;
        return item->getQuality() >= minQuality;
    });
}

// Chips.

void GameItemContainer::setAllGameEquipIsNew(bool isNew) {
    items.forEach([&](GameItem* item) {
        if (item->getItemType() == ITEM_CHIP) item->isNew = isNew;
    });
}

std::vector<Ref<GameEquip>> GameItemContainer::getChipSmeltList(const std::vector<int>& excludedQualities) const {
    std::vector<Ref<GameEquip>> chips;
    items.forEach([&](GameItem* item) {
        auto* chip = dynamic_cast<GameEquip*>(item);
        if (!chip || chip->getTemplate()->showType != ITEM_SHOW_CHIPS || chip->isInAnyGroup()) return;
        if (std::ranges::find(excludedQualities, chip->getQuality()) == excludedQualities.end()) chips.push_back(chip);
    });
    std::ranges::sort(chips, [](const auto& a, const auto& b) { return sortGameEquip(a, b); });
    return chips;
}

int GameItemContainer::getChipCapacity() const {
    const auto* rules = getTemplate<AccountTemplate>(1);
    return (rules ? rules->warehouseInitCapacity : 0) + warehouseCapacity + expandTimes * getExpandOnceCapacity();
}

int GameItemContainer::getExpandOnceCapacity() const { return ServerConfigTemplate::getInstance()->expandOnceCapacity; }

int GameItemContainer::getExpandConsumes() const { return chipCabinetPrice(expandTimes); }

bool GameItemContainer::sortGameEquip(const GameItem* a, const GameItem* b) {
    const auto worth = [](const GameItem* item) {
        return std::tuple(item->getQuality(), item->getItemTemplateId(), item->getLevel(), item->isNew);
    };
    return worth(a) < worth(b);
}

bool GameItemContainer::compare(const GameItem* a, const GameItem* b) {
    if (!a || !b) return false;
    const auto place = [](const GameItem* item) {
        const auto* chip = dynamic_cast<const GameEquip*>(item);
        return std::tuple(item->getItemType(), -item->getQuality(), -item->getLevel(),
                          chip ? chip->getEquipPosition() : 0, item->getItemTemplateId());
    };
    return place(a) < place(b);
}

}  // namespace qd
