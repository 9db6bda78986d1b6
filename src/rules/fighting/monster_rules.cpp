// Monsters that don't behave like the common one.
#include <cmath>

#include "core/random.h"
#include "rules/fighting/combat.h"
#include "rules/registration.h"
#include "world/avatar/GameAvatar.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"
#include "world/monster/MonsterLogic.h"
#include "world/partner/PartnerLogic.h"
#include "world/strategies.h"

namespace qd {

namespace {

struct DefaultMonsterLogic : MonsterLogic {};

// Attacks only what comes into its reach.
struct StandMonsterLogic : MonsterLogic {
    void onTargetOutOfReach(GameMonster* monster) const override { monster->idle(); }
    void onExecuteFollow(GameMonster* monster) const override {
        monster->getDefaultTarget() ? MonsterLogic::onExecuteFollow(monster) : monster->idle();
    }
};

// Reacts to nothing.
struct PassiveMonsterLogic : MonsterLogic {
    void onExecuteIdle(GameMonster*) const override {}
    void onExecuteStand(GameMonster*) const override {}
    void onEnterFollow(GameMonster*) const override {}
    void onExitFollow(GameMonster*) const override {}
    void onExecuteFollow(GameMonster*) const override {}
    void onEnterRoam(GameMonster*) const override {}
    void onExecuteRoam(GameMonster*) const override {}
    void onEnterAttack(GameMonster*) const override {}
    void onEnterDeath(GameMonster*) const override {}
    void onEnterFollowLockSpell(GameMonster*) const override {}
    void onExecuteFollowLockSpell(GameMonster*) const override {}
};

// Walks to the end of its road.
struct WalkMonsterLogic : PassiveMonsterLogic {
    void onInit(GameMonster* monster) const override { monster->follow(); }
    void onExecuteIdle(GameMonster* monster) const override { monster->follow(); }
    void onExecuteStand(GameMonster* monster) const override { monster->follow(); }
    void onExecuteFollow(GameMonster* monster) const override { monster->walkToEnd(); }
};

// The racing mode moves it.
struct RacingMonsterLogic : MonsterLogic {
    void onInit(GameMonster* monster) const override { monster->stand(); }
    void onExecuteStand(GameMonster*) const override {}
};

// The base that must be held.
struct BaseDefenseMonsterLogic : PassiveMonsterLogic {
    void onInit(GameMonster* monster) const override { monster->positionLocked = true; }
};

// Dodges to and fro a few times, then it is gone.
struct FleeActivityMonster : MonsterLogic {
    void onInit(GameMonster* monster) const override {
        constexpr int threat = 20;  // a level
        monster->stand();
        const auto* instance = instanceOf(*monster);
        if (auto* avatar = instance ? instance->getAvatar() : nullptr)
            monster->addHatred(avatar, avatar->getLevel() * threat);
        monster->reCalDefaultTarget();
        monster->setVariable("tmpFleeTimes", 0);
    }

    void onEnterStand(GameMonster* monster) const override { monster->refreshPrepRunAwayTime(); }
    void onExecuteStand(GameMonster* monster) const override {
        if (!monster->isPrepRunAwayTime()) return;
        const int dodged = monster->getVariable("tmpFleeTimes").getIntValue();
        if (dodged >= monster->getParam("fleeTimes").getIntValue()) return monster->runAway();
        monster->setVariable("tmpFleeTimes", dodged + 1);
        monster->sluggish();
    }
    void beAttackDamageCommited(GameMonster* monster) const override {
        const bool isGone = !monster->isActive() || monster->getMonsterState() == MONSTERSTATE_FLEE;
        if (!isGone && !monster->getFlag("stun")) monster->sluggish();
    }

    void onEnterSluggish(GameMonster* monster) const override {
        auto* instance = instanceOf(*monster);
        if (!instance) return;
        const Point2D place = chooseFleePoint(*monster, *instance);
        monster->setVariable("FleePointX", place.x);
        monster->setVariable("FleePointY", place.y);
    }
    void onExecuteSluggish(GameMonster* monster) const override {
        const AnyValue x = monster->getVariable("FleePointX"), z = monster->getVariable("FleePointY");
        if (x.isNull() || z.isNull()) return monster->stand();
        const GamePosition& at = monster->getGamePosition();
        const float distance = std::hypot(x.getFloatValue() - at.x, z.getFloatValue() - at.z);
        const AnyValue before = monster->getVariable("FleeDistance");
        // In so long a beat it runs past the point, and a wall may stand before it.
        if (!before.isNull() && distance >= before.getFloatValue()) return monster->stand();
        monster->setVariable("FleeDistance", distance);
        monster->updateVelocity({x.getFloatValue(), 0, z.getFloatValue()}, 0, {5, 5});
    }
    void onExitSluggish(GameMonster* monster) const override {
        monster->removeVariable("FleePointX");
        monster->removeVariable("FleePointY");
        monster->removeVariable("FleeDistance");
    }

    void onEnterRunAway(GameMonster* monster) const override { monster->refreshRunAwayTime(); }
    void onExecuteRunAway(GameMonster* monster) const override {
        if (monster->isRunAwayTime()) monster->flee();
    }

 private:
    // A free place that the player can see.
    static Point2D chooseFleePoint(const GameMonster& monster, const GameInstance& instance) {
        constexpr int attempts = 20;
        const GameScene& scene = *monster.getScene();
        const base::Rect& seen = instance.screenRect;
        const auto draw = [&seen] {
            return Point2D{seen.x + float(frandom_between(200, seen.width - 400)),
                           seen.y + float(frandom_between(100, seen.height - 200))};
        };
        Point2D place = draw();
        for (int i = 0; i < attempts; ++i, place = draw())
            if (place.y >= scene.getGroudDown() && place.y <= scene.getGroudUp() && scene.checkMovable(place, 0)) break;
        return place;
    }
};

struct DefaultPartnerLogic : PartnerLogic {};

}  // namespace

void registerMonsterLogics() {
    auto& rules = Strategies<MonsterLogic>::getInstance();
    rules.add<DefaultMonsterLogic>("DefaultMonsterLogic");
    rules.add<StandMonsterLogic>("StandMonsterLogic");
    rules.add<WalkMonsterLogic>("WalkMonsterLogic");
    rules.add<RacingMonsterLogic>("RacingMonsterLogic");
    rules.add<BaseDefenseMonsterLogic>("BaseDefenseMonsterLogic");
    rules.add<FleeActivityMonster>("FleeActivityMonster");
}

void registerPartnerLogics() {
    Strategies<PartnerLogic>::getInstance().add<DefaultPartnerLogic>("DefaultPartnerLogic");
}

}  // namespace qd
