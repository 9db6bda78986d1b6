#include "Classes/Object/Shot/Bomb.h"

#include <cmath>

#include "Classes/Object/Spell/Flying/AcidFog.h"
#include "rules/fighting/bombs.h"

Bomb* Bomb::create(int bombId, int skeletonId, Action flight, Node* layer) {
    return make<Bomb>(bombId, skeletonId, flight, layer);
}

Bomb::Bomb(int bombId, int skeletonId, Action flight, Node* layer, Cast cast)
    : SpellObject(skeletonId, std::move(cast)), bombId(bombId), flight(flight), layer(layer) {}

void Bomb::fly() {
    if (std::exchange(thrown, true)) return;
    addTo(layer);
    start(flyAnimation, true);
    if (!flight) return explosion();
    runAction(sequence(std::exchange(flight, nullptr), call([this] { land(); })));
}

void Bomb::explosion() {
    setRotation(0);
    setGamePosition(groundUnder(getPosition()));
    setReach(blastRadius());
    if (start(explosionAnimation)) return;
    onAttack();
    destroy();
}

float Bomb::blastRadius() const {
    const float own = cast.getStep() ? cast.getStep()->getVariable("bombAttackRadius").getFloatValue() : 0;
    return own > 0 || !cast.getSpell() ? own : cast.getSpell()->getCastRangeX();
}

void Bomb::onAttack() {
    if (cast.getSpell()) qd::burstBomb(*cast.getSpell(), bombId, cast.getStep());
}

void Bomb::onFinished(const std::string& animation, int) {
    if (animation == explosionAnimation) endAfter(2);
}

SpellBomb* SpellBomb::create(int bombId, int skeletonId, Action flight, Node* layer, qd::GameSpell* spell) {
    return make<SpellBomb>(bombId, skeletonId, flight, layer, spell);
}

MagneticBomb* MagneticBomb::create(int bombId, int skeletonId, Action flight, Node* layer, qd::GameAction* step) {
    return make<MagneticBomb>(bombId, skeletonId, flight, layer, step);
}

void MagneticBomb::land() {
    const float wait = cast.param("explosionDelay").isNull() ? 0 : std::abs(cast.number("explosionDelay"));
    if (wait <= 0.001f) return explosion();
    if (const auto effect = cast.findWhole("controlEffectId"); effect && cast.caster()) {
        Cast::Variables variables{{"spellId", cast.getSpell()->getId()}};
        for (const char* name : {"posX", "posY", "posZ"})
            variables.emplace_back(name, cast.getSpell()->getVariable(name));
        cast.putEffect(*effect, *cast.caster(), variables);
    }
    after(wait, [this] { explosion(); });
}

ScallionBomb* ScallionBomb::create(int bombId, int skeletonId, Action flight, Node* layer, qd::GameAction* step) {
    return make<ScallionBomb>(bombId, skeletonId, flight, layer, step);
}

void ScallionBomb::onFinished(const std::string& animation, int loopCount) {
    Bomb::onFinished(animation, loopCount);
    if (animation != explosionAnimation) return;
    if (AcidFog* fog = AcidFog::create(cast.getStep(), getGamePosition3D())) fog->fly();
}

FloatAttackBomb* FloatAttackBomb::create(int skeletonId, qd::GameAction* step) {
    return make<FloatAttackBomb>(skeletonId, step);
}

void FloatAttackBomb::setRadius(float value) {
    radius = value;
    setReach(value);
}

void FloatAttackBomb::onAttack() {
    for (const auto& enemy : cast.enemiesAround(getGamePosition3D(), radius)) {
        if (!cast.caster()) return;
        auto* attack = new qd::FloatActionAttack(cast.getStep());
        attack->setTarget(enemy);
        attack->initTarget();
        qd::post(attack);
    }
}

void qd::FloatActionAttack::damageTarget() {
    BattleAttack::damageTarget();
    const bool isMonster = GameObject::extractType(target->getId()) == ObjectKind::Monster;
    if (isMonster && !isKilled() && target->canBeExternalControl())
        forceMove(*target, "SlightFloatControlLogic", {{"upSpeed", 500.0}, {"upTime", 0.2}, {"downSpeed", 500.0}});
}
