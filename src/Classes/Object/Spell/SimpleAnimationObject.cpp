#include "Classes/Object/Spell/SimpleAnimationObject.h"

SimpleAnimationObject* SimpleAnimationObject::create(int skeletonId, qd::GameSpell* spell) {
    return make<SimpleAnimationObject>(skeletonId, spell);
}

void SimpleAnimationObject::setRadius(float value) {
    radius = value;
    setReach(value);
}

void SimpleAnimationObject::onAttack() { cast.strike(enemiesInReach()); }

void SimpleAnimationObject::onFinished(const std::string& animation, int) {
    if (removeAfterAnimation.empty() || removeAfterAnimation == animation) destroy();
}

ActionAnimationObject* ActionAnimationObject::create(int skeletonId, qd::GameAction* step) {
    return make<ActionAnimationObject>(skeletonId, step);
}

void ActionAnimationObject::onAttack() {
    cast.strike(enemiesInReach(), [this](qd::BattleAttack& attack) {
        const qd::AnyValue& ratio = cast.getStep()->getVariable("effectRatio");
        if (ratio.valueType() == qd::value_t::Double) attack.setEffectRatio(ratio.getFloatValue());
    });
}
