#include "Classes/Object/Avatar/Weapon.h"

#include <cmath>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Template/WeaponTemplate.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/listening.h"
#include "rules/fighting/shots.h"
#include "world/events.h"

namespace {

const qd::WeaponTypeTemplate& familyOf(const qd::GameWeapon& weapon) {
    static const qd::WeaponTypeTemplate unknown;
    const auto* family = qd::getTemplate<qd::WeaponTypeTemplate>(weapon.getTemplate()->weaponType);
    return family ? *family : unknown;
}

// Records count in ten-thousandths. An animation without a speed would never end.
float speedOfRecord(int value) { return value > 0 ? static_cast<float>(value) * 0.0001f : 1; }

}  // namespace

Weapon::Weapon(Avatar& avatar, qd::GameWeapon& weapon) : avatar(avatar), gameWeapon(&weapon) {
    weapon.setRunning(false);
    setBulletCount(weapon.getAmmunitionCap());
    subscribeEvents();
}

void Weapon::subscribeEvents() {
    listen(listeners, qd::ev::WeaponSetState, [this](qd::GameWeapon& weapon) {
        if (&weapon == gameWeapon) onSetState();
    });
    listen(listeners, qd::ev::EngineWeaponFire, [this](qd::WeaponStep& step) {
        if (step.weapon == gameWeapon) onEngineFire(step);
    });
    listen(listeners, qd::ev::MakeBullet, [this](qd::Shot& shot) {
        if (shot.weapon == gameWeapon) qd::makeShot(*gameWeapon);
    });
    listen(listeners, qd::ev::WeaponStartFire, [this](qd::WeaponStep& step) {
        if (step.weapon == gameWeapon) onStartFire(step);
    });
    listen(listeners, qd::ev::WeaponPrepare, [this](qd::WeaponChange& change) {
        if (change.to == gameWeapon) onPrepare(change.from);
    });
    listen(listeners, qd::ev::WeaponStopFire, [this](qd::WeaponStep& step) {
        if (step.weapon == gameWeapon) onStopFire(step);
    });
}

void Weapon::onSetState() {
    const qd::WeaponState state = getState();
    const bool isAttack =
        state == qd::WEAPON_ATTACK || (state == qd::WEAPON_AIM && getFireMode() == qd::SHOOT_TYPE_AIM);
    const float speed = isAttack ? attackAnimationSpeed() : state == qd::WEAPON_RELOAD ? getReloadSpeed() : 1;
    avatar.playWeaponAction(gameWeapon->getAnimationName(state), speed);
}

void Weapon::onResetState() { avatar.playWeaponAction(gameWeapon->getAnimationName(getState())); }

void Weapon::onPrepare(const qd::GameWeapon* previous) {
    const std::string plain = gameWeapon->getAnimationName(qd::WEAPON_PREPARE);
    const std::string change = previous ? plain + "From" + familyOf(*previous).enTypeName : plain;
    avatar.playPreparing(avatar.getAnimationGroup(change) ? change : plain);
}

void Weapon::onStartFire(const qd::WeaponStep& step) {
    if (step.phase == qd::STEP_BEFORE) {
        // A lent gun leaves the flag as the last burst has set it, and would be lowered again after its wind-up.
        if (gameWeapon->isTemporaryWeapon()) avatar.setCancelShooting(getFireMode() == qd::SHOOT_TYPE_SINGLE);
        avatar.setFireAnimation(true);
    }
    if (step.phase != qd::STEP_AFTER || step.result != qd::RESULT_NO_BULLETS) return;
    avatar.setFireAnimation(false);
    if (gameWeapon->isTemporaryWeapon()) avatar.tempWeaponOver();  // its last shot was the last of a burst
}

void Weapon::onStopFire(const qd::WeaponStep& step) {
    if (step.phase == qd::STEP_AFTER && fireSoundId) Audio::get().stopEffect(std::exchange(fireSoundId, 0));
}

void Weapon::onEngineFire(const qd::WeaponStep& step) {
    if (step.phase != qd::STEP_AFTER) return;
    if (step.result != qd::RESULT_NO_BULLETS) return flashBulletLine();
    if (gameWeapon->isTemporaryWeapon()) return avatar.tempWeaponOver();
    avatar.setCancelShooting(true);
    setState(qd::WEAPON_STAND);
}

void Weapon::initBulletLine(const std::string& picture) {
    if (bulletLine) bulletLine->removeFromParent();
    bulletLine = SpriteFactory::getInstance()->createSprite(picture);
    bulletLine->setPosition(getBoneNodePosition("attachGunpoint"));
    bulletLine->setAnchorPoint({0, 0.5f});
    bulletLine->setScale(2 * static_cast<float>(avatar.getOrientation()));
    bulletLine->setVisible(false);
    avatar.addChild(bulletLine);
}

void Weapon::flashBulletLine() {
    if (!bulletLine) return;
    bulletLine->setPosition(getBoneNodePosition("attachGunpoint"));
    bulletLine->setVisible(true);
    bulletLine->runAction(sequence(delay(0.1f), vanish()));
}

void Weapon::onEjectShell() {
    const auto& record = *gameWeapon->getTemplate();
    avatar.muzzle.ejectShell(record.bulletCasingIcon, record.casingSound, MuzzleEffects::randomShellSpeed(),
                             MuzzleEffects::randomShellDirection());
}

void Weapon::showFireWords() { avatar.muzzle.showFireWords(familyOf(*gameWeapon).fireWord, "qiangkou"); }

float Weapon::getDamage() const { return gameWeapon->getMinDamage() * (1 + avatar.getDamageRatio()); }
std::string Weapon::getIconFireNormal() const { return familyOf(*gameWeapon).iconFireNormal; }
std::string Weapon::getIconFirePress() const { return familyOf(*gameWeapon).iconFirePress; }
Vec2 Weapon::getBonePosition(const std::string& name) const { return avatar.getBonePosition(name); }
Vec2 Weapon::getBoneNodePosition(const std::string& name) const { return avatar.getBoneNodePosition(name); }

float Weapon::getShootingSpeed() const {
    return speedOfRecord(gameWeapon->getTemplate()->shootSpeed) * avatar.getGameAvatar()->getAttackSpeedPercent();
}

float Weapon::getAttackStartSpeed() const {
    return speedOfRecord(gameWeapon->getTemplate()->attackStartSpeed) * avatar.getGameAvatar()->getAttackSpeedPercent();
}

float Weapon::getReloadSpeed() const {
    const float speed = speedOfRecord(gameWeapon->getTemplate()->reloadSpeed);
    const float time = avatar.getGameAvatar()->getReloadTimePercent();
    return std::abs(time) <= 0.00001f ? speed : speed / time;
}

void MachineGun::onEjectShell() {
    const auto& record = *gameWeapon->getTemplate();
    avatar.muzzle.ejectShell(record.bulletCasingIcon, record.casingSound, 1000, {0.707f, 0.707f, 0});
}

Arrow::Arrow(Avatar& holder, qd::GameWeapon& weapon) : Weapon(holder, weapon) {
    listen(listeners, qd::ev::WeaponStopAim, [this](qd::WeaponStep& step) {
        if (step.weapon != gameWeapon || step.phase != qd::STEP_AFTER) return;
        if (avatar.getGameAvatar()->getNumber("shootSection") != 0) gameWeapon->setFireBulletCount(0);
        avatar.setFireAnimation(true);
        avatar.getGameAvatar()->realStartFire(false);
    });
}
