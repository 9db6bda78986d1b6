#include <benchmark/benchmark.h>

#include "base/clock.h"
#include "core/AvatarData.h"
#include "core/GameObjectManager.h"
#include "core/MessageScheduler.h"
#include "core/VariableContainer.h"

namespace qd {
namespace {

// Limit: 10 ns.
void readAttribute(benchmark::State& state) {
    RecordOf<AvatarData> data;
    for (auto _ : state) benchmark::DoNotOptimize(data->hpMax->value());
}
BENCHMARK(readAttribute);

// Limit: 10 ns. The way when only the text of the name is known, resolved once.
void readAttributeByResolvedName(benchmark::State& state) {
    RecordOf<AvatarData> data;
    const auto* accessor = GetAvatarDataAccessor();
    const int index = accessor->indexOf("physicalDamageBeAddPercent");
    for (auto _ : state) benchmark::DoNotOptimize(attributeNumber(accessor->get(data, index)));
}
BENCHMARK(readAttributeByResolvedName);

void readAttributeByName(benchmark::State& state) {
    RecordOf<AvatarData> data;
    for (auto _ : state) benchmark::DoNotOptimize(attributeNumber(data.get("physicalDamageBeAddPercent")));
}
BENCHMARK(readAttributeByName);

void setVariable(benchmark::State& state) {
    VariableContainer variables;
    for (auto _ : state) variables.setVariable("ratio", 0.5);
}
BENCHMARK(setVariable);

struct Thing : GameObject {
    explicit Thing(Id id) : GameObject(id) { setEventContainer(std::make_unique<GameEventContainer>()); }
};

void findObjectById(benchmark::State& state) {
    auto* manager = GameObjectManager::getInstance();
    for (int i = 1; i <= 1000; ++i)
        manager->addGameObject(Ref<Thing>::adopt(new Thing(GameObject::buildGameObjectId(ObjectKind::Monster, 1, i))));
    const Id id = GameObject::buildGameObjectId(ObjectKind::Monster, 1, 500);
    for (auto _ : state) benchmark::DoNotOptimize(findObject<Thing>(id).get());
    manager->removeAllGameObject();
}
BENCHMARK(findObjectById);

constexpr Ev<Id> MonsterDie{"MonsterDie"};

void emitToOneListener(benchmark::State& state) {
    Thing thing(1);
    int heard = 0;
    thing.watchTarget(&thing, MonsterDie, [&](Id&) { ++heard; });
    for (auto _ : state) emit(thing, MonsterDie, thing.getId());
}
BENCHMARK(emitToOneListener);

// Limit: a million in a second, growing as n log n.
void queueAndDeliver(benchmark::State& state) {
    struct Deliverer : GameMessageDeliverer {
        int64_t count = 0;
        void deliver(GameMessage*) override { ++count; }
    };
    const auto message = HeartbeatMessage::create(0, 0);
    base::ManualClock clock;
    base::Clock::set(&clock);
    for (auto _ : state) {
        MessageScheduler scheduler(std::make_unique<Deliverer>());
        base::Random delay;
        for (int64_t i = 0; i < state.range(0); ++i) scheduler.sendMessage(message, delay.next() % 100'000);
        clock.advance(101);
        scheduler.dispatch();
    }
    base::Clock::set(nullptr);
    state.SetComplexityN(state.range(0));
}
BENCHMARK(queueAndDeliver)
    ->RangeMultiplier(10)
    ->Range(1000, 1'000'000)
    ->Unit(benchmark::kMillisecond)
    ->Complexity(benchmark::oNLogN);

}  // namespace
}  // namespace qd
