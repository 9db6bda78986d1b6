// What a battle costs, each figure beside its limit.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "../rounds.h"
#include "base/log.h"
#include "headless_director/HeadlessWorld.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameWeapon.h"
#include "world/combat/GameBullet.h"
#include "world/instance/GameInstance.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

using namespace qd;

namespace {

HeadlessWorld& headless() {
    base::setLogSink([](const char*) {});
    static HeadlessWorld one({SOURCE_DIR "/content"});
    return one;
}

void spawn(GameScene& scene, int count) {
    GameSection& section = *scene.getGameSectionList().front();
    for (int i = 0; i < count; ++i) {
        MonsterSequence row;
        row.monsterTmplId = 1;
        GameMonster* monster = section.spawnMonster(GameWorld::getInstance()->newId(ObjectKind::Monster), row,
                                                    {900.f + i * 7 % 800, 100.f + i * 37 % 500}, 0, "", 1e6f);
        monster->initAI();
    }
}

// Slow and far from everyone, so that they fly on.
void shoot(GameScene& scene, int count) {
    GameAvatar& avatar = *headless().avatar();
    for (int i = 0; i < count; ++i) {
        const auto bullet = GameWorld::getInstance()->createGameBullet(
            GameWorld::getInstance()->newId(ObjectKind::Bullet), avatar.getCurrentWeapon(), nullptr);
        bullet->setShooter(&avatar);
        bullet->setOrientation(1);
        bullet->camp = avatar.camp;
        bullet->setScene(&scene);
        bullet->setOriginalGamePosition({2000.f + i, 400, 500});
        bullet->setBoxSize({40, 20, 40});
        bullet->setConfig(1e9f, true, 0);
        bullet->setVelocity({0.1f, 0});
        bullet->active = true;
        scene.addGameBullet(bullet);
    }
}

// Limits: under 0.5 ms with 40 monsters; ten times as many cost at most twelve times as much.
void frame(benchmark::State& state) {
    headless().recruit({.level = 30, .star = 3, .partners = {1, 2, 3, 4}});
    headless().start(909);
    GameScene& scene = *headless().director->getInstance()->getCurrentScene();
    headless().director->step(1000);
    spawn(scene, int(state.range(0)));
    shoot(scene, 200);
    for (auto _ : state) {
        headless().avatar()->resetHp(false);  // or the fight would soon be over
        headless().director->step(16);
    }
    state.counters["bullets left"] = double(scene.getGameBulletList().size());
    state.counters["monsters left"] = double(scene.getGameMonsterList().size());
    headless().finish();
}
BENCHMARK(frame)
    ->Name("frame, 4 partners, 200 bullets, monsters")
    ->Arg(40)
    ->Arg(400)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(rounds(500));

// Seconds of the game.
double play(uint32_t stage, uint32_t seed) {
    headless().seed(seed);
    headless().start(stage);
    headless().fightAlone();
    headless().play(600);
    const double played = headless().director->getInstance()->getPassTime() / 1000.0;
    headless().finish();
    return played;
}

// Limit: two minutes of the game in under a second.
void stage(benchmark::State& state) {
    double played = 0;
    uint32_t seed = 0;
    headless().recruit({.level = 8, .star = 2, .partners = {1, 2, 3, 4}});
    for (auto _ : state) played += play(108, ++seed);
    state.counters["seconds played"] = played / state.iterations();
    state.counters["for two minutes"] = {played / 120, benchmark::Counter::kIsRate | benchmark::Counter::kInvert};
}
BENCHMARK(stage)->Name("a whole stage")->Unit(benchmark::kMillisecond);

// Limit: no growth. One account plays them all; some battles go first, to fill the pools and caches that stay.
void memory(benchmark::State& state) {
    headless().recruit({.level = 12, .star = 2, .partners = {1, 2}});
    const auto round = [&](uint32_t battles) {
        for (uint32_t seed = 1; seed <= battles; ++seed) play(101 + seed % 8, seed);
        return double(mallinfo2().uordblks);
    };
    const double before = round(rounds(40));
    double after = 0;
    for (auto _ : state) after = round(rounds(1000));
    state.counters["bytes more"] = after - before;
    state.counters["bytes before"] = before;
}
BENCHMARK(memory)->Name("memory after a thousand battles")->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
