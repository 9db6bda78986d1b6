#include "Classes/Object/Spell/Control/HugeBladeCyclotronManager.h"

#include "core/random.h"
#include "world/instance/GameScene.h"

void HugeBladeCyclotronManager::updateDestinationPos(qd::GeneralGameObject& caster) {
    constexpr float margin = 100;
    const qd::GameScene& scene = *caster.getScene();
    const int facing = -caster.getOrientation();
    const float edge = facing == -1 ? margin : Director::get().getVisibleSize().width - margin;
    destinationX = fighterLayer()->toLocal({edge, 0}).x;
    const float z = qd::random_between(static_cast<int>(scene.getGroudDown()), static_cast<int>(scene.getGroudUp()));
    caster.setOrientation(facing);
    direction = directionTo(caster.getGamePosition(), {destinationX, 0, z}, facing);
}

void HugeBladeCyclotronManager::drive(qd::GeneralGameObject& caster, float dt) {
    const qd::GamePosition next = movedBy(caster.getGamePosition(), direction * (cast.number("speed") * dt));
    // It turns before a wall, not in it: from there every step would be one to turn at.
    const bool isFree = caster.getScene()->checkMovable({next.x, next.z}, 0);
    if (isFree) placeFighter(casterId, next);
    if (!isFree || (next.x - destinationX) * caster.getOrientation() > 0) updateDestinationPos(caster);
    attackTarget(next, dt);
}
