#pragma once

#include "Classes/Object/Spell/Control/ObjectControlManager.h"

// A storm in which only the eye is calm. As a breeze it slows everyone outside; then it grows strong and hurts.
class CherryStormManager : public ObjectControlManager {
 public:
    static CherryStormManager* create(qd::GameSpell* spell, AnimationObject* /*caster*/) {
        return make<CherryStormManager>(spell);
    }
    explicit CherryStormManager(qd::GameSpell* spell) : ObjectControlManager(spell) { lifetime.reset(); }

    void setGamePosition(const qd::GamePosition& eye);

 private:
    void initData(qd::GeneralGameObject& caster) override;
    void drive(qd::GeneralGameObject& caster, float dt) override;
    void breezeHandler();
    void strongHandler(qd::GeneralGameObject& caster);
    void tidy() override;
    float totalTime() const { return cast.seconds("breezeTime") + cast.seconds("strongTime"); }

    qd::GamePosition eye;
    Ref<SpellObject> stormNode;
    bool isStrong = false;
    qd::Id damageEffect = 0;
};
