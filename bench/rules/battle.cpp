// What a battle costs. Limits: a frame with 40 monsters and 200 bullets under 0.5 ms, ten times
// the monsters at most twelve times as much, a stage of two minutes in under a second.
#include <benchmark/benchmark.h>

#include "headless_director/PracticeGround.h"
#include "world/GameAvatar.h"
#include "world/GameBullet.h"
#include "world/GameInstance.h"
#include "world/GameMonster.h"
#include "world/GameScene.h"
#include "world/GameWeapon.h"
#include "world/GameWorld.h"

using namespace qd;

namespace {

PracticeGround& ground() {
    static PracticeGround one({SOURCE_DIR "/content"});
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
    GameAvatar& avatar = *ground().avatar();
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

void frame(benchmark::State& state) {
    ground().recruit({.level = 30, .star = 3, .partners = {1, 2, 3, 4}});
    ground().start(909);
    GameScene& scene = *ground().director->getInstance()->getCurrentScene();
    ground().director->step(1000);
    spawn(scene, int(state.range(0)));
    shoot(scene, 200);
    for (auto _ : state) ground().director->step(16);
    ground().finish();
}
BENCHMARK(frame)
    ->Name("frame, 4 partners, 200 bullets, monsters")
    ->Arg(40)
    ->Arg(400)
    ->Unit(benchmark::kMillisecond)
    ->Iterations(500);

void stage(benchmark::State& state) {
    double played = 0;
    uint32_t seed = 0;
    for (auto _ : state) {
        ground().seed(++seed);
        ground().recruit({.level = 30, .star = 3});
        ground().start(307);
        ground().fightAlone();
        ground().play(600);
        played += ground().director->getInstance()->getPassTime() / 1000.0;
        ground().finish();
    }
    state.counters["seconds played"] = benchmark::Counter(played / state.iterations());
}
BENCHMARK(stage)->Name("a whole stage")->Unit(benchmark::kMillisecond);

}  // namespace
