#pragma once

#include <set>

#include "Classes/Object/Spell/SpellObject.h"

// A ring that stands for "time" seconds. An enemy that crosses it, inwards or outwards, is hit and gets its effect.
class EnchantmentObject : public SpellNode {
 public:
    static EnchantmentObject* create(qd::GameAction* step) { return make<EnchantmentObject>(step); }
    using SpellNode::SpellNode;

    void setGamePosition(const qd::GamePosition&);
    void run();

 private:
    void advance(float) override { calcEnemy(); }
    void initEnemy();
    void calcEnemy();
    bool isInside(const qd::GeneralGameObject&) const;

    qd::GamePosition position;
    float range = 0;
    std::set<qd::Id> inside;
};
