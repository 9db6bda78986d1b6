// One attack step of a spell. It keeps the owner's offensive attributes as they were when
// the step was made, so that what flies or waits strikes with the strength of that moment.
#pragma once

#include "core/GameObject.h"
#include "core/VariableContainer.h"
#include "world/IdContainer.h"
#include "world/combat/AttackData.h"
#include "world/types.h"

namespace qd {

class GameSpell;

class GameAction : public GameObject, public VariableContainer {
 public:
    static Ref<GameAction> create(Id id, GameSpell* spell);  // null without a spell
    ~GameAction() override;

    void onClean() override;
    BaseValue* get(const char* name) const override;
    int handleMessage(GameMessage*) override { return -1; }
    const char* getObjectTypeString() const override { return "GameAction"; }

    GameSpell* getSpell() const { return spell; }
    const AttackData& getStrength() const { return *data; }

    // --- Kept for other callers ---
    float getDamagePower(float hits) const;

 private:
    GameAction(Id id, GameSpell* spell);

    AttackRecord data;
    Ref<GameSpell> spell;
};

}  // namespace qd
