// A gun lent for a while by an item. It copies the strength of the regular weapon it stands
// in for, never reloads, and hears neither effects nor messages.
#pragma once

#include "world/avatar/GameWeapon.h"

namespace qd {

class GameTemporaryWeapon : public GameWeapon {
 public:
    static Ref<GameTemporaryWeapon> create(Id id, uint32_t weaponTmplId, GameAccount* account);

    // What the item that grants the gun says. magazineCap -1: endless bullets.
    void modifyAttrs(int64_t duration, float magazineCap, float damageRatio);
    GameWeapon* getSourceWeapon() const { return sourceWeapon; }
    int64_t getDuration() const { return duration; }  // ms

    void startFire() override;
    bool fire() override;
    int handleMessage(GameMessage*) override { return 0; }
    void resetEffectAttributes() override {}
    void calcEffectAttributes() override {}
    void watchEffectEvents() override {}
    void unwatchEffectEvents() override {}
    void initBaseValues() override;

 private:
    GameTemporaryWeapon(Id id, const WeaponTemplate* tmpl, GameAccount* account);
    bool isEndless() const;

    Ref<GameWeapon> sourceWeapon;
    int64_t duration = 0;
};

}  // namespace qd
