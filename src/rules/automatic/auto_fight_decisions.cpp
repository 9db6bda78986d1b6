// What the avatar wants to do next.
#include <cmath>
#include <limits>

#include "Classes/Template/ItemTemplate.h"
#include "Classes/Template/MonsterTemplate.h"
#include "account/GameItem.h"
#include "rules/automatic/auto_fight_trees.h"
#include "rules/fighting/combat.h"
#include "world/instance/GameDropItem.h"
#include "world/monster/GameMonster.h"

namespace qd::bt {

namespace {

// Keeps the candidate with the smallest value; an equal one changes nothing.
template <class T>
struct Best {
    T* object = nullptr;
    float value = std::numeric_limits<float>::max();

    // After offers of 9, 4 and 4 the second candidate stays. Without an offer the object is null,
    // which callers take as nothing found.
    void offer(T* candidate, float its) {
        if (its >= value) return;
        object = candidate;
        value = its;
    }
};

// Looks for something when it begins, and follows what it found.
class Search : public AvatarAction {
 public:
    using AvatarAction::AvatarAction;
    // The search runs once on entering; later ticks only follow its result.
    void onEnter() override {
        AvatarAction::onEnter();
        found = find();
    }
    // Failing when nothing was found lets the selector above try its next child.
    NodeStatus onExecute(float) override { return found ? follow() : NODESTATUS_FAILURE; }
    void onExist() override {
        AvatarAction::onExist();
        found = false;
    }

 protected:
    // Writes the target or destination to the board and returns true, or returns false if there is
    // none.
    virtual bool find() = 0;
    // Runs on every tick and must raise its flags each time, because resetData lowers them before
    // the tick.
    virtual NodeStatus follow() = 0;

    void say(const char* flag) { blackBoard->setData(flag, true); }
    // How far beyond the left end of the avatar's ground something stands.
    float behind(const GeneralGameObject& object) const {
        // With the left end at 500, something at 380 gives 120 and something at 700 gives -200.
        // Only what stands left of the end is positive.
        return scene().getMovableLeftDownPoint(x()).x - object.getGamePosition().x;
    }
    // The limit for behind: an enemy beyond the left end is still considered if the avatar can
    // shoot that far back.
    float halfReach() const { return avatar->getCastRange().x / 2; }

 private:
    bool found = false;
};

// Keeps the id of the chosen drop on the board, not a pointer, and looks it up again on each tick,
// since the drop may vanish at any time.
class DropItemSearch : public Search {
 protected:
    using Search::Search;
    virtual GameDropItem* choose() = 0;
    virtual void decide() = 0;

    static const std::string& kind(const GameDropItem& drop) {
        // Lets a reference be returned for a drop without an item. It equals none of the kinds
        // searched for.
        static const std::string none;
        const auto* item = drop.getGameItem();
        return item ? item->getTemplate()->logicType : none;
    }
    bool canStandAt(const GamePosition& at) const { return scene().checkMovable({at.x, at.z}, 0); }
    bool isInMovableArea(const GamePosition& at) const {
        // The corners carry the ground's z in their y. All four edges belong to the area.
        const Point2D lower = scene().getMovableLeftDownPoint(x()), upper = scene().getMovableRightUpPoint(x());
        return at.x >= lower.x && at.x <= upper.x && at.z >= lower.y && at.z <= upper.y;
    }

 private:
    bool find() override {
        const auto* drop = choose();
        if (!drop) return false;
        blackBoard->setData("targetDropItemId", drop->getId());
        // The destination is written once, where the drop lies when found, and is not updated
        // while she walks there.
        blackBoard->setData("destX", drop->getGamePosition().x);
        blackBoard->setData("destZ", drop->getGamePosition().z);
        return true;
    }
    NodeStatus follow() override {
        // The drop is gone, collected or not, so this search is over. It must be left and entered
        // again to choose another.
        if (!GameWorld::getInstance()->getGameObject(blackBoard->getData("targetDropItemId").getLongValue()))
            return NODESTATUS_SUCCESS;
        decide();
        return NODESTATUS_RUNNING;
    }
};

class SearchForBuffDropItem : public DropItemSearch {
    using DropItemSearch::DropItemSearch;
    // Takes the first fitting drop in the order of the list, not the nearest. It must lie strictly
    // between the left and right ends; its depth is tested only by canStandAt.
    GameDropItem* choose() override {
        const float left = scene().getMovableLeftDownPoint(x()).x, right = scene().getMovableRightUpPoint(x()).x;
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
            // Squares are enough for comparing: 30 and 40 apart gives 2500, and no root is needed.
            nearest.offer(drop, dx * dx + dz * dz);
        }
        return nearest.object;
    }
    // The first flag opens the healing branch of the executing tree, the second selects fetching
    // within it.
    void decide() override {
        say("shouldHeal");
        say("shouldHealItem");
    }
};

// Starting with the leftmost drop clears the ground behind the avatar before she moves on to the
// right.
class SearchFarLeftDropItem : public DropItemSearch {
    using DropItemSearch::DropItemSearch;
    GameDropItem* choose() override {
        Best<GameDropItem> leftmost;
        for (const auto& [id, drop] : scene().getDropItemList())
            if (isInMovableArea(drop->getGamePosition())) leftmost.offer(drop, drop->getGamePosition().x);
        return leftmost.object;
    }
    void decide() override {
        // Collecting is nested in the forward branch, so shouldGetAllDrop has no effect without
        // shouldForward.
        say("shouldForward");
        say("shouldGetAllDrop");
    }
};

// Things that break and leave something healing.
class SearchForNearbyTrash : public Search {
    using Search::Search;
    // Scenery counts only if it can be attacked and does not stand too far behind the left end.
    // The board is left alone when nothing fits.
    bool find() override {
        Best<GameMonster> nearest;
        scene().forEachGameMonster([&](GameMonster* monster) {
            if (monster->getTemplate()->race == RACE_SCENERY && monster->isCanAttacked() &&
                behind(*monster) < halfReach())
                nearest.offer(monster, monster->getDistanceSquare(avatar));
        });
        if (nearest.object) blackBoard->setData("targetId", nearest.object->getId());
        return nearest.object;
    }
    NodeStatus follow() override {
        const auto* trash = target();
        // Broken or gone is what was wanted, hence success and not failure.
        if (!trash || !trash->isActive()) return NODESTATUS_SUCCESS;
        say("shouldHeal");
        say("shouldAttackTrash");
        return NODESTATUS_RUNNING;
    }
};

class SetMostNearbyEnemyForTarget : public Search {
    using Search::Search;
    // Immune enemies are taken only if there is no other within the limit.
    bool find() override {
        const GeneralGameObject* enemy = nearest(false);
        if (!enemy) enemy = nearest(true);
        if (enemy) blackBoard->setData("targetId", enemy->getId());
        return enemy;
    }
    NodeStatus follow() override {
        const auto* enemy = target();
        // Fails on a lost target, so that another search is needed before shouldAttack is raised
        // again.
        if (!enemy || !enemy->isActive()) return NODESTATUS_FAILURE;
        // An immune target is kept while all others in question are immune too, and given up as
        // soon as one that can be hurt is there.
        if (isImmune(*enemy) && nearest(false)) return NODESTATUS_FAILURE;  // whoever shields it comes first
        say("shouldAttack");
        return NODESTATUS_RUNNING;
    }

 private:
    static bool isImmune(const GeneralGameObject& enemy) { return enemy.getFlag("damageImmune"); }
    // Nearest means along x alone; a difference in depth does not count.
    const GeneralGameObject* nearest(bool immune) const {
        Best<GeneralGameObject> best;
        for (const auto& enemy : enemiesOf(*avatar))
            if (behind(*enemy) <= halfReach() && isImmune(*enemy) == immune)
                best.offer(enemy, std::abs(enemy->getGamePosition().x - x()));
        return best.object;
    }
};

// The last resort: it raises no flag and never finishes, so the executing tree falls through to
// its plain walk to the destination. With the right end at 3000 and ground from 100 to 500 she
// heads for 2100 and 300.
class SearchMovableCenter : public AvatarAction {
    using AvatarAction::AvatarAction;
    NodeStatus onExecute(float) override {  // a wall may open meanwhile
        constexpr float fromTheRight = 900;
        blackBoard->setData("destX", scene().getMovableRightUpPoint(x()).x - fromTheRight);
        blackBoard->setData("destZ", (scene().getGroudDown() + scene().getGroudUp()) / 2);
        return NODESTATUS_RUNNING;
    }
};

Ref<BeTreeNode> raising(const char* flag) { return node<AssignAction>(flag, true); }

}  // namespace

}  // namespace qd::bt

namespace qd {

namespace {

struct AvatarDead : AvatarCondition {
    using AvatarCondition::AvatarCondition;
    bool check() override { return avatar->getAvatarState() == AVATARSTATE_DEATH; }
};

struct AvatarStunned : AvatarCondition {
    using AvatarCondition::AvatarCondition;
    bool check() override { return avatar->isStun(); }
};

struct CurrentGameInstanceFinish : AvatarCondition {
    using AvatarCondition::AvatarCondition;
    // An avatar without an instance has finished nothing, and only a won one counts.
    bool check() override {
        const GameInstance* instance = instanceOf(*avatar);
        return instance && instance->getState() == INSTANCE_WON;
    }
};

struct HpUnderPercent : AvatarCondition {
    HpUnderPercent(GameAvatar* avatar, float percent) : AvatarCondition(avatar), percent(percent) {}
    // Strictly below: at exactly the given share no healing is sought.
    bool check() override { return avatar->getHpPercent() < percent; }

    const float percent;
};

struct ExistEnemyPre : AvatarCondition {
    using AvatarCondition::AvatarCondition;
    // Asks only whether there are enemies at all. The search after it may still fail, because it
    // also looks at how far behind they are.
    bool check() override { return !enemiesOf(*avatar).empty(); }
};

// The next wall is far away, so the way to it has been opened.
struct CurrentSectionFinish : AvatarCondition {
    using AvatarCondition::AvatarCondition;
    bool check() override {
        constexpr float sight = 1600;
        const float x = avatar->getGamePosition().x;
        const GameSection* wall = avatar->getScene()->getNextGameSectionByX(x, true);
        // From x = 1000 a wall at 2700 is far enough, since 1100 is more than 1000; one at 2500 is
        // not. Without a next wall the answer is no.
        return wall && wall->getLeft() - sight > x;
    }
};

struct Flag {
    const char* label;
    const char* key;
};

// Both resetData and dump go through this table. A flag raised in the tree but missing here would
// never be lowered again.
constexpr Flag flags[] = {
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

}  // namespace

void AvatarDecisionAI::init() {
    using namespace bt;
    BeTree::init();
    initBlackBoard();
    // The first child that does not fail wins, so the order is the priority: death, stun and the
    // won instance come before buffs, healing, enemies and walking on. After the two seconds of
    // waiting, always keeps raising the drop box flag, which each tick lowers.
    root = firstOf({
        when(node<AvatarDead>(avatar), inTurn({raising("dead")})),
        inTurn({node<AvatarStunned>(avatar), raising("shouldStun")}),
        when(node<CurrentGameInstanceFinish>(avatar),
             inTurn({node<WaitAction>(2.f), always(raising("shouldOpenDropBox"))})),
        node<SearchForBuffDropItem>(avatar),
        when(node<HpUnderPercent>(avatar, 0.8f),
             firstOf({node<SearchForNearbyHealItem>(avatar), node<SearchForNearbyTrash>(avatar)})),
        inTurn({node<ExistEnemyPre>(avatar), node<SetMostNearbyEnemyForTarget>(avatar)}),
        when(node<CurrentSectionFinish>(avatar),
             firstOf({node<SearchFarLeftDropItem>(avatar), raising("shouldForward")})),
        node<SearchMovableCenter>(avatar),
    });
}

void AvatarDecisionAI::initBlackBoard() {
    resetData();
    // The types matter: ids are read back as long values and places as floats. An id of 0 stands
    // for no target yet.
    for (const char* id : {"targetId", "targetDropItemId"}) blackBoard->setData(id, Id{0});
    for (const char* place : {"destX", "destZ"}) blackBoard->setData(place, 0.f);
    blackBoard->setData("downAnimation", "");
}

// Touches only the flags. Targets, destinations and the playing animation must outlast the tick,
// because the searches write them once and then rely on them.
void AvatarDecisionAI::resetData() {
    for (const Flag& flag : flags) blackBoard->setData(flag.key, false);
    blackBoard->setData("shouldMoveCenter", true);
}

void AvatarDecisionAI::dump() {
    DebugLog("dump:");
    for (const Flag& flag : flags) DebugLog("%s:%d", flag.label, blackBoard->getData(flag.key).getBoolValue());
    DebugLog("SHOULD_MOVE_CENTER:%d", blackBoard->getData("shouldMoveCenter").getBoolValue());
}

}  // namespace qd
