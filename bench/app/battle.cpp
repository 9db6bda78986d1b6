// The battle scene: a crowded frame, the loading of a stage, and what a hundred stages leave behind.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <deque>

#include "../rounds.h"
#include "Classes/Scene/Battle/BattleFieldScene.h"
#include "app/AppDelegate.h"
#include "app/Surroundings.h"
#include "app/workshop/ManualFrames.h"
#include "app/workshop/PracticeBattle.h"
#include "app/workshop/moves/TestStreet.h"
#include "app/workshop/moves/move_show.h"
#include "drawn.h"
#include "engine/drawing/canvas.h"
#include "engine/widgets/tree.h"
#include "guide/GuideBlock.h"
#include "guide/GuideSystemManager.h"
#include "rules/fighting/shots.h"
#include "world/GameWorld.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/GameBullet.h"
#include "world/instance/GameScene.h"
#include "world/monster/GameMonster.h"

namespace {

struct OnStage {
    Surroundings surroundings{{}, Surroundings::Guest::nobody};
    ManualFrames frames;
    AppDelegate game;
    std::optional<PracticeBattle> battle;

    explicit OnStage(Surface surface = Surface::offscreen) {
        setLogSink([](const char*) {});
        Canvas::get().onlyForPictures = true;
        Director::get().setSurface(surface);
        game.onLaunch();
    }
    ~OnStage() { leave(); }

    void load(uint32_t stage, bool automatic, int level = 0) {
        battle.emplace().begin({stage, {.level = level, .partners = {1, 2}}, 1, automatic});
        frames.passUntil([] { return BattleField::running && BattleField::running->views().avatarView(); });
    }
    void leave() {
        Director::get().replaceScene(make<Scene>());
        frames.frame();
        battle.reset();
    }
};

// The guide as it is after the first evening: all further lessons wait for their stage.
struct WaitingLessons {
    GuideSystemManager& guide = *GuideSystemManager::getInstance();
    explicit WaitingLessons(bool wanted) {
        if (!wanted) return;
        for (const int begun : {1, 2, 5}) guide.initProcess(begun, 2, 0, true);
        guide.loadTemplate();
        guide.run();
    }
    ~WaitingLessons() { guide.clear(); }
};

// So many fighters who can't fall and walk on the spot, and the hero's bullets kept at 200.
void crowdedFrame(benchmark::State& state) {
    constexpr size_t bullets = 200;
    OnStage stage;
    const WaitingLessons lessons(state.range(1) != 0);
    stage.load(102, false, 40);
    stage.frames.pass(3);
    BattleFieldScene& field = *BattleFieldScene::getRuningInstance();
    qd::GameScene& scene = *field.getCurrentGameScene();
    qd::GameAvatar& hero = *field.getGameAvatar();
    scene.pauseSections();
    field.hands().onStartShot();
    for (int i = 0; i < state.range(0); ++i) {
        const qd::MonsterSequence row{.monsterTmplId = i % 2 ? 1u : 3u, .amount = 1, .emergeMode = "normal"};
        const qd::Point2D at{1350.f + i * 97 % 420, 120.f + i * 131 % 780};
        scene.getGameSectionByTmplId(1)
            ->spawnMonster(qd::GameWorld::getInstance()->newId(qd::ObjectKind::Monster), row, at, 0, "", 1e6f)
            ->setSpeed(0);
    }
    Batch batch;
    int calls = 0;
    size_t flying = 0;
    const auto frame = [&] {
        hero.resetHp(false);
        flying = scene.getGameBulletList().size();
        for (size_t shots = 0; flying + shots < bullets && shots < 20; ++shots) qd::makeShot(*hero.getCurrentWeapon());
        stage.frames.frame();
        NodeTree::collect(*Director::get().getRunningScene(), batch);
        calls = batch.getCallCount();
        batch.clear();
    };
    for (int warming = 0; warming < rounds(90); ++warming) frame();
    for (auto _ : state) frame();
    state.counters["fighters"] = static_cast<double>(scene.getBattleObjectList().size());
    state.counters["bullets"] = static_cast<double>(flying);
    state.counters["draw_calls"] = calls;
    state.counters["lessons"] = static_cast<double>(lessons.guide.getRunningBlocks().size());
    state.counters["limit_ms"] = state.range(0) == 40 ? 2 : 24;
}
BENCHMARK(crowdedFrame)
    ->ArgNames({"fighters", "guide"})
    ->ArgsProduct({{40, 400}, {0, 1}})
    ->Iterations(rounds(300))
    ->Unit(benchmark::kMillisecond);

void drawTheLastBoss(benchmark::State& state) {
    OnStage stage;
    stage.load(308, true);
    stage.frames.pass(30);
    drawFrames(state, stage.frames);
}
BENCHMARK(drawTheLastBoss)->Iterations(rounds(600))->MeasureProcessCPUTime()->Unit(benchmark::kMillisecond);

void loadAStage(benchmark::State& state) {
    OnStage stage;
    for (auto _ : state) {
        stage.load(108, false);
        state.PauseTiming();
        stage.leave();
        state.ResumeTiming();
    }
    state.counters["limit_ms"] = 1000;
}
BENCHMARK(loadAStage)->Iterations(rounds(5))->UseRealTime()->Unit(benchmark::kMillisecond);

// Without a surface: a driver that draws in software keeps the pictures in the heap too, and makes their smaller copies
// when it first draws them, megabytes at a time.
double heapKilobytes() { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd) / 1000; }

void hundredStages(benchmark::State& state) {
    OnStage stage(Surface::none);
    uint32_t next = 0;
    const auto playAWhile = [&] {
        stage.load(101 + next++ % 8, true);
        stage.frames.pass(15);
        stage.leave();
    };
    for (int warming = 0; warming < rounds(32); ++warming) playAWhile();
    stage.load(101, false);
    stage.leave();
    const double before = heapKilobytes();
    for (auto _ : state) playAWhile();
    stage.load(101, false);
    stage.leave();
    state.counters["heap_kB"] = before;
    state.counters["grown_kB"] = heapKilobytes() - before;
}
BENCHMARK(hundredStages)->Iterations(rounds(100))->Unit(benchmark::kMillisecond);

double processorMs() {
    timespec now{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return now.tv_sec * 1e3 + now.tv_nsec / 1e6;
}

// A whole fight; what counts is the mean frame of its busiest second. At the big gun the fire key stays down.
void busiestSecond(benchmark::State& state) {
    constexpr size_t second = 60;
    const auto stageId = static_cast<uint32_t>(state.range(0));
    const bool isGun = stageId == 902 || stageId == 910;
    OnStage stage;
    double busiest = 0;
    double longest = 0;
    double longestAt = 0;  // seconds
    for (auto _ : state) {
        stage.load(stageId, !isGun);
        stage.frames.pass(2);  // the curtain rises
        if (isGun) Input::get().key(keyFire, true);
        Batch batch;
        std::deque<double> frames;
        double sum = 0;
        for (int i = 0; i < 200 * 60 && !stage.battle->outcome().decided; ++i) {
            const double from = processorMs();
            stage.frames.frame();
            NodeTree::collect(*Director::get().getRunningScene(), batch);
            batch.clear();
            frames.push_back(processorMs() - from);
            sum += frames.back();
            if (frames.back() > longest) {
                longest = frames.back();
                longestAt = i / 60.0;
            }
            if (frames.size() <= second) continue;
            sum -= frames.front();
            frames.pop_front();
            busiest = std::max(busiest, sum / second);
        }
        Input::get().key(keyFire, false);
        stage.leave();
    }
    state.counters["busiest_ms"] = busiest;
    state.counters["longest_ms"] = longest;
    state.counters["longest_at_s"] = longestAt;
    state.counters["limit_ms"] = 2;
}
BENCHMARK(busiestSecond)
    ->ArgName("stage")
    ->Arg(308)  // the last boss
    ->Arg(902)
    ->Arg(903)
    ->Arg(904)
    ->Arg(907)
    ->Arg(908)
    ->Arg(909)
    ->Arg(910)
    ->Arg(911)
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

// All moves of everybody, round after round. What the first rounds load stays.
void everyMoveAgain(benchmark::State& state) {
    OnStage stage(Surface::none);
    TestStreet street(stage.frames);
    street.meet({});
    const auto moves = everyMove();
    const auto playAll = [&] {
        for (const auto& move : moves) {
            if (street.prepare(move) && street.provoke(move.spell)) street.within(8, [&] { return street.isQuiet(); });
        }
        street.leave();
    };
    for (int warming = 0; warming < rounds(3); ++warming) playAll();
    const double before = heapKilobytes();
    for (auto _ : state) playAll();
    state.counters["moves"] = static_cast<double>(moves.size());
    state.counters["heap_kB"] = before;
    state.counters["grown_kB"] = heapKilobytes() - before;
}
BENCHMARK(everyMoveAgain)->Iterations(rounds(10))->Unit(benchmark::kSecond);

}  // namespace
