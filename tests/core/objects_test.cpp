/*
 * Covers game objects from their ids through their owner, the GameObjectManager, to the events
 * they send each other, and then the log, the platform start and the memory counts. Objects are
 * counted by reference: a Ref or the manager keeps one alive, and Thing counts how many are left.
 * Listeners are kept by the watching object under a target and an event name. The log's sink and
 * level belong to the whole process, so tests catch lines with Lines and put the level back to 0.
 */
#include <gmock/gmock.h>

#include "core/GameObjectManager.h"
#include "core/Platform.h"
#include "core/log.h"
#include "core/memory_status.h"
#include "lines.h"

namespace qd {
namespace {

using testing::ElementsAre;
using testing::EndsWith;

// A bare object with a replaceable clean-up step. It gets an event container because the tests let
// it emit and watch events.
class Thing : public GameObject {
 public:
    explicit Thing(Id id) : GameObject(id) { setEventContainer(std::make_unique<GameEventContainer>()); }
    ~Thing() override { --alive; }
    void onClean() override { clean(); }

    std::function<void()> clean = [] {};
    // Raised in makeThing, not in the constructor, but lowered in the destructor, so a Thing made
    // any other way would upset the count.
    static inline int alive = 0;
};

Ref<Thing> makeThing(uint8_t kind, uint64_t sequence) {
    ++Thing::alive;
    // adopt takes over the reference a new object starts with and adds none, so the count is 1
    // when this returns.
    return Ref<Thing>::adopt(new Thing(GameObject::buildGameObjectId(kind, 3, sequence)));
}

struct Hit {
    Id target;
    int damage;
};
constexpr Ev<Hit> MonsterHit{"MonsterHit"};
constexpr Ev<None> BattleOver{"BattleOver"};

// An id holds the kind in its top 8 bits, then 16 bits for the middle number and 40 for the
// sequence. 0xC800030000000011 splits into 0xC8, 0x0003 and 0x11, which reads GameAvatar-3-17. A
// sequence of 2^40 + 5 loses its upper bit and becomes 5.
TEST(GameObjectId, TextForm) {
    struct Case {
        Id id;
        const char* text;
    };
    for (const auto& [id, text] : {
             Case{0xC800030000000011, "GameAvatar-3-17"},
             Case{GameObject::buildGameObjectId(ObjectKind::Item, 65535, 1), "GameItem-65535-1"},
             Case{GameObject::buildGameObjectId(ObjectKind::Monster, 1, (1ull << 40) + 5), "GameMonster-1-5"},
             Case{0, ""},
         }) {
        EXPECT_EQ(GameObject::getStringId(id), text);
        EXPECT_EQ(GameObject::getObjectId(text), id);
    }
    // A kind without a name has no text form. The other way round, an unknown name becomes kind 0
    // with its numbers kept, and missing numbers become 0.
    EXPECT_EQ(GameObject::getStringId(GameObject::buildGameObjectId(ObjectKind::ClimbTower, 1, 1)), "");
    EXPECT_EQ(GameObject::getObjectId("Nothing-1-2"), GameObject::buildGameObjectId(0, 1, 2));
    EXPECT_EQ(GameObject::getObjectId("GameItem"), GameObject::buildGameObjectId(ObjectKind::Item, 0, 0));
}

TEST(GameObjectManager, HoldsOneReference) {
    auto* manager = GameObjectManager::getInstance();
    auto item = makeThing(ObjectKind::Item, 1);
    const Id id = item->getId();
    EXPECT_TRUE(manager->addGameObject(item));
    EXPECT_FALSE(manager->addGameObject(item));
    EXPECT_FALSE(manager->addGameObject(nullptr));
    // One reference is held here and one by the manager. The refused second add must not have
    // taken another.
    EXPECT_EQ(item->refCount(), 2);
    EXPECT_STREQ(item->getObjectTypeString(), "GameItem");
    // From here on the manager alone keeps the object alive, so removing it below destroys it.
    item = nullptr;

    EXPECT_EQ(findObject<Thing>(id)->getId(), id);
    EXPECT_EQ(manager->getGameObjectsByType(ObjectKind::Item).size(), 1u);
    EXPECT_TRUE(manager->removeGameObject(id));
    EXPECT_FALSE(manager->removeGameObject(id));
    EXPECT_FALSE(findObject<Thing>(id));
    EXPECT_EQ(Thing::alive, 0);
}

TEST(GameObjectManager, EveryObjectIsCleanedWhileTheOthersAreThere) {
    auto* manager = GameObjectManager::getInstance();
    std::vector<Id> ids;
    int cleaned = 0;
    for (uint64_t i = 1; i <= 3; ++i) {
        auto thing = makeThing(ObjectKind::Effect, i);
        ids.push_back(thing->getId());
        // Runs only once all three objects have been added, so ids is complete by then, although
        // it is still being filled here.
        thing->clean = [&] {
            ++cleaned;
            // Removes the first object from within the clean-up, its own included. That must
            // neither skip a clean-up nor run one twice, which the count of 3 shows. The other two
            // must still be found even after their own turn, so objects may go only after all have
            // been cleaned.
            manager->removeGameObject(ids[0]);
            EXPECT_TRUE(findObject<Thing>(ids[1]));
            EXPECT_TRUE(findObject<Thing>(ids[2]));
        };
        manager->addGameObject(thing);
    }
    manager->removeAllGameObject();
    EXPECT_EQ(cleaned, 3);
    EXPECT_EQ(Thing::alive, 0);
    EXPECT_TRUE(manager->getGameObjectList([](GameObject*) { return true; }).empty());
}

TEST(Events, AreGlobalByNameAndTyped) {
    const auto watcher = makeThing(ObjectKind::Avatar, 1);
    const auto b = makeThing(ObjectKind::Monster, 1);
    const auto c = makeThing(ObjectKind::Monster, 2);
    int damage = 0, over = 0;
    const auto count = [&](Hit& hit) { damage += hit.damage; };
    watcher->watchTarget(b, MonsterHit, [&](Hit&) { FAIL() << "was replaced"; });
    // Watching the same target and name again replaces the listener, so the one that fails must
    // never run.
    watcher->watchTarget(b, MonsterHit, count);
    watcher->watchTarget(c, MonsterHit, count);
    watcher->watchTarget(b, BattleOver, [&] {
        ++over;
        // A listener may end its own watch while it is being called; the second BattleOver then
        // finds nobody.
        watcher->unwatchTarget(b, BattleOver);
    });

    // The emitter doesn't matter here. The watcher has one listener for b and one for c under this
    // name, and both get the 5, which makes 10.
    emit(*c, MonsterHit, {c->getId(), 5});
    EXPECT_EQ(damage, 10) << "one call for each target watched, whoever emits";
    emit(*b, BattleOver);
    emit(*b, BattleOver);
    EXPECT_EQ(over, 1);

    watcher->unwatchTarget(b, MonsterHit);
    emit(*b, MonsterHit, {b->getId(), 5});
    // The listener for c remains and hears what b emits, so 5 more are added.
    EXPECT_EQ(damage, 15);

    const Lines lines;
    int number = 7;
    // Same name, but another payload type. The listener expects a Hit, so it is passed over with a
    // line in the log instead of being handed an int.
    emit(*b, Ev<int>{"MonsterHit"}, number);
    EXPECT_EQ(damage, 15);
    EXPECT_THAT(lines.all, ElementsAre(EndsWith("event MonsterHit: other payload type, listener skipped")));
}

TEST(Events, OfOneObjectAreHeardAloneByWhoWatchesOnlyThat) {
    const auto watcher = makeThing(ObjectKind::Avatar, 1);
    const auto b = makeThing(ObjectKind::Monster, 1);
    const auto c = makeThing(ObjectKind::Monster, 2);
    int damage = 0;
    // The amounts 1, 10, 100 and 1000 differ in their digits, so the sum tells which events got
    // through. Only the one emitted by b itself may count. Naming b in the payload is not enough,
    // nor is raising the event without an emitter.
    watcher->watchOnly(b, MonsterHit, [&](Hit& hit) {
        damage += hit.damage;
        if (hit.damage == 1) emit(*c, MonsterHit, {b->getId(), 10});  // within its own event, and about it
    });
    emit(*c, MonsterHit, {b->getId(), 100});
    emit(*b, MonsterHit, {c->getId(), 1});
    ::raise(MonsterHit, {b->getId(), 1000});
    EXPECT_EQ(damage, 1);
}

TEST(Events, AreBookedBeforeScreensShowThem) {
    std::string heard;
    base::Listeners screen;
    // Registered before the account's listener, yet it has to be called after it. A screen can
    // therefore read what the account has already booked.
    screen.on<Hit>(MonsterHit.name, [&](Hit*) { heard += "screen "; });
    const auto account = makeThing(ObjectKind::Account, 1);
    account->watchTarget(account, MonsterHit, [&] { heard += "account "; });
    ::raise(MonsterHit, {1, 1});
    EXPECT_EQ(heard, "account screen ");
}

TEST(Events, AreKeptByTargetAndName) {
    const auto monster = makeThing(ObjectKind::Monster, 1);
    GameEventWatcher watcher;
    // The third name repeats the first and replaces its listener, so two remain.
    for (const char* name : {"MonsterHit", "BattleOver", "MonsterHit"})
        watcher.watchTarget(monster, name, [](GameEvent*) {});
    ASSERT_TRUE(watcher.getListeners(monster->getId()));
    EXPECT_EQ(watcher.getListeners(monster->getId())->size(), 2u);
    for (const char* name : {"MonsterHit", "BattleOver"}) watcher.unwatchTarget(monster, name);
    // With its last listener gone, the target's entry goes too, and the result is null rather than
    // an empty list.
    EXPECT_FALSE(watcher.getListeners(monster->getId()));
}

TEST(Events, EndWithTheWatcherEvenWhenTheTargetWentFirst) {
    auto watcher = makeThing(ObjectKind::Avatar, 1);
    auto target = makeThing(ObjectKind::Monster, 1);
    const auto other = makeThing(ObjectKind::Monster, 2);
    int heard = 0;
    watcher->watchTarget(target, MonsterHit, [&] { ++heard; });
    target = nullptr;
    // Giving up the target doesn't end the watch, so the event is still heard from another object.
    // Only the end of the watcher stops it.
    emit(*other, MonsterHit);
    watcher = nullptr;
    emit(*other, MonsterHit);
    EXPECT_EQ(heard, 1);
}

TEST(Log, LevelsAndLineForm) {
    const Lines lines;
    // A higher level lets more through: 2 shows debug lines but not trace, and -1 shows fatal
    // lines but not errors.
    SetLoggingLevel(2);
    TraceLog("trace");
    DebugLog("debug %d", 5);
    SetLoggingLevel(-1);
    ErrorLog("error");
    FatalLog("fatal");
    SetLoggingLevel(0);
    EXPECT_THAT(lines.all, ElementsAre(testing::MatchesRegex("\\[DEBUG\\]\\[....-..-.. ..:..:..\\....\\] debug 5"),
                                       EndsWith("] fatal")));
    ErrorLog("%s", std::string(10000, 'x').c_str());
    // A long line is cut, and the 8191 characters include the level and time in front.
    EXPECT_EQ(lines.all.back().size(), 8191u);
}

TEST(Platform, StartsOnce) {
    int worlds = 0;
    const Lines lines;
    // Only the first call runs the function, so this counts on nothing else in the process having
    // started the platform before. Starting also leaves debug lines on and trace lines off.
    for (int i = 0; i < 2; ++i) EnginePlatform::initializeInstance(0, [&](unsigned) { ++worlds; });
    EXPECT_EQ(worlds, 1);
    DebugLog("heard");
    TraceLog("not heard");
    EXPECT_THAT(lines.all, ElementsAre(EndsWith("] heard")));
    SetLoggingLevel(0);
}

TEST(MemoryStatus, CountsByName) {
    const Ref<Thing> things[] = {makeThing(ObjectKind::Monster, 1), makeThing(ObjectKind::Avatar, 1),
                                 makeThing(ObjectKind::Avatar, 2)};
    for (const auto& thing : things) MemoryStatus::getInstance()->addGameObject(thing);
    int address = 0;
    // The same address under the same name counts once, however often it is added.
    for (int i = 0; i < 2; ++i) GeneralMemoryChecker::getInstance()->addChecking("view", &address);

    SetLoggingLevel(2);
    const Lines lines;
    MemoryStatus::getInstance()->dumpStatus();
    GeneralMemoryChecker::getInstance()->dumpStatus();
    SetLoggingLevel(0);
    // Each dump is a single log entry with line breaks inside. The names come sorted, since the
    // monster was added first but is listed last.
    EXPECT_THAT(lines.all, ElementsAre(EndsWith("Dumping GameObject memory status:\nGameAvatar: 2\nGameMonster: 1\n"),
                                       EndsWith("Dumping general memory status:\nview: 1\n")));
}

}  // namespace
}  // namespace qd
