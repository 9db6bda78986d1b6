#include "Classes/Object/Spell/Ground/SpeedChangeArea.h"

SpeedChangeArea* SpeedChangeArea::create(qd::GameSpell* spell, int skeletonId) {
    return make<SpeedChangeArea>(skeletonId, spell);
}

void SpeedChangeArea::init(float reach, float seconds, float share) {
    radius = reach;
    duration = seconds;
    effectRatio = share;
    setReach(reach);
}

void SpeedChangeArea::run() {
    const bool isStarting = !startAnimation.empty() && start(startAnimation);
    if (!isStarting && !loopAnimation.empty()) start(loopAnimation, true);
    endAfter(duration);
}

void SpeedChangeArea::destroy() {
    if (std::exchange(ending, true) || endAnimation.empty() || !start(endAnimation)) SpellObject::destroy();
}

void SpeedChangeArea::onFinished(const std::string& animation, int) {
    if (ending) return destroy();
    if (animation == startAnimation && !loopAnimation.empty()) start(loopAnimation, true);
}

void SpeedChangeArea::advance(float) {
    for (const auto& enemy : cast.enemies()) {
        const auto held = managedEffects.find(enemy->getId());
        const bool isInside = qd::groundDistance(enemy->getGamePosition(), getGamePosition3D()) < radius;
        if (isInside && held == managedEffects.end() && effectId) {
            if (const qd::Id id = putOn(*enemy, qd::newEffect(effectId, enemy), {{"ratio", double(effectRatio)}}))
                managedEffects[enemy->getId()] = id;
        } else if (!isInside && held != managedEffects.end()) {
            cancelEffect(managedEffects.extract(held).mapped());
        }
    }
}

void SpeedChangeArea::tidy() {
    for (const auto& [fighter, effect] : managedEffects) cancelEffect(effect);
}
