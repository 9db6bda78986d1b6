#pragma once

#include "Classes/Object/Spell/SpellObject.h"

// Hops from monster to monster, the mightiest first, and bursts on each harder than on the one before. With no other
// one near it goes by way of its caster.
class IceBlastObject : public SpellObject {
 public:
    static IceBlastObject* create(qd::GameAction* step) { return make<IceBlastObject>(step); }
    explicit IceBlastObject(qd::GameAction*);

    void run();
    void commitAttack();
    void nextAni();

 private:
    void calcTarget();
    void explosion();
    void advance(float dt) override;

    qd::Id targetId = 0;
    qd::GamePosition targetPoint;
    bool moving = false;
    int hops = 0;
};
