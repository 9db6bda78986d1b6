#include "Classes/Object/Spell/Control/ClawDartManager.h"

#include <algorithm>
#include <cmath>

#include "core/random.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameScene.h"

ClawDartManager::ClawDartManager(qd::GameSpell* spell)
    : ObjectControlManager(spell), dashesLeft(cast.count("count") - 1) {
    lifetime.reset();
}

const qd::GeneralGameObject* ClawDartManager::chooseTarget(const qd::GeneralGameObject&) const { return heroOnField(); }

void ClawDartManager::updateDestinationPos(qd::GeneralGameObject& caster) {
    const qd::GeneralGameObject* target = chooseTarget(caster);
    if (!target) {
        keepCasting(casterId, false);
        return destroy();
    }
    caster.setOrientation(caster.getGamePosition().x > target->getGamePosition().x ? -1 : 1);
    direction = directionTo(caster.getGamePosition(), target->getGamePosition(), caster.getOrientation());
    setKeepCasting(true);
}

void ClawDartManager::drive(qd::GeneralGameObject& caster, float dt) {
    dashTimer += dt;
    if (dashTimer < cast.seconds("time")) {
        attackTarget(caster.getGamePosition(), dt);
        const qd::GamePosition next = movedBy(caster.getGamePosition(), direction * (cast.number("speed") * dt));
        if (!isOver() && !isToDestination(caster, next)) placeFighter(casterId, next);
    } else if (dashesLeft < 1) {
        setKeepCasting(false);
    } else {
        --dashesLeft;
        dashTimer = 0;
        updateDestinationPos(caster);
    }
}

bool ClawDartManager::isToDestination(const qd::GeneralGameObject& caster, const qd::GamePosition& next) const {
    const qd::GameScene& scene = *caster.getScene();
    const Landscape& land = BattleField::running->landscape();
    return !scene.checkMovable({next.x, next.z}, 0) || next.z >= scene.getGroudUp() || next.z <= scene.getGroudDown() ||
           next.x <= land.getSceneLeftX() || next.x >= land.getSceneRightX();
}

const qd::GeneralGameObject* PartnerClawDartManager::chooseTarget(const qd::GeneralGameObject& caster) const {
    for (const auto& enemy : caster.getScene()->getBattleObjectListWithType(&caster, qd::TARGET_ENEMY))
        if (enemy->isActive()) return enemy;
    return nullptr;
}

bool PartnerClawDartManager::isToDestination(const qd::GeneralGameObject& caster, const qd::GamePosition& next) const {
    const qd::GameScene& scene = *caster.getScene();
    const Landscape& land = BattleField::running->landscape();
    const qd::GamePosition& box = caster.getBoxSize();
    const float z = caster.getGamePosition().z;
    if (!scene.checkMovable({next.x, next.z}, 0)) return true;
    if (next.z > z && next.z >= scene.getGroudUp() - box.z) return true;
    if (next.z < z && next.z <= scene.getGroudDown() + box.z) return true;
    return caster.getOrientation() == -1 ? next.x <= land.getSceneLeftX() + box.x
                                         : next.x >= land.getSceneRightX() - box.x;
}

void ViolinSoloManager::drive(qd::GeneralGameObject& caster, float dt) {
    if (changing) return attackTarget(caster.getGamePosition(), dt);
    changeTimer += dt;
    if (changeTimer > cast.seconds("changePosTime")) {
        changeTimer = 0;
        flash(caster);
    }
    ClawDartManager::drive(caster, dt);
}

// It plays twice: where the caster leaves, and where it arrives.
void ViolinSoloManager::flash(const qd::GeneralGameObject& caster) {
    SpellObject* light = takeAlong(SpellObject::create(cast.whole("flashResId"), cast.getSpell()));
    if (!light->start("stand", true)) return;
    changing = true;
    light->setPosition(pointOn(caster, 0));
    fighterLayer()->addChild(light);
    light->whenFinished = [this, light, hasJumped = std::make_shared<bool>()](const std::string&) {
        qd::GeneralGameObject* caster = activeFighter(casterId);
        if (!caster || std::exchange(*hasJumped, true)) {
            after(cast.seconds("changeDelay"), [this] { changing = false; });
            return light->destroy();
        }
        jumpNearHero(*caster);
        light->setPosition(pointOn(*caster, 0));
    };
}

void ViolinSoloManager::jumpNearHero(qd::GeneralGameObject& caster) {
    const qd::GameScene* scene = caster.getScene();
    if (!scene || !heroOnField()) return;
    const Landscape& land = BattleField::running->landscape();
    const float range = std::abs(cast.number("changeRange"));
    const float dx = qd::random_between(0, static_cast<int>(range));
    const float x = heroOnField()->getGamePosition().x + (qd::dice(0.5) ? -dx : dx);
    const float dz = std::sqrt(range * range - dx * dx);
    const float z = heroOnField()->getGamePosition().z + (qd::dice(0.5) ? dz : -dz);
    placeFighter(casterId, {std::clamp(x, land.getSceneLeftX(), land.getSceneRightX()), 0,
                            std::clamp(z, scene->getGroudDown(), scene->getGroudUp())});
    updateDestinationPos(caster);
}
