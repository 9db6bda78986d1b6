/*
 * Takes a bullet from its creation to its removal from the scene. Nothing flies until a scene is
 * set and active is true; then update() hands the bullet to the flight rule chosen in the
 * constructor, unless it has left the ground's bounds. destroy() ends the flight by announcing it
 * and then leaving the scene.
 */
#include "world/combat/GameBullet.h"

#include <cmath>

#include "Classes/Template/WeaponTemplate.h"
#include "core/Platform.h"
#include "core/geometry.h"
#include "world/avatar/GameWeapon.h"
#include "world/combat/GameEffect.h"
#include "world/events.h"
#include "world/instance/GameScene.h"
#include "world/strategies.h"

namespace qd {

Ref<GameBullet> GameBullet::create(Id id, GameWeapon* weapon, const ShootSection* section) {
    if (!weapon) return {};
    auto bullet = Ref<GameBullet>::adopt(new GameBullet(id, weapon, section));
    bullet->setEventContainer(Platform::getInstance()->createEventContainer());
    return bullet;
}

GameBullet::GameBullet(Id id, GameWeapon* weapon, const ShootSection* section)
    : GeneralGameObjectTmpl(id), weapon(weapon), shootSection(section) {
    const auto& record = *weapon->getTemplate();
    bulletLogic = findStrategy<BulletLogic>(section ? section->flyLogic : record.bulletLogic, "bullet", record.tmplId);
    // Comes after the flight rule is chosen, so that the first section doesn't replace the
    // weapon's own bulletLogic.
    if (!section && !record.shootSections.empty()) shootSection = &record.shootSections.front();
    setVelocity({weapon->getBulletSpeed(), 0});
}

GameBullet::~GameBullet() { GameBullet::onClean(); }

bool GameBullet::isGameBullet(const GameObject* object) {
    return object && extractType(object->getId()) == ObjectKind::Bullet;
}

void GameBullet::onClean() {
    GeneralGameObject::onClean();
    scene = nullptr;
    weapon = nullptr;
}

void GameBullet::setScene(GameScene* place) { scene = place; }

void GameBullet::clearScene() {
    if (scene) scene->removeGameBullet(getId());
}

// Call it after the orientation is set, since rangeX takes it in and velocity doesn't. With range
// 100, speed 10 and 30 degrees, facing 1, rangeX is about 86.6, rangeY 50 and the velocity {8.66,
// 5}.
void GameBullet::setConfig(float range, bool penetrates, float angleDegrees) {
    const float radians = degreesToRadians(angleDegrees);
    const float along = std::cos(radians);
    const float deep = std::sin(radians);
    rangeX = range * orientation * along;
    rangeY = range * deep;
    penetrate = penetrates;
    angle = angleDegrees;
    const float speed = weapon->getBulletSpeed();
    setVelocity({speed * along, speed * deep});
}

void GameBullet::update(uint64_t ms) {
    if (paused || !active || !scene) return;
    const auto& at = gamePosition;
    // The depth shifts the bounds: with y at 10 and an upper bound of 50, the flight ends at z 60.
    if (at.z - at.y >= scene->getGroudUp() || at.z + at.y <= scene->getGroudDown()) return destroy();
    if (bulletLogic) bulletLogic->update(this, ms);
}

void GameBullet::pause() {
    GeneralGameObject::pause();
    emit(*this, ev::BulletPause, {getId(), true});
}

void GameBullet::resume() {
    GeneralGameObject::resume();
    emit(*this, ev::BulletPause, {getId(), false});
}

void GameBullet::destroy() {
    // Leaving the scene may release the last other reference while this method still runs.
    Ref<GameBullet> keep(this);
    emit(*this, ev::BulletDestroy, getId());
    clearScene();
}

// Goes by the section's penetrate flag, not by the one setConfig() stores.
bool GameBullet::isNoAttack(Id targetId) const {
    return shootSection && shootSection->penetrate && hitTargets.count(targetId) != 0;
}

void GameBullet::setOriginalGamePosition(const GamePosition& position) {
    originalGamePosition = position;
    setGamePosition(position);
}

void GameBullet::resetEffectAttributes() { data.resetValues(); }

void GameBullet::calcEffectAttributes() {
    // Starts from reset values, or a second call could count the same effects twice.
    resetEffectAttributes();
    updateEffects();
}

void GameBullet::watchEffectEvents() {
    for (const auto& event : effectEvents) watchOnly(this, event, [this] { calcEffectAttributes(); });
}

void GameBullet::unwatchEffectEvents() {
    for (const auto& event : effectEvents) unwatchTarget(this, event);
}

}  // namespace qd
