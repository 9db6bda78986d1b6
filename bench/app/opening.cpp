// Screens opened from the town, with the sample account.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>

#include "Classes/Scene/LoadingSence.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/Screen.h"
#include "app/AppDelegate.h"
#include "app/Surroundings.h"
#include "app/workshop/Tour.h"
#include "app/workshop/samples/sample_account.h"
#include "engine/drawing/canvas.h"
#include "world/GameWorld.h"

namespace {

const std::vector<std::string> someScreens = {"AccountLvlupUI", "DescriptionUI", "GetRewardUI", "NameChangeUI",
                                              "PromptUI",       "StatisticsUI",  "NotBuiltUI"};

// The town with one screen open, so that the pictures of closed screens stay loaded.
struct InTown {
    Surroundings surroundings{{}, Surroundings::Guest::veteran};
    ManualFrames frames;
    AppDelegate game;
    MainSceneUIManager& screens = *MainSceneUIManager::getInstance();

    bool arrive() {
        setLogSink([](const char*) {});
        game.localPort = surroundings.getPort();
        Canvas::get().onlyForPictures = true;
        Director::get().setSurface(Surface::offscreen);
        if (!game.onLaunch() || !logInSampleAccount(frames)) return false;
        LoadingSence::enterMainScene(qd::GameWorld::getInstance()->accountId);
        if (!Tour(frames, "").play("wait MainScene\npass 3")) return false;
        showScreen("BeneathUI");
        return true;
    }

    ~InTown() {
        screens.hideAll();
        Director::get().replaceScene(make<Scene>());
        frames.pass(0.1f);
        qd::GameWorld::getInstance()->removeAllGameObject();
    }

    void open(const std::string& name) {
        showScreen(name);
        frames.frame();
    }
    void close() {
        screens.hideOutermostLayer();
        frames.frame();
    }
};

int countNodes(const Node& node) {
    int count = 1;
    for (const auto& child : node.getChildren()) count += countNodes(*child);
    return count;
}

// From the request to the end of the frame that has it on the stage; the drawing is the graphics card's.
void openTheLargestScreen(benchmark::State& state) {
    InTown town;
    if (!town.arrive()) return state.SkipWithError("no town");
    std::pair<int, std::string> largest;
    for (const auto& [name, layout] : classToResourcePath) {
        const KLWidget* screen = town.screens.getNode(name);
        if (screen) largest = std::max(largest, {countNodes(*screen), name});
    }
    town.open(largest.second);
    town.close();
    for (auto _ : state) {
        town.open(largest.second);
        state.PauseTiming();
        town.close();
        state.ResumeTiming();
    }
    state.SetLabel(largest.second);
    state.counters["nodes"] = largest.first;
    state.counters["limit_ms"] = 16;
}
BENCHMARK(openTheLargestScreen)->Iterations(200)->Unit(benchmark::kMillisecond);

double heapInUse() {
    const auto heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd);
}

void openAndCloseTenThousandScreens(benchmark::State& state) {
    InTown town;
    if (!town.arrive()) return state.SkipWithError("no town");
    size_t next = 0;
    const auto openAndClose = [&] {
        town.open(someScreens[next++ % someScreens.size()]);
        town.close();
    };
    for (int warming = 0; warming < 1000; ++warming) openAndClose();
    const double before = heapInUse();
    for (auto _ : state) openAndClose();
    const double after = heapInUse();
    for (int frame = 0; frame < 2 * state.iterations(); ++frame) town.frames.frame();  // as long again, in idleness
    state.counters["heap_kB"] = before / 1000;
    state.counters["grown_kB"] = (after - before) / 1000;
    state.counters["grown_idle_kB"] = (heapInUse() - after) / 1000;
    state.counters["left_open"] = town.screens.getRuningNodesCount() - 1;
}
BENCHMARK(openAndCloseTenThousandScreens)->Iterations(10000)->Unit(benchmark::kMillisecond);

}  // namespace
