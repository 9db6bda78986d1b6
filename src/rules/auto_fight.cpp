// Two trees over one blackboard. The first looks at the battle and decides: it raises flags and
// sets a target or a destination. The second reads them and moves, shoots and animates.
#include "rules/auto_fight.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <optional>

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameItem.h"
#include "rules/combat.h"
#include "world/BeTree.h"
#include "world/GameAvatar.h"
#include "world/GameDropItem.h"
#include "world/GameInstance.h"
#include "world/GameMonster.h"
#include "world/GameScene.h"
#include "world/GameWorld.h"
#include "world/events.h"

namespace qd::bt {

namespace {

using Nodes = std::vector<Ref<BeTreeNode>>;

template <class Node, class... Arguments>
Ref<Node> node(Arguments&&... arguments) {
    return Ref<Node>::adopt(new Node(std::forward<Arguments>(arguments)...));
}

// Children are added in list order, and that order carries meaning: priority under a selector,
// steps under a sequence.
template <class Parent, class... Arguments>
Ref<Parent> parentOf(const Nodes& children, Arguments... arguments) {
    auto parent = node<Parent>(arguments...);
    for (const auto& child : children) parent->addChild(child);
    return parent;
}

Ref<BeTreeParentNode> inTurn(const Nodes& children) { return parentOf<BeTreeSequence>(children); }
Ref<BeTreeParentNode> firstOf(const Nodes& children) { return parentOf<BeTreeSelector>(children); }
Ref<BeTreeParentNode> untilAll(const Nodes& children) {
    return parentOf<BeTreeParallel>(children, BeTreeParallel::PARALLELFUNCTION_ALL);
}
Ref<BeTreeParentNode> untilAny(const Nodes& children) {
    return parentOf<BeTreeParallel>(children, BeTreeParallel::PARALLELFUNCTION_ANY);
}
Ref<BeTreeParentNode> ifElse(const Nodes& children) { return parentOf<BeTreeIfElse>(children); }
// Keeps a child from settling its parent's result. ShootEnemy fails whenever the target is out of
// reach, and inside a parallel that failure would otherwise count while the avatar is still
// walking up.
Ref<BeTreeParentNode> always(Ref<BeTreeNode> child) { return parentOf<DecoratorAlwaysRunning>({std::move(child)}); }

class Check : public BeTreeCondition {
 public:
    explicit Check(std::function<bool()> test) : test(std::move(test)) {}
    bool check() override { return test(); }

 private:
    std::function<bool()> test;
};

Ref<BeTreeCondition> flag(const char* name) { return node<BeTreeConditionBool>(name, true); }
Ref<BeTreeNode> raise(const char* name) { return node<AssignAction>(name, true); }

// Hangs the condition on the parent itself instead of adding it as a child, and gives the same
// parent back. Calls can therefore be nested: when(a, when(b, p)) leaves one node p with both
// conditions, not two layers.
Ref<BeTreeParentNode> when(Ref<BeTreeCondition> condition, Ref<BeTreeParentNode> parent) {
    parent->addConNode(std::move(condition));
    return parent;
}

class AvatarAction : public BeTreeAction {
 public:
    explicit AvatarAction(GameAvatar* avatar) : avatar(avatar) {}
    GeneralGameObject* getOwner() const override { return avatar; }

 protected:
    // Both this and instance() dereference without a test, so they may be used only while the
    // avatar is in a scene. A step that can run after it has left must ask getScene() first, as
    // letGo() does.
    GameScene& scene() const { return *avatar->getScene(); }
    GameInstance& instance() const { return *scene().getInstance(); }
    float x() const { return avatar->getGamePosition().x; }
    void say(const char* name) { blackBoard->setData(name, true); }
    // Looks the object up by id on every call instead of keeping a pointer between ticks, so one
    // that has since left the world is not reached through an old address. Callers have to handle
    // null.
    GeneralGameObject* target() const {
        return GameWorld::getInstance()->getGeneralGameObject(blackBoard->getData("targetId").getLongValue());
    }
    // Too far to the left to be worth a way back.
    bool isLeftBehind(const GeneralGameObject& object) const {
        // With the left edge of the movable area at 1000 and a cast range 500 wide, an object at
        // 700 is 300 beyond the edge, more than 250, and is ruled out; one at 800 is 200 beyond
        // and still counts.
        return scene().getMovableLeftDownPoint(x()).x - object.getGamePosition().x > avatar->getCastRange().x / 2;
    }
    // Keeps the best candidate by a value, the smallest; an equal one changes nothing.
    template <class T>
    struct Best {
        T* object = nullptr;
        // Starting at the largest float lets the first ordinary offer win. Offers of 5, 3 and 3
        // leave the second candidate. With no offers object stays null, which the searches read as
        // nothing found.
        float value = std::numeric_limits<float>::max();
        void offer(T* candidate, float its) {
            if (its >= value) return;
            object = candidate;
            value = its;
        }
    };

    GameAvatar* const avatar;
};

// Deciding.

// Looks for something when it begins, and follows what it found.
class Search : public AvatarAction {
 public:
    using AvatarAction::AvatarAction;
    // The search is made once, on entry, and its result is kept until the node is left. A nearer
    // enemy or drop that turns up later does not replace the one being followed, so the avatar
    // does not waver between two.
    void onEnter() override {
        AvatarAction::onEnter();
        found = find();
    }
    // Failing when nothing was found is what lets the selector above go on to its next, less
    // urgent child.
    NodeStatus onExecute(float) override { return found ? follow() : NODESTATUS_FAILURE; }
    void onExist() override {
        AvatarAction::onExist();
        found = false;
    }

 protected:
    virtual bool find() = 0;
    virtual NodeStatus follow() = 0;

 private:
    bool found = false;
};

// Turns a chosen drop into a destination. A subclass says which drop in choose() and which flags
// in decide(); the id and the place go on the board here, and AvatarMoveToDest takes the place
// from there.
class DropItemSearch : public Search {
 protected:
    using Search::Search;
    virtual GameDropItem* choose() = 0;
    virtual void decide() = 0;

    static const std::string& kind(const GameDropItem& drop) {
        // Static because the function returns a reference; a local string would be gone by the
        // time the caller compares it.
        static const std::string none;
        const auto* item = drop.getGameItem();
        return item ? item->getTemplate()->logicType : none;
    }
    bool canStandAt(const GamePosition& at) const { return scene().checkMovable({at.x, at.z}, 0); }
    // The y of a Point2D is compared with the z of a GamePosition, which is depth. All four
    // borders belong to the area.
    bool isInMovableArea(const GamePosition& at) const {
        const Point2D lower = scene().getMovableLeftDownPoint(x()), upper = scene().getMovableRightUpPoint(x());
        return at.x >= lower.x && at.x <= upper.x && at.z >= lower.y && at.z <= upper.y;
    }

 private:
    bool find() override {
        const auto* drop = choose();
        if (!drop) return false;
        blackBoard->setData("targetDropItemId", drop->getId());
        blackBoard->setData("destX", drop->getGamePosition().x);
        blackBoard->setData("destZ", drop->getGamePosition().z);
        return true;
    }
    NodeStatus follow() override {
        // A drop that is gone, picked up or otherwise, ends the search with success, so the next
        // entry chooses afresh. While it exists, decide() raises its flags on every run, because
        // resetData() lowers them.
        if (!GameWorld::getInstance()->getGameObject(blackBoard->getData("targetDropItemId").getLongValue()))
            return NODESTATUS_SUCCESS;
        decide();
        return NODESTATUS_RUNNING;
    }
};

class SearchForBuffDropItem : public DropItemSearch {
    using DropItemSearch::DropItemSearch;
    GameDropItem* choose() override {
        const float left = scene().getMovableLeftDownPoint(x()).x, right = scene().getMovableRightUpPoint(x()).x;
        // Takes the first match in list order, not the nearest. The sideways bounds are strict: a
        // drop exactly on the edge is passed over.
        for (const auto& [id, drop] : scene().getDropItemList()) {
            const GamePosition& at = drop->getGamePosition();
            const bool helps = kind(*drop) == "BuffItemLogic" || kind(*drop) == "TemporaryWeaponLogic";
            if (helps && at.x > left && at.x < right && canStandAt(at)) return drop;
        }
        return nullptr;
    }
    void decide() override { say("shouldGetBuff"); }
};

class SearchForNearbyHealItem : public DropItemSearch {
    using DropItemSearch::DropItemSearch;
    GameDropItem* choose() override {
        Best<GameDropItem> nearest;
        const GamePosition& from = avatar->getGamePosition();
        for (const auto& [id, drop] : scene().getDropItemList()) {
            const GamePosition& at = drop->getGamePosition();
            if (kind(*drop) != "HpSupplyLogic" || !canStandAt(at) || !isInMovableArea(at)) continue;
            const float dx = at.x - from.x, dz = at.z - from.z;
            nearest.offer(drop, dx * dx + dz * dz);
        }
        return nearest.object;
    }
    // Two flags because the execute tree asks twice: shouldHeal opens the healing branch, and
    // shouldHealItem chooses picking up over breaking things inside it.
    void decide() override {
        say("shouldHeal");
        say("shouldHealItem");
    }
};

class SearchFarLeftDropItem : public DropItemSearch {
    using DropItemSearch::DropItemSearch;
    GameDropItem* choose() override {
        Best<GameDropItem> leftmost;
        // Only x counts. Forward is towards larger x, so starting with the leftmost drop lets the
        // avatar work its way onward instead of turning back for what it passed.
        for (const auto& [id, drop] : scene().getDropItemList())
            if (isInMovableArea(drop->getGamePosition())) leftmost.offer(drop, drop->getGamePosition().x);
        return leftmost.object;
    }
    void decide() override {
        say("shouldForward");
        say("shouldGetAllDrop");
    }
};

// Things that break and leave something healing.
class SearchForNearbyTrash : public Search {
    using Search::Search;
    // Writes the same targetId as the enemy search, so it is the flag raised in follow() that
    // tells the execute tree which of the two it has been given. When nothing qualifies, targetId
    // keeps its former value.
    bool find() override {
        constexpr int trash = 13;
        Best<GameMonster> nearest;
        scene().forEachGameMonster([&](GameMonster* monster) {
            if (monster->getTemplate()->race == trash && monster->isCanAttacked() && !isLeftBehind(*monster))
                nearest.offer(monster, monster->getDistanceSquare(avatar));
        });
        if (nearest.object) blackBoard->setData("targetId", nearest.object->getId());
        return nearest.object;
    }
    NodeStatus follow() override {
        const auto* trash = target();
        if (!trash || !trash->isActive()) return NODESTATUS_SUCCESS;
        say("shouldHeal");
        say("shouldAttackTrash");
        return NODESTATUS_RUNNING;
    }
};

class SetMostNearbyEnemyForTarget : public Search {
    using Search::Search;
    bool find() override {
        Best<GeneralGameObject> nearest;
        // Nearness is measured along x alone. An enemy 100 away sideways and 300 in depth is
        // preferred to one 150 away at the same depth.
        for (const auto& enemy : enemiesOf(*avatar))
            if (!isLeftBehind(*enemy)) nearest.offer(enemy, std::abs(enemy->getGamePosition().x - x()));
        if (nearest.object) blackBoard->setData("targetId", nearest.object->getId());
        return nearest.object;
    }
    NodeStatus follow() override {
        const auto* enemy = target();
        // Fails when the enemy is gone, where the trash search succeeds: failure ends the sequence
        // around this node, and the selector can fall through to going on or to the centre.
        if (!enemy || !enemy->isActive()) return NODESTATUS_FAILURE;
        say("shouldAttack");
        return NODESTATUS_RUNNING;
    }
};

class SearchMovableCenter : public AvatarAction {
    using AvatarAction::AvatarAction;
    void onEnter() override {
        AvatarAction::onEnter();
        constexpr float fromTheRight = 900;
        // With the right edge at 2000 and ground from 100 to 300, the destination is 1100 across
        // and 200 deep. No flag goes with it: the execute tree heads for destX and destZ when none
        // of its flagged branches applies.
        blackBoard->setData("destX", scene().getMovableRightUpPoint(x()).x - fromTheRight);
        blackBoard->setData("destZ", (scene().getGroudDown() + scene().getGroudUp()) / 2);
    }
};

// Acting.

class Announce : public AvatarAction {
 public:
    Announce(GameAvatar* avatar, Ev<BeTreeAction> event) : AvatarAction(avatar), event(event) {}
    void onEnter() override {
        AvatarAction::onEnter();
        emit(*avatar, event, *this);
    }

 private:
    Ev<BeTreeAction> event;
};

class StandAnimation : public AvatarAction {
    using AvatarAction::AvatarAction;
    NodeStatus onExecute(float) override {
        // The event goes out on every tick until the board reports down_stand. Resetting the
        // execute tree blanks that entry, so the next run sends it afresh.
        if (blackBoard->getData("downAnimation").getStringValue() != "down_stand")
            emit(*avatar, ev::StandAnimation, *this);
        return NODESTATUS_RUNNING;
    }
};

class WalkAnimation : public AvatarAction {
    using AvatarAction::AvatarAction;
    NodeStatus onExecute(float) override {
        const std::string& playing = blackBoard->getData("downAnimation").getStringValue();
        if (playing != "down_walk" && playing != "down_run") emit(*avatar, ev::WalkAnimation, *this);
        return NODESTATUS_RUNNING;
    }
};

class SetVelocityZero : public AvatarAction {
    using AvatarAction::AvatarAction;
    void onEnter() override {
        AvatarAction::onEnter();
        // Making the previous position equal to the current one leaves no step between the two, in
        // keeping with the velocity cleared below.
        avatar->setPreviousGamePosition(avatar->getGamePosition());
    }
    NodeStatus onExecute(float) override {
        avatar->setVelocity({});
        return NODESTATUS_SUCCESS;
    }
};

class OpenInstanceDropBox : public AvatarAction {
    using AvatarAction::AvatarAction;
    // The box is opened on entry and success follows at once, which moves the sequence on to
    // standing. Standing never finishes, and that holds the sequence there instead of opening the
    // box again.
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
    void onEnter() override {
        AvatarAction::onEnter();
        destination = {blackBoard->getData("destX").getFloatValue(), blackBoard->getData("destZ").getFloatValue()};
    }
    NodeStatus onExecute(float seconds) override {
        avatar->moveToDest(destination, seconds);
        // Running even on arrival: the trip ends when the decision changes, not when the place is
        // reached.
        return NODESTATUS_RUNNING;
    }

    Point2D destination;
};

// Common frame for walking: it works out how far this tick allows, lets the subclass's walk() take
// the step, and if that got nowhere looks for a depth at which the way ahead is open. While such a
// detour is set, walk() is not called.
class Walk : public AvatarAction {
 protected:
    using AvatarAction::AvatarAction;
    virtual void walk(float distance) = 0;

 private:
    NodeStatus onExecute(float seconds) override {
        const auto* movable = avatar->get("movable");
        const auto* weapon = avatar->getCurrentWeapon();
        const GamePosition before = avatar->getGamePosition();
        if (movable && !avatar->getFlag("movable")) {
            avatar->setPreviousGamePosition(before);
            return NODESTATUS_RUNNING;
        }
        // Unarmed counts as a ratio of 1. A ratio of 0.8, speed 300, factor 1 and a tick of 0.05
        // seconds give 12 units.
        const float distance =
            (weapon ? weapon->getSpeedRatio() : 1) * avatar->getSpeed() * avatar->moveFactor * seconds;
        if (detour) return walkAround(distance);
        walk(distance);
        // An unchanged position with a sideways velocity is taken as a refused step. Without a
        // sideways part there is no direction to look ahead in, so no detour is sought.
        if (avatar->getGamePosition() == before && avatar->getVelocity().x != 0) detour = findWayAround();
        return NODESTATUS_RUNNING;
    }

    // A leftover detour would pull the avatar to an old depth when it walks again somewhere else.
    void onExist() override {
        AvatarAction::onExist();
        detour.reset();
    }

    // The nearest depth at which nothing stands in the way.
    std::optional<float> findWayAround() const {
        constexpr float step = 10;
        const GameScene& scene = *avatar->getScene();
        const GamePosition at = avatar->getGamePosition();
        const float ahead = at.x + std::copysign(2 * step, avatar->getVelocity().x);
        // From depth 200 the tries are 190, 210, 180, 220 and so on, so the smallest sidestep wins
        // and the lower depth wins a tie. Depths on or beyond the ground borders are skipped. If
        // none is open the detour stays empty and the walk is tried again next tick.
        for (float away = step; away < scene.getGroudUp() - scene.getGroudDown(); away += step)
            for (const float depth : {at.z - away, at.z + away})
                if (depth > scene.getGroudDown() && depth < scene.getGroudUp() && scene.checkMovable({ahead, depth}, 0))
                    return depth;
        return {};
    }

    NodeStatus walkAround(float distance) {
        const GamePosition before = avatar->getGamePosition();
        const float left = *detour - before.z;
        // Moves in depth only. With 25 left and 10 to spend each tick, the steps are 10, 10 and 5.
        avatar->moveBy({0, std::clamp(left, -distance, distance)});
        // Finished once the rest fitted into this step, or given up when the step changed nothing;
        // a blocked detour would otherwise be held for as long as the node runs.
        if (std::abs(left) <= distance || avatar->getGamePosition() == before) detour.reset();
        return NODESTATUS_RUNNING;
    }

    std::optional<float> detour;
};

class ForwardAction : public Walk {
    using Walk::Walk;
    void walk(float distance) override {
        avatar->setVelocity({1, 0});
        avatar->moveBy({distance, 0});
        if (avatar->getOrientation() == -1) avatar->setOrientation(1);
    }
};

class MovePositionWithTarget : public Walk {
    using Walk::Walk;
    void walk(float distance) override {
        // If the target is gone, the last velocity stays and the avatar goes on with it.
        if (const auto* enemy = target()) avatar->updateVelocity(enemy->getGamePosition());
        const Point2D velocity = avatar->getVelocity();
        const GamePosition before = avatar->getGamePosition();
        if (velocity == Point2D{}) return avatar->setPreviousGamePosition(before);
        avatar->moveBy({velocity.x * distance, velocity.y * distance});
        // Something stands between the avatar and its enemy's depth: along it and past it.
        if (avatar->getGamePosition() == before && target())
            avatar->moveBy({std::copysign(distance, target()->getGamePosition().x - before.x), 0});
    }
};

// One timer serves two ends: before a shot it counts the wait, after it how long the trigger has
// been held. Because it restarts at the press and not at the release, autoShootTime runs from one
// press to the next.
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
        if (weapon->getState() == WEAPON_RELOAD && weapon->getBulletCount() < 0.1f * weapon->getAmmunitionCap()) {
            shootTimer = 0;
            return NODESTATUS_RUNNING;
        }
        shootTimer += seconds;
        // Release comes before press, so both can happen in one tick: a hold of 1.5 seconds with a
        // wait of 1 second lets go just past 1.5 and presses again at once.
        if (shooting && !holdsTrigger(*weapon)) letGo();
        if (!shooting && shootTimer > weapon->getTemplate()->autoShootTime * 0.001f) {
            shootTimer = 0;
            shooting = true;
            instance().onStartShot();
        }
        return NODESTATUS_RUNNING;
    }

    void onExist() override {
        AvatarAction::onExist();
        if (shooting) letGo();
        shootTimer = 0;
    }

    bool isInReach() const {
        const auto* enemy = target();
        if (!enemy) return false;
        const GamePosition &from = avatar->getGamePosition(), &to = enemy->getGamePosition();
        const Range2D reach = avatar->getCastRange();
        return std::abs(to.x - from.x) <= reach.x && std::abs(to.z - from.z) <= reach.y;
    }

    // A sniper rifle aims for as long as its first section asks.
    bool holdsTrigger(const GameWeapon& weapon) const {
        // Weapons of other types give false, so their trigger is let go on the tick after the
        // press. The test for an empty list must come before front(). The duration is in
        // milliseconds, the timer in seconds.
        const auto& record = *weapon.getTemplate();
        return record.weaponType == WEAPON_SNIPER_RIFLE && !record.shootSections.empty() &&
               shootTimer <= record.shootSections.front().duration * 0.001f;
    }

    void letGo() {
        shooting = false;
        if (avatar->getScene()) instance().onCancelShot();
    }

    float shootTimer = 0;
    bool shooting = false;
};

}  // namespace

}  // namespace qd::bt

namespace qd {

namespace {

using namespace bt;

class AvatarDecisionAI : public BeTree {
 public:
    AvatarDecisionAI(GameAvatar* avatar, BlackBoard* board) : BeTree(board), avatar(avatar) {}

    void init() override {
        BeTree::init();
        resetData();
        for (const char* id : {"targetId", "targetDropItemId"}) blackBoard->setData(id, Id{0});
        for (const char* place : {"destX", "destZ"}) blackBoard->setData(place, 0.f);
        blackBoard->setData("downAnimation", "");

        const auto is = [](auto test) { return node<Check>(test); };
        const auto isDead = is([a = avatar] { return a->getAvatarState() == AVATARSTATE_DEATH; });
        const auto isStunned = is([a = avatar] { return a->isStun(); });
        const auto hasWon = is([a = avatar] { return a->getScene()->getInstance()->getState() == INSTANCE_WON; });
        const auto isHurt = is([a = avatar] { return a->getHpPercent() < 0.8f; });
        const auto seesEnemies = is([a = avatar] { return !enemiesOf(*a).empty(); });
        const auto isDoneHere = is([a = avatar] { return isSectionFinished(*a); });

        // Children stand in order of urgency: death, stun, victory, buffs, healing, enemies, going
        // on, and the centre when all else fails. A hurt avatar therefore looks for healing before
        // an enemy, and for a ready item before something to break. After a win the sequence waits
        // 2 seconds and then stays on the drop box flag, since always() keeps its last step
        // running rather than letting the wait begin again.
        root = firstOf({
            when(isDead, inTurn({raise("dead")})),
            inTurn({isStunned, raise("shouldStun")}),
            when(hasWon, inTurn({node<WaitAction>(2.f), always(raise("shouldOpenDropBox"))})),
            node<SearchForBuffDropItem>(avatar),
            when(isHurt, firstOf({node<SearchForNearbyHealItem>(avatar), node<SearchForNearbyTrash>(avatar)})),
            inTurn({seesEnemies, node<SetMostNearbyEnemyForTarget>(avatar)}),
            when(isDoneHere, firstOf({node<SearchFarLeftDropItem>(avatar), raise("shouldForward")})),
            node<SearchMovableCenter>(avatar),
        });
    }

    // Lowers what was raised before, so a decision holds only as long as its node keeps repeating
    // it. A new flag must be added to the table, or it would not be lowered here. shouldMoveCenter
    // is kept apart because its resting value is true.
    void resetData() override {
        for (const auto& [label, name] : flags) blackBoard->setData(name, false);
        blackBoard->setData("shouldMoveCenter", true);
    }

    void dump() override {
        DebugLog("dump:");
        for (const auto& [label, name] : flags) DebugLog("%s:%d", label, blackBoard->getData(name).getBoolValue());
        DebugLog("SHOULD_MOVE_CENTER:%d", blackBoard->getData("shouldMoveCenter").getBoolValue());
    }

 private:
    // No locked section waits close ahead; with none left, there is an open one to go to.
    static bool isSectionFinished(const GameAvatar& avatar) {
        constexpr float sight = 1600;
        const float x = avatar.getGamePosition().x;
        const auto* next = avatar.getScene()->getNextGameSectionByX(x, true);
        // At 1000, a locked section starting at 2800 is far enough off, as 1200 is past 1000; one
        // starting at 2500 is not, as 900 falls short.
        if (next) return next->getLeft() - sight > x;
        return avatar.getScene()->getNextGameSectionByX(x, false) != nullptr;
    }

    static constexpr std::pair<const char*, const char*> flags[] = {
        {"DEAD", "dead"},
        {"SHOULD_OPEN_DROP_BOX", "shouldOpenDropBox"},
        {"SHOULD_STUN", "shouldStun"},
        {"SHOULD_HIT_TO_AIR", "shouldHitToAir"},
        {"SHOULD_GET_BUFF", "shouldGetBuff"},
        {"SHOULD_HEAL", "shouldHeal"},
        {"SHOULD_HEAL_ITEM", "shouldHealItem"},
        {"SHOULD_ATTACK_TRASH", "shouldAttackTrash"},
        {"SHOULD_ATTACK", "shouldAttack"},
        {"SHOULD_FORWARD", "shouldForward"},
        {"SHOULD_GET_ALL_DROP", "shouldGetAllDrop"},
    };

    GameAvatar* const avatar;
};

class AvatarExecuteTree : public BeTree {
 public:
    AvatarExecuteTree(GameAvatar* avatar, BlackBoard* board) : BeTree(board), avatar(avatar) {}

    void init() override {
        BeTree::init();
        const auto standsStill = node<Check>([a = avatar] { return a->getVelocity() == Point2D{}; });
        const auto hasTarget = node<Check>([board = blackBoard] {
            const auto* target =
                GameWorld::getInstance()->getGeneralGameObject(board->getData("targetId").getLongValue());
            return target && target->isActive();
        });
        // Shared leaves: the tree is at one place at a time, and what it was doing goes on there.
        const auto stand = node<StandAnimation>(avatar);
        const auto walk = node<WalkAnimation>(avatar);
        const auto stop = node<SetVelocityZero>(avatar);
        const auto moveToDest = node<AvatarMoveToDest>(avatar);
        const auto pickUp = node<AvatarCheckDropItem>(avatar);
        const auto approach = node<MovePositionWithTarget>(avatar);
        const auto shoot = node<ShootEnemy>(avatar);
        // Builds a new parent on each call around the same leaves, so each branch has its own. It
        // is listed after the mover, to judge by the velocity the mover has left.
        const auto moveOrStand = [&] { return ifElse({standsStill, stand, walk}); };
        const auto collect = [&] { return untilAll({moveToDest, pickUp, moveOrStand()}); };

        // Follows the urgency of the decision tree. An attack needs both an active target and its
        // flag, as the target may have ended since the decision. The wait of 0.1 seconds before
        // standing keeps a brief halt from breaking the walk animation. With no flag up, the
        // avatar goes to the destination on the board.
        root = firstOf({
            when(flag("dead"), inTurn({node<Announce>(avatar, ev::DeadAnimation)})),
            when(flag("shouldStun"), inTurn({node<Announce>(avatar, ev::StunAnimation)})),
            when(flag("shouldHitToAir"), inTurn({stop})),
            when(flag("shouldOpenDropBox"), inTurn({stop, node<OpenInstanceDropBox>(avatar), stand})),
            when(flag("shouldGetBuff"), collect()),
            when(flag("shouldHeal"),
                 firstOf({
                     when(flag("shouldHealItem"), collect()),
                     when(flag("shouldAttackTrash"), untilAll({approach, always(shoot), moveOrStand()})),
                 })),
            when(hasTarget,
                 when(flag("shouldAttack"), untilAny({
                                                approach,
                                                always(shoot),
                                                ifElse({standsStill, inTurn({node<WaitAction>(0.1f), stand}), walk}),
                                            }))),
            when(flag("shouldForward"), firstOf({
                                            when(flag("shouldGetAllDrop"), collect()),
                                            untilAny({node<ForwardAction>(avatar), moveOrStand()}),
                                        })),
            untilAll({moveToDest, moveOrStand()}),
            stand,
        });
    }

    void reset() override {
        BeTree::reset();
        blackBoard->setData("downAnimation", "");
    }

 private:
    GameAvatar* const avatar;
};

struct AutoFight : AvatarBehaviorLogic {
    void init(GameAvatar* avatar) override {
        // The old trees hold a plain pointer to the board, so they are gone before it is cleared.
        // The board itself is kept if there is one.
        avatar->decisionTree = nullptr;
        avatar->executeTree = nullptr;
        if (!avatar->blackBoard) avatar->blackBoard = std::make_unique<BlackBoard>();
        auto* board = avatar->blackBoard.get();
        board->clear();
        // The decision tree comes first because its init() puts on the board the ids, places and
        // flags that the execute tree reads.
        avatar->decisionTree = std::make_unique<AvatarDecisionAI>(avatar, board);
        avatar->decisionTree->awake();
        avatar->executeTree = std::make_unique<AvatarExecuteTree>(avatar, board);
        avatar->executeTree->awake();
    }
};

}  // namespace

// The logic object lives only for this call and has no fields; what lasts is the board and the two
// trees that init() leaves in the avatar.
void giveAutomaticFighting(GameAvatar& avatar) {
    AutoFight logic;
    avatar.setAvatarBehaviorLogic(&logic);
}

}  // namespace qd
