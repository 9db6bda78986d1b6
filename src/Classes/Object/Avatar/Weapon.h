#pragma once

#include "engine/engine.h"
#include "world/avatar/GameWeapon.h"

class Avatar;

// One gun of the hero's view. It is no node: it turns the states of its game weapon into the hero's animations, and the
// cues of those into shots and shells.
class Weapon : public engine::Object {
 public:
    Weapon(Avatar&, qd::GameWeapon&);

    qd::GameWeapon* getGameWeapon() const { return gameWeapon; }
    int getBulletCount() const { return gameWeapon->getBulletCount(); }
    void setBulletCount(int count) { gameWeapon->setBulletCount(count); }
    float getSpeedRatio() const { return gameWeapon->getSpeedRatio(); }
    int getFireMode() const { return gameWeapon->getShootMode(); }
    qd::WeaponState getState() const { return gameWeapon->getState(); }
    void setState(qd::WeaponState state) { gameWeapon->setState(state); }
    void reset() { gameWeapon->reset(); }

    float getDamage() const;  // the least, with the hero's combo
    float getCriticalRate() const { return gameWeapon->getCriticalRatio() * 0.01f; }
    float getCriticalDamageRate() const { return gameWeapon->getCriticalMultiply() * 0.01f; }

    // Time scales of the hero's animations.
    float getShootingSpeed() const;
    float getAttackStartSpeed() const;
    float getReloadSpeed() const;

    engine::Vec2 getBonePosition(const std::string& name) const;  // in the hero's parent
    engine::Vec2 getBoneNodePosition(const std::string& name) const;

    void onFire() { gameWeapon->fire(); }
    virtual void onEjectShell();
    void stopFire() { gameWeapon->stopFire(); }
    void onCancelFire() { stopFire(); }
    void showFireWords();
    void unsubscribeEvents() { listeners.clear(); }

    // --- Kept for other callers ---
    std::string getIconFireNormal() const;
    std::string getIconFirePress() const;
    void onResetState();                              // plays its state's action again, at the plain speed
    void initBulletLine(const std::string& picture);  // it flashes at the muzzle with each shot

 protected:
    virtual float attackAnimationSpeed() const { return getShootingSpeed(); }

    Avatar& avatar;
    const qd::Ref<qd::GameWeapon> gameWeapon;
    engine::Listeners listeners;
    unsigned fireSoundId = 0;  // of a sound that lasts until the firing stops

 private:
    void subscribeEvents();
    void onSetState();
    void onPrepare(const qd::GameWeapon* previous);
    void onStartFire(const qd::WeaponStep&);
    void onStopFire(const qd::WeaponStep&);
    void onEngineFire(const qd::WeaponStep&);
    void flashBulletLine();

    engine::Weak<engine::Sprite> bulletLine;
};

// Spins up before it fires, and throws all its shells the same way.
class MachineGun : public Weapon {
 public:
    using Weapon::Weapon;
    void onEjectShell() override;

 protected:
    float attackAnimationSpeed() const override { return getAttackStartSpeed(); }
};

// The longer it was aimed, the stronger its shot; makeShot() sees to that.
class SectionGun : public Weapon {
 public:
    using Weapon::Weapon;
};

// Drawn for as long as the button is held; letting go starts its attack.
class Arrow : public Weapon {
 public:
    Arrow(Avatar&, qd::GameWeapon&);
    void onEjectShell() override {}
};
