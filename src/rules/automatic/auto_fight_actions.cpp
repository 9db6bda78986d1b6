// How the avatar does what it has decided.
#include <algorithm>
#include <cmath>
#include <optional>

#include "Classes/Template/WeaponTemplate.h"
#include "rules/automatic/auto_fight_trees.h"
#include "world/events.h"

namespace qd::bt {

namespace {

class DeadAnimation : public AvatarAction {
    using AvatarAction::AvatarAction;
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
        // Asks again on every tick until the board names the standing animation. The answer is
        // read from downAnimation, which nothing in this action writes.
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
        // Running counts as walking here, so a run that is already playing is not replaced.
        if (playing != "down_walk" && playing != "down_run") emit(*avatar, ev::WalkAnimation, *this);
        return NODESTATUS_RUNNING;
    }
};

// Makes the previous position equal to the present one on entering, then clears the velocity. It
// succeeds at once, so in a sequence the steps after it follow.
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

// Stays running after each look at the drops, so one collected item does not end the action.
class AvatarCheckDropItem : public AvatarAction {
    using AvatarAction::AvatarAction;
    NodeStatus onExecute(float) override {
        avatar->checkCollectDropItem();
        return NODESTATUS_RUNNING;
    }
};

// Walking by the weight of the weapon, and round whatever stands in the way.
class Walk : public AvatarAction {
 protected:
    using AvatarAction::AvatarAction;
    // One tick's ordinary step. It is called only when the avatar may move and no detour is under
    // way; distance is how far she may go in this tick.
    virtual void walk(float distance, float seconds) = 0;

 private:
    NodeStatus onExecute(float seconds) override {
        const auto* movable = avatar->get("movable");
        const auto* weapon = avatar->getCurrentWeapon();
        const GamePosition before = avatar->getGamePosition();
        // An avatar without the attribute counts as free to move; only one that has it with the
        // flag down is held. The previous position is then set to the present one, so no movement
        // shows between the two.
        if (movable && !avatar->getFlag("movable")) {
            avatar->setPreviousGamePosition(before);
            return NODESTATUS_RUNNING;
        }
        // With a speed ratio of 0.8, a speed of 300, a move factor of 1 and a tick of 0.05 s this
        // gives 12; without a weapon the ratio is 1 and it gives 15.
        const float distance =
            (weapon ? weapon->getSpeedRatio() : 1) * avatar->getSpeed() * avatar->moveFactor * seconds;
        // A detour replaces the ordinary step until walkAround drops it.
        if (detour) return walkAround(distance);
        walk(distance, seconds);
        const GamePosition after = avatar->getGamePosition();
        // A tenth of the step or less counts as being held up: of 12 units, 1.2 or less. An avatar
        // whose velocity is zero stands on purpose and looks for no way around.
        const bool isHeldUp = std::hypot(after.x - before.x, after.z - before.z) <= distance / 10;
        if (isHeldUp && avatar->getVelocity() != Point2D{}) detour = findWayAround();
        return NODESTATUS_RUNNING;
    }

    // A detour belongs to the place where it was found. Kept after leaving, it would first send
    // the avatar back there when this shared node is entered again.
    void onExist() override {
        AvatarAction::onExist();
        detour.reset();
    }

    // Sideways to the nearest place from which the way is free.
    std::optional<Point2D> findWayAround() const {
        // Places are tried 10 units apart, from 10 up to 990 away on either side.
        constexpr float step = 10;
        constexpr float furthest = 1000;
        const GamePosition at = avatar->getGamePosition();
        const Point2D velocity = avatar->getVelocity();
        // The stronger axis is taken as the direction of travel, and the search goes across it. A
        // velocity of (0.9, -0.4) goes along x: ahead becomes (20, 0) and the places tried differ
        // only in z. The y of a Point2D is the z of the ground throughout.
        const bool goesAlong = std::abs(velocity.x) >= std::abs(velocity.y);
        const Point2D ahead = goesAlong ? Point2D{std::copysign(2 * step, velocity.x), 0}
                                        : Point2D{0, std::copysign(2 * step, velocity.y)};
        // A side is closed for good at its first blocked place, because she would have to walk
        // through it to reach anything farther out.
        bool isOpen[] = {true, true};  // to either side
        for (float away = step; away < furthest; away += step) {
            // Both sides are tried at one distance before the next, so the nearer opening wins; at
            // equal distance the side with the smaller coordinate does.
            for (const int side : {0, 1}) {
                const float offset = side ? away : -away;
                const Point2D place = goesAlong ? Point2D{at.x, at.z + offset} : Point2D{at.x + offset, at.z};
                isOpen[side] = isOpen[side] && isFree(place);
                // The place itself is not enough: the point 20 units onward must be free too, or
                // she would be held up again at once.
                if (isOpen[side] && isFree({place.x + ahead.x, place.y + ahead.y})) return place;
            }
        }
        // Without a result no detour starts. The ordinary walk goes on, and the search is repeated
        // while she is held up.
        return {};
    }

    bool isFree(const Point2D& place) const {
        return place.y >= scene().getGroudDown() && place.y <= scene().getGroudUp() && scene().checkMovable(place, 0);
    }

    // Each axis is limited by itself. With (0, 30) left and 12 per tick the steps are 12, 12 and
    // 6.
    NodeStatus walkAround(float distance) {
        const GamePosition before = avatar->getGamePosition();
        const Point2D left{detour->x - before.x, detour->y - before.z};
        avatar->moveBy({std::clamp(left.x, -distance, distance), std::clamp(left.y, -distance, distance)});
        // What was left before the step decides: 30 and 18 are more than 12, so the detour stays;
        // 6 is not, so it ends with that step. It also ends when the step moved her nowhere, which
        // lets the ordinary walk and a new search take over.
        if (std::hypot(left.x, left.y) <= distance || avatar->getGamePosition() == before) detour.reset();
        return NODESTATUS_RUNNING;
    }

    // Where to go first, as x and z of the ground. Empty means the ordinary walk.
    std::optional<Point2D> detour;
};

class AvatarMoveToDest : public Walk {
    using Walk::Walk;
    // Passes on the time, not the distance. The distance still serves Walk's test for being held
    // up and its detours.
    void walk(float, float seconds) override {  // it may change on the way
        avatar->moveToDest({blackBoard->getData("destX").getFloatValue(), blackBoard->getData("destZ").getFloatValue()},
                           seconds);
    }
};

class ForwardAction : public Walk {
    using Walk::Walk;
    void walk(float distance, float) override {
        // The velocity is set although moveBy does the moving: Walk looks for a way around only if
        // it is not zero, and VelocityZero chooses between standing and walking by it.
        avatar->setVelocity({1, 0});
        avatar->moveBy({distance, 0});
        if (avatar->getOrientation() == -1) avatar->setOrientation(1);
    }
};

class MovePositionWithTarget : public Walk {
 public:
    explicit MovePositionWithTarget(GameAvatar* avatar) : Walk(avatar) { setName("MovePositionWithTarget"); }

 private:
    void walk(float distance, float) override {
        const auto* enemy = target();
        // Without a target the last velocity stays, and she goes on the same way.
        if (enemy) avatar->updateVelocity(enemy->getGamePosition());
        const Point2D velocity = avatar->getVelocity();
        const GamePosition before = avatar->getGamePosition();
        if (velocity == Point2D{}) return avatar->setPreviousGamePosition(before);
        // In a long frame she would step across its lane, and back again in the next.
        const float toLane = enemy ? std::abs(enemy->getGamePosition().z - before.z) : distance;
        // With 3 units to the enemy's lane, a velocity of 0.5 across and a distance of 12, the
        // step of 6 is cut to 3. Without an enemy the limit is the distance itself.
        avatar->moveBy({velocity.x * distance, std::clamp(velocity.y * distance, -toLane, toLane)});
    }
};

// Presses and releases the trigger for weapons that do not shoot by themselves. The one timer
// first measures the wait for a shot, then how long the trigger has been held.
class ShootEnemy : public AvatarAction {
    using AvatarAction::AvatarAction;
    void onEnter() override {
        AvatarAction::onEnter();
        shooting = false;
        shootTimer = 0;
    }

    NodeStatus onExecute(float seconds) override {
        const auto* weapon = avatar->getCurrentWeapon();
        // Out of reach is a failure, which the tree wraps in always, so that approaching goes on
        // meanwhile.
        if (!weapon || !isInReach()) return NODESTATUS_FAILURE;
        if (weapon->autoShoot) return NODESTATUS_RUNNING;
        // A reload is waited for only while less than a tenth of the magazine is filled: of 50, 4
        // bullets wait and 6 do not. The timer starts over, so a full wait follows the reload.
        if (weapon->getState() == WEAPON_RELOAD && weapon->getBulletCount() < 0.1f * weapon->getAmmunitionCap()) {
            shootTimer = 0;
            return NODESTATUS_RUNNING;
        }
        shootTimer += seconds;
        if (shooting) {
            // Tested from the tick after the press onward, so the trigger stays down for at least
            // one tick.
            if (!holdsTrigger(*weapon)) letGo();
        } else if (shootTimer > weapon->getTemplate()->autoShootTime * 0.001f) {
            // Starting from zero here lets holdsTrigger measure the hold. letGo does not reset the
            // timer, so the next wait counts from the press: with an autoShootTime of 500 ms and a
            // hold of about 150, some 350 ms remain.
            shootTimer = 0;
            shooting = true;
            instance().onStartShot();
        }
        return NODESTATUS_RUNNING;
    }

    void onExist() override {
        AvatarAction::onExist();
        // Leaving in the middle of a shot must cancel it, or it would stay started with nobody
        // left to release it.
        if (shooting) letGo();
        shootTimer = 0;
    }

    // Reach is a box, not a circle: x and z are compared separately, each edge included. No target
    // means out of reach.
    bool isInReach() const {
        const auto* enemy = target();
        if (!enemy) return false;
        const GamePosition &from = avatar->getGamePosition(), &to = enemy->getGamePosition();
        const Range2D reach = avatar->getCastRange();
        return std::abs(to.x - from.x) <= reach.x && std::abs(to.z - from.z) <= reach.y;
    }

    // A gun that winds up, or aims, would be lowered again without a shot. A sniper rifle aims for longer than its
    // first section asks; in whole ms, as the weapon counts.
    bool holdsTrigger(const GameWeapon& weapon) const {
        const auto& record = *weapon.getTemplate();
        // With a start action the weapon's own state decides, not the clock.
        if (!record.attackStartAction.empty()) return weapon.getState() == WEAPON_ATTACK;
        if (weapon.getShootMode() != SHOOT_TYPE_AIM) return false;
        constexpr int raising = 150;
        // A first section of 400 ms holds a sniper rifle through 400, while one of 100 still holds
        // for the 150 that other aiming weapons get. Rounding counts 400.4 ms as 400, so the hold
        // lasts one more tick.
        const bool asksForMore = record.weaponType == WEAPON_SNIPER_RIFLE && !record.shootSections.empty();
        return std::lround(shootTimer * 1000) <=
               std::max(raising, asksForMore ? record.shootSections.front().duration : 0);
    }

    void letGo() {
        shooting = false;
        // instance() goes through the scene, so it must not be called once the avatar has left it.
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

struct TargetIsActive : AvatarCondition {
    using AvatarCondition::AvatarCondition;
    // A target that no longer exists counts as inactive, as does having none.
    bool check() override {
        const GeneralGameObject* target = bt::targetOn(*blackBoard);
        return target && target->isActive();
    }
};

}  // namespace

// The order of the root's children is their priority, and each flag opens one branch. Without an
// open flag the avatar walks to destX and destZ, where SearchMovableCenter points.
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
    // Builds new parents at each call, but over the same leaves.
    const auto moveOrStand = [&] { return ifElse({standsStill, stand, walk}); };
    const auto collect = [&] { return untilAll({moveToDest, pickUp, moveOrStand()}); };

    // shouldHeal opens this branch; the second flag tells whether to fetch a healing item or to
    // break something that may leave one.
    const auto heal = firstOf({
        when(flag("shouldHealItem"), collect()),
        when(flag("shouldAttackTrash"), untilAll({approach, always(shoot), moveOrStand()})),
    });
    // A halt shorter than a tenth of a second does not switch to the standing animation during a
    // fight.
    const auto standSoon = inTurn({node<WaitAction>(0.1f), stand});
    // shoot fails whenever the enemy is out of reach. Without always, that failure would reach the
    // parallel and disturb the approach.
    const auto attack = untilAny({approach, always(shoot), ifElse({standsStill, standSoon, walk})});
    const auto goOn = firstOf({
        when(flag("shouldGetAllDrop"), collect()),
        untilAny({node<ForwardAction>(avatar), moveOrStand()}),
    });

    // Both conditions for fighting are attached to the one attack node, since when returns the
    // parent it was given. If the target is gone, the branches below get their turn.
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

void AvatarExecuteTree::reset() {
    BeTree::reset();
    blackBoard->setData("downAnimation", "");
}

}  // namespace qd
