// An item lying in a scene until someone picks it up.
#pragma once

#include "core/GameObject.h"
#include "world/IdContainer.h"
#include "world/types.h"

namespace qd {

class GameItem;

class GameDropItem : public GameObject {
 public:
    static Ref<GameDropItem> create(Id id, Id itemId);  // null when the item is gone

    void onClean() override {}
    BaseValue* get(const char*) const override { return nullptr; }
    int handleMessage(GameMessage*) override { return -1; }
    const char* getObjectTypeString() const override { return "GameDropItem"; }

    Id getItemId() const { return itemId; }
    GameItem* getGameItem() const;
    const GamePosition& getGamePosition() const { return position; }
    void setGamePosition(const GamePosition& position) { this->position = position; }
    void setDropItem(const GamePosition& position);  // announces it there, without moving it
    void hideDropItem() {}
    void update(float) {}

    int goldAmount = 0;  // of a gold supply

    // --- Kept for other callers ---
    void takeObjective() {}

 private:
    GameDropItem(Id id, GameItem* item);

    Id itemId;
    GamePosition position;
};

}  // namespace qd
