// Stands in for everything a player sees: answers the rules as the battle scene, the
// fighters' views and the HUD would, with their usual delays, but draws nothing. It is the
// fixture of the rules' tests. What decides a fight it shares with the real views; its
// timings are round numbers, so figures of balance come from `game --stage`.
#pragma once

#include <functional>
#include <vector>

#include "base/clock.h"
#include "base/event.h"
#include "core/event.h"
#include "world/battle_view.h"
#include "world/types.h"

namespace qd {

class GameAvatar;
class GameInstance;
class GameWeapon;
struct Casting;

class HeadlessDirector : public BattleView {
 public:
    explicit HeadlessDirector(base::ManualClock& clock);
    ~HeadlessDirector() override;

    void enter(Id instance, GameAvatar* avatar);
    void step(int ms);  // the clock, the world, then what has fallen due
    void close();       // leaves the stage and takes it apart

    GameInstance* getInstance() const;
    bool isOver() const { return over; }

    // The rules' calls.
    void createAvatar() override { placeAvatar(-200); }
    void createRacing() override { placeAvatar(0); }
    void createPartner(float seconds) override;
    void initEnteringVelocity(Point2D destination) override;
    void initMachineGunInstance(Point2D place) override;
    void initMGIntegralInstance(int seconds, Point2D place) override;
    void createBullet(GameBullet& bullet, GameWeapon&, Point2D, float) override;
    void showEffect(const EffectShow& show) override;
    void throwSpellObject(const SpellObjectShow& show) override;
    void chaseBoss(int, Id, float, float) override;
    void useTempWeapon(GameTemporaryWeapon&) override;  // is given back at once

 private:
    struct Due {
        int64_t at;
        std::function<void()> run;
    };
    // What a trigger finger does between its two events.
    struct Finger {
        bool down = false;
        int64_t lastPull = 0;
    };

    template <class Payload, class Handler>
    void on(Ev<Payload> event, Handler handler);
    void after(int ms, std::function<void()> run);  // in game time; 0: in this step, after the update
    void runDue();

    void listen();
    void listenToWeapon();
    void listenToEnemies();
    void listenToFriends();
    void listenToModes();

    GameAvatar* avatar() const;
    void placeAvatar(float x);
    void placePartners();
    void walkIn();
    void playLegs(const char* animation);
    void holdTrigger();
    void shoot(Id weapon);
    void endShooting(GameWeapon& weapon);
    void cast(const Casting& casting);
    void removeMonster(Id id, int ms);
    void finish();

    base::ManualClock& clock;
    base::Listeners listeners;
    std::vector<std::pair<uint64_t, Due>> due;  // in the order of asking
    uint64_t asked = 0;
    int64_t time = 0;  // ms of game time, standing still while the instance does
    Id instance = 0, hero = 0;
    uint64_t partnersAsked = 0;
    uint64_t rounds = 0;  // of the attack animation; a new one replaces the one that plays
    Finger finger;
    float walkTo = 0;
    bool walkingIn = false;
    int localCount = 0;
    bool over = false;
};

}  // namespace qd
