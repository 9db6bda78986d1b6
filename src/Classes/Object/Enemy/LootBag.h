// Marks dropped loot on the field.
#pragma once

#include "Classes/Object/View/BaseGameObject.h"
#include "engine/engine.h"

class LootBag : public engine::Sprite, public BaseGameObject {
 public:
    // Lies in the layer at once. Null when there is neither a frame nor a file of that name.
    static LootBag* create(int id, const std::string& frameName, engine::Vec2 position, engine::Node* layer);
    explicit LootBag(int id) : id(id) {}

    int getId() const { return id; }
    void destroy() { removeFromParent(); }

 private:
    const int id;
};
