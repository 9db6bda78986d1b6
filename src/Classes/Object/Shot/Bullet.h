#pragma once

#include "Classes/Object/Shot/Cache.h"
#include "Classes/Object/View/control_objects.h"
#include "world/events.h"

class Weapon;
namespace qd {
class GameBullet;
}

// A bullet of the hero's gun on the screen. The simulation moves it and finds what it hits; the view follows by id,
// and only deals the damage of an explosion at its end. Spent views wait in a pool for the same weapon's next shot.
class Bullet : public ControlAnimationObject {
 public:
    // On the layer, but still: the simulation's bullet waits for fly().
    static Bullet* create(qd::GameBullet*, Vec2 startPoint, Node* layer, Weapon*);
    explicit Bullet(int skeletonId);
    ~Bullet() override;

    void setConfig(bool rotates, float angle);
    void setOrientation(qd::GameOrientation) override;
    void fly();
    void onPause(bool paused);  // unseen meanwhile
    void destroy();             // without going to the pool

    bool isActive() const;
    float getDamage() const;
    float getCriticalRate() const;
    float getCriticalDamageRate() const;
    float getMomentum() const { return getMass() * speed * getOrientation(); }
    qd::GamePosition getGameBoxWorldPosition() override;

    // --- Kept for other callers ---
    void hideMotionStreak();
    qd::GameBullet* getGameBullet() const { return gameBullet; }

 private:
    struct Switchboard;
    void load(qd::GameBullet&, Vec2 startPoint, Node& layer);
    void subscribeEvents();
    void unsubscribeEvents();
    void onPositionChanged(const qd::BulletMove&);
    void onDestroy();
    void explode(const qd::BulletEnd&);

    qd::Id id = 0;
    qd::Id weaponId = 0;
    Weak<Weapon> weaponView;
    Ref<qd::GameBullet> gameBullet;
    float speed = 0;
    Vec2 startPoint;
    std::string flightAnimation;
    bool rotates = false;
    float scatterAngle = 0;
    bool exploding = false;  // the explosion keeps the simulation's bullet active
    Weak<Streak> streaks[2];
    Ref<Sprite> shadow;  // on the ground of its lane
};

inline Cache<Bullet>& cacheBullet = *new Cache<Bullet>;
