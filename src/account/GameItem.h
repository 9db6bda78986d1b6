// Some pieces of one item: in the bag, in a reward, or lying in a battle.
#pragma once

#include <string>

#include "core/GameObject.h"
#include "world/IdContainer.h"

namespace qd {

class GameAccount;
class ItemLogic;
struct ItemTemplate;

class GameItem : public GameObject {
 public:
    // Null without the record, or for 0 pieces.
    static Ref<GameItem> create(Id id, GameAccount* account, uint32_t tmplId, int stack, bool isNew);

    const ItemTemplate* getTemplate() const { return template_; }
    uint32_t getItemTemplateId() const;
    int getItemType() const;
    virtual std::string getName() const;

    GameAccount* getOwner() const { return owner_; }
    void setOwner(GameAccount* account) { owner_ = account; }
    int getStack() const { return stack_; }
    void setStack(int count) { stack_ = count; }
    void addStack(int count);  // up to what one may own
    void cutStack(int count);

    bool canUse(Id target, int count) const;
    bool use(Id target, int count);

    bool isNew = false;
    int64_t expiredTime = 0;  // server seconds; 0: never

 protected:
    GameItem(Id id, GameAccount* account, const ItemTemplate* tmpl, const ItemLogic* logic, int stack, bool isNew);

 private:
    const ItemTemplate* template_;
    const ItemLogic* logic_;
    GameAccount* owner_;
    int stack_;
};

class GameItemContainer {
 public:
    GameItem* getGameItem(Id id) const { return items_.get(id); }
    // Pieces of an item that is here already are added to it.
    bool addGameItem(GameItem* item);
    bool addGameItem(Id id);
    bool addGameItems(const std::vector<Id>& ids);
    bool removeGameItem(Id id) { return items_.remove(id); }
    std::vector<Ref<GameItem>> getGameItemList() const { return items_.list(); }
    int getItemStack(uint32_t tmplId) const;
    void clearGameItems() { items_.clear(); }

 private:
    IdContainer<GameItem> items_;
};

}  // namespace qd
