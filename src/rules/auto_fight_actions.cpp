// How the avatar does what it has decided.
#include <algorithm>
#include <cmath>
#include <optional>

#include "Classes/Template/WeaponTemplate.h"
#include "rules/auto_fight_trees.h"
#include "world/events.h"

namespace qd::bt {

namespace {

class DeadAnimation : public AvatarAction {
    using AvatarAction::AvatarAction;
    // The event is sent from here and not from onExecute(), so ticks spent inside the node do not
    // repeat it.
    void onEnter() override {
        AvatarAction::onEnter();
        emit(*avatar, ev::DeadAnimation, *this);
    }
};

class StunAnimation : public AvatarAction {
    using AvatarAction::AvatarAction;
    void onEnter() override {
        AvatarAction::onEnter();
        emit(*avatar, ev::StunAnimation, *this);
    }
};

class StandAnimation : public AvatarAction {
 public:
    explicit StandAnimation(GameAvatar* avatar) : AvatarAction(avatar) { setName("StandAnimation"); }

 private:
    NodeStatus onExecute(float) override {
        if (blackBoard->getData("downAnimation").getStringValue() != "down_stand")
            emit(*avatar, ev::StandAnimation, *this);
        return NODESTATUS_RUNNING;
    }
};

class WalkAnimation : public AvatarAction {
 public:
    explicit WalkAnimation(GameAvatar* avatar) : AvatarAction(avatar) { setName("WalkAnimation"); }

 private:
    NodeStatus onExecute(float) override {
        const std::string& playing = blackBoard->getData("downAnimation").getStringValue();
        // Running counts as walking; without the second test a running avatar would be told to
        // walk on every tick.
        if (playing != "down_walk" && playing != "down_run") emit(*avatar, ev::WalkAnimation, *this);
        return NODESTATUS_RUNNING;
    }
};

class SetVelocityZero : public AvatarAction {
    using AvatarAction::AvatarAction;
    void onEnter() override {
        AvatarAction::onEnter();
        avatar->setPreviousGamePosition(avatar->getGamePosition());
    }
    NodeStatus onExecute(float) override {
        avatar->setVelocity({});
        return NODESTATUS_SUCCESS;
    }
};

class OpenInstanceDropBox : public AvatarAction {
    using AvatarAction::AvatarAction;
    void onEnter() override {
        AvatarAction::onEnter();
        emit(*avatar, ev::OnOpenDropBox);
    }
    NodeStatus onExecute(float) override { return NODESTATUS_SUCCESS; }
};

class AvatarCheckDropItem : public AvatarAction {
    using AvatarAction::AvatarAction;
    NodeStatus onExecute(float) override {
        avatar->checkCollectDropItem();
        return NODESTATUS_RUNNING;
    }
};

class AvatarMoveToDest : public AvatarAction {
    using AvatarAction::AvatarAction;
    // Copies the destination, so a change of destX or destZ takes hold only when the node is
    // entered again. Depth goes into the second coordinate.
    void onEnter() override {
        AvatarAction::onEnter();
        destination = {blackBoard->getData("destX").getFloatValue(), blackBoard->getData("destZ").getFloatValue()};
    }
    NodeStatus onExecute(float seconds) override {
        avatar->moveToDest(destination, seconds);
        return NODESTATUS_RUNNING;
    }

    Point2D destination;
};

// Walking by the weight of the weapon, and round whatever stands in the way.
class Walk : public AvatarAction {
 protected:
    using AvatarAction::AvatarAction;
    virtual void walk(float distance) = 0;

 private:
    NodeStatus onExecute(float seconds) override {
        const auto* movable = avatar->get("movable");
        const auto* weapon = avatar->getCurrentWeapon();
        const GamePosition before = avatar->getGamePosition();
        // The lock applies only if the avatar has a "movable" entry at all; without one it walks
        // freely. The previous position is brought up to the current one so that a held avatar
        // shows no movement.
        if (movable && !avatar->getFlag("movable")) {
            avatar->setPreviousGamePosition(before);
            return NODESTATUS_RUNNING;
        }
        const float distance =
            (weapon ? weapon->getSpeedRatio() : 1) * avatar->getSpeed() * avatar->moveFactor * seconds;
        if (detour) return walkAround(distance);
        walk(distance);
        if (avatar->getGamePosition() == before && avatar->getVelocity().x != 0) detour = findWayAround();
        return NODESTATUS_RUNNING;
    }

    void onExist() override {
        AvatarAction::onExist();
        detour.reset();
    }

    // The nearest depth at which nothing stands in the way.
    std::optional<float> findWayAround() const {
        constexpr float step = 10;
        const GameScene& scene = this->scene();
        const GamePosition at = avatar->getGamePosition();
        // Probes 20 units ahead on the side the velocity points to: from 500 with a velocity of
        // -0.5 that is 480.
        const float ahead = at.x + std::copysign(2 * step, avatar->getVelocity().x);
        for (float away = step; away < scene.getGroudUp() - scene.getGroudDown(); away += step)
            for (const float depth : {at.z - away, at.z + away})
                if (depth > scene.getGroudDown() && depth < scene.getGroudUp() && scene.checkMovable({ahead, depth}, 0))
                    return depth;
        return {};
    }

    NodeStatus walkAround(float distance) {
        const GamePosition before = avatar->getGamePosition();
        const float left = *detour - before.z;
        // clamp needs a distance that is not negative, or its bounds would cross. The sign is
        // kept: a depth 25 lower with 10 to spend gives a step of -10.
        avatar->moveBy({0, std::clamp(left, -distance, distance)});
        if (std::abs(left) <= distance || avatar->getGamePosition() == before) detour.reset();
        return NODESTATUS_RUNNING;
    }

    std::optional<float> detour;
};

class ForwardAction : public Walk {
    using Walk::Walk;
    void walk(float distance) override {
        // Needed even though moveBy() gets its own offset: the base class reads the velocity to
        // notice a refused step and to know which side to search.
        avatar->setVelocity({1, 0});
        avatar->moveBy({distance, 0});
        if (avatar->getOrientation() == -1) avatar->setOrientation(1);
    }
};

class MovePositionWithTarget : public Walk {
 public:
    explicit MovePositionWithTarget(GameAvatar* avatar) : Walk(avatar) { setName("MovePositionWithTarget"); }

 private:
    void walk(float distance) override {
        if (const auto* enemy = target()) avatar->updateVelocity(enemy->getGamePosition());
        const Point2D velocity = avatar->getVelocity();
        const GamePosition before = avatar->getGamePosition();
        if (velocity == Point2D{}) return avatar->setPreviousGamePosition(before);
        avatar->moveBy({velocity.x * distance, velocity.y * distance});
        if (!target()) return;
        // Something stands between the avatar and its enemy's depth: along it, forwards or else back.
        const float forwards = std::copysign(distance, target()->getGamePosition().x - before.x);
        if (avatar->getGamePosition() == before) avatar->moveBy({forwards, 0});
        // Back only when the velocity has no sideways part. With one, a refused step is left to
        // the detour in Walk, which takes its direction from that part; without one Walk seeks no
        // detour, and the avatar would stay stuck if forwards is closed too.
        if (avatar->getGamePosition() == before && velocity.x == 0) avatar->moveBy({-forwards, 0});
    }
};

class ShootEnemy : public AvatarAction {
    using AvatarAction::AvatarAction;
    void onEnter() override {
        AvatarAction::onEnter();
        shooting = false;
        shootTimer = 0;
    }

    NodeStatus onExecute(float seconds) override {
        const auto* weapon = avatar->getCurrentWeapon();
        if (!weapon || !isInReach()) return NODESTATUS_FAILURE;
        if (weapon->autoShoot) return NODESTATUS_RUNNING;
        // With a cap of 30 this holds for fewer than 3 bullets. The timer is kept at zero
        // meanwhile, so the full wait is due afterwards before the next press.
        if (weapon->getState() == WEAPON_RELOAD && weapon->getBulletCount() < 0.1f * weapon->getAmmunitionCap()) {
            shootTimer = 0;
            return NODESTATUS_RUNNING;
        }
        shootTimer += seconds;
        // A tick either releases or presses, not both. After a hold of 1.5 seconds with a wait of
        // 1 second, the wait is already over at the release, and the next press comes one tick
        // later.
        if (shooting) {
            if (!holdsTrigger(*weapon)) letGo();
        } else if (shootTimer > weapon->getTemplate()->autoShootTime * 0.001f) {
            shootTimer = 0;
            shooting = true;
            instance().onStartShot();
        }
        return NODESTATUS_RUNNING;
    }

    void onExist() override {
        AvatarAction::onExist();
        // Leaving with the trigger held would otherwise start a shot that this node no longer
        // cancels.
        if (shooting) letGo();
        shootTimer = 0;
    }

    bool isInReach() const {
        const auto* enemy = target();
        if (!enemy) return false;
        // Reach is a rectangle, borders included, not a circle. With a range of 600 by 80, a
        // target 500 across and 100 deep is out of reach.
        const GamePosition &from = avatar->getGamePosition(), &to = enemy->getGamePosition();
        const Range2D reach = avatar->getCastRange();
        return std::abs(to.x - from.x) <= reach.x && std::abs(to.z - from.z) <= reach.y;
    }

    // A sniper rifle aims for as long as its first section asks.
    bool holdsTrigger(const GameWeapon& weapon) const {
        const auto& record = *weapon.getTemplate();
        return record.weaponType == WEAPON_SNIPER_RIFLE && !record.shootSections.empty() &&
               shootTimer <= record.shootSections.front().duration * 0.001f;
    }

    void letGo() {
        shooting = false;
        // The avatar may be out of its scene by the time the node is left, and instance() would
        // then go through a null pointer.
        if (avatar->getScene()) instance().onCancelShot();
    }

    float shootTimer = 0;
    bool shooting = false;
};

Ref<BeTreeCondition> flag(const char* key) { return node<BeTreeConditionBool>(key, true); }

}  // namespace

}  // namespace qd::bt

namespace qd {

namespace {

struct VelocityZero : AvatarCondition {
    using AvatarCondition::AvatarCondition;
    bool check() override { return avatar->getVelocity() == Point2D{}; }
};

// Asked at the moment of acting, because the target may have ended since the flag was raised.
struct TargetIsActive : AvatarCondition {
    using AvatarCondition::AvatarCondition;
    bool check() override {
        const GeneralGameObject* target = bt::targetOn(*blackBoard);
        return target && target->isActive();
    }
};

}  // namespace

void AvatarExecuteTree::init() {
    using namespace bt;
    BeTree::init();
    // Shared leaves: the tree is at one place at a time, and what it was doing goes on there.
    const auto standsStill = node<VelocityZero>(avatar);
    const auto stand = node<StandAnimation>(avatar);
    const auto walk = node<WalkAnimation>(avatar);
    const auto stop = node<SetVelocityZero>(avatar);
    const auto moveToDest = node<AvatarMoveToDest>(avatar);
    const auto pickUp = node<AvatarCheckDropItem>(avatar);
    const auto approach = node<MovePositionWithTarget>(avatar);
    const auto shoot = node<ShootEnemy>(avatar);
    const auto moveOrStand = [&] { return ifElse({standsStill, stand, walk}); };
    const auto collect = [&] { return untilAll({moveToDest, pickUp, moveOrStand()}); };

    // The item comes first: with both inner flags up, picking up wins over breaking things.
    const auto heal = firstOf({
        when(flag("shouldHealItem"), collect()),
        when(flag("shouldAttackTrash"), untilAll({approach, always(shoot), moveOrStand()})),
    });
    // The animation changes only after 0.1 seconds of standing, so a short halt in a fight does
    // not interrupt the walk.
    const auto standSoon = inTurn({node<WaitAction>(0.1f), stand});
    const auto attack = untilAny({approach, always(shoot), ifElse({standsStill, standSoon, walk})});
    // shouldForward by itself means walking right; shouldGetAllDrop turns the same branch to
    // collecting.
    const auto goOn = firstOf({
        when(flag("shouldGetAllDrop"), collect()),
        untilAny({node<ForwardAction>(avatar), moveOrStand()}),
    });

    // The first branch whose conditions hold is taken, so death and stun override whatever else is
    // flagged. The two nested conditions of the attack land on one node and must both hold. The
    // last two entries carry no condition: with no flag up, the avatar heads for the destination
    // on the board.
    root = firstOf({
        when(flag("dead"), inTurn({node<DeadAnimation>(avatar)})),
        when(flag("shouldStun"), inTurn({node<StunAnimation>(avatar)})),
        when(flag("shouldHitToAir"), inTurn({stop})),
        when(flag("shouldOpenDropBox"), inTurn({stop, node<OpenInstanceDropBox>(avatar), stand})),
        when(flag("shouldGetBuff"), collect()),
        when(flag("shouldHeal"), heal),
        when(node<TargetIsActive>(avatar), when(flag("shouldAttack"), attack)),
        when(flag("shouldForward"), goOn),
        untilAll({moveToDest, moveOrStand()}),
        stand,
    });
}

// With the entry blank, the next stand or walk leaf announces its animation again rather than
// taking it as already playing.
void AvatarExecuteTree::reset() {
    BeTree::reset();
    blackBoard->setData("downAnimation", "");
}

}  // namespace qd
