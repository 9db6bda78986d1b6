// Some pieces of one item: in the bag, in a reward, or lying in a battle.
#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "core/GameObject.h"
#include "world/IdContainer.h"

namespace qd {

class GameAccount;
class GameEquip;
class ItemLogic;
struct ConsumeItemsRemain;
struct ItemTemplate;
struct ItemTmp;

enum ItemShowType { ITEM_SHOW_CHIPS = 2, ITEM_SHOW_ALL = 7 };

class GameItem : public GameObject {
 public:
    // Null without the record, or for 0 pieces.
    static Ref<GameItem> create(Id id, GameAccount* account, uint32_t tmplId, int stack, bool isNew);

    const ItemTemplate* getTemplate() const { return tmpl; }
    uint32_t getItemTemplateId() const;
    int getItemType() const;
    int getQuality() const;
    int getLevel() const;
    int getRequireLevel() const;
    int getOwnCap() const;  // how many one may own; 0 or less: any number
    virtual std::string getName() const;

    GameAccount* getOwner() const { return owner; }
    void setOwner(GameAccount* account) { owner = account; }
    int getStack() const { return stack; }
    void setStack(int count) { stack = count; }
    void addStack(int count);  // up to what one may own
    void cutStack(int count);

    bool canUse(Id target, int count) const;
    bool use(Id target, int count);
    virtual bool isSalable(int count) const;
    void sell(int count);
    bool isCompostable() const;
    bool isExpired() const;

    const char* getObjectTypeString() const override { return "GameItem"; }

    bool isNew = false;
    int64_t expiredTime = 0;  // server seconds; 0: never

 protected:
    GameItem(Id id, GameAccount* account, const ItemTemplate* tmpl, const ItemLogic* logic, int stack, bool isNew);

 private:
    const ItemTemplate* tmpl;
    const ItemLogic* logic;
    GameAccount* owner;
    int stack;
};

// The player's bag.
class GameItemContainer {
 public:
    GameItem* getGameItem(Id id) const { return items.get(id); }
    // Pieces of an item that is here already are added to it. False when one may not own so many.
    bool addGameItem(GameItem* item);
    bool addGameItem(Id id);
    bool addGameItems(const std::vector<Id>& ids);
    // What a reply gives: a new item, or more pieces of one that is there.
    void addGameItem(const ItemTmp& record, bool isNew);
    void addGameItem(const std::vector<ItemTmp>& records, bool isNew);
    bool removeGameItem(Id id);
    bool removeGameItem(const std::vector<Id>& ids);
    void removeFromWorld(Id id);  // used up, sold or melted
    // Replies tell what is left of each consumed item; one they don't name is used up.
    void consumeGameItem(const std::vector<ConsumeItemsRemain>& remains);
    void clearGameItems();

    std::vector<Ref<GameItem>> getGameItemList() const { return items.list(); }
    std::vector<Ref<GameItem>> getGameItemList(auto keep) const { return items.list(keep); }
    void forEachGameItem(auto each) const { items.forEach(each); }
    std::vector<Ref<GameItem>> findGameItem(uint32_t tmplId) const;
    std::vector<Ref<GameItem>> getGameItmeList(int itemType) const;
    std::vector<Ref<GameItem>> getGameItemListByShowType(int showType, bool withEquipped, int minQuality) const;
    int getItemStack(uint32_t tmplId) const;

    // Chips have room of their own.
    void setAllGameEquipIsNew(bool isNew);
    std::vector<Ref<GameEquip>> getChipSmeltList(const std::vector<int>& excludedQualities) const;
    int getChipCapacity() const;
    int getExpandOnceCapacity() const;
    int getExpandConsumes() const;  // price of the next enlargement

    static bool compare(const GameItem* a, const GameItem* b);        // the order of the bag
    static bool sortGameEquip(const GameItem* a, const GameItem* b);  // the least precious first

    int warehouseCapacity = 0;  // what the account's level adds
    int expandTimes = 0;        // enlargements bought

    // --- Kept for other callers ---
    bool isCanAddGameItem(uint32_t tmplId, int count) const;

 private:
    IdContainer<GameItem> items;
    std::unordered_map<uint32_t, std::vector<GameItem*>> byTemplate;
};

}  // namespace qd
