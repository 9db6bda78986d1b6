// One bullet in flight. Its rule moves it and finds what it hits; it knows its range and
// whom it has hit already.
#pragma once

#include <unordered_set>

#include "core/BulletData.h"
#include "world/fighter/GeneralGameObject.h"

namespace qd {

class BulletLogic;
class GameWeapon;
struct ShootSection;

class GameBullet : public GeneralGameObjectTmpl<BulletData> {
 public:
    // Null without a weapon. Without a section the weapon's first one counts, and the weapon's own flight.
    static Ref<GameBullet> create(Id id, GameWeapon* weapon, const ShootSection* section);
    ~GameBullet() override;

    void setScene(GameScene* scene);
    void clearScene();
    GameScene* getScene() const override { return scene; }
    GameWeapon* getWeapon() const { return weapon; }
    const ShootSection* getShootSection() const { return shootSection; }
    GeneralGameObject* getShooter() const { return shooter; }
    void setShooter(GeneralGameObject* fighter) { shooter = fighter; }

    void setConfig(float range, bool penetrate, float angleDegrees);
    void update(uint64_t ms);
    void pause() override;
    void resume() override;
    void destroy();
    void attacked(Id targetId) { hitTargets.insert(targetId); }
    bool isNoAttack(Id targetId) const;  // a penetrating bullet hits everyone once

    void watchEffectEvents();
    void unwatchEffectEvents();
    void onClean() override;
    int handleMessage(GameMessage*) override { return -1; }
    const char* getObjectTypeString() const override { return "GameBullet"; }
    void resetEffectAttributes() override;
    void calcEffectAttributes() override;
    float getHp() const override { return 0; }
    void setHp(float, bool) override {}
    int getLevel() const override { return 0; }
    bool isActive() const override { return active; }
    float getSpeed() const override { return velocity.x; }
    void setOriginalGamePosition(const GamePosition& position) override;

    bool active = false;  // set by whoever starts the flight
    float rangeX = 0;     // how far it flies along x
    float rangeY = 0;     // and into the depth
    float angle = 0;      // degrees
    bool penetrate = false;

    // --- Kept for other callers ---
    static bool isGameBullet(const GameObject* object);

 private:
    GameBullet(Id id, GameWeapon* weapon, const ShootSection* section);

    Ref<GameWeapon> weapon;
    Weak<GeneralGameObject> shooter;
    Weak<GameScene> scene;
    const BulletLogic* bulletLogic;
    const ShootSection* shootSection;
    std::unordered_set<Id> hitTargets;
};

}  // namespace qd
