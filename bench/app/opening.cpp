// Screens opened from the town, with the sample account.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <algorithm>
#include <chrono>

#include "../rounds.h"
#include "Classes/Scene/LoadingSence.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Chip/ChipSmeltChooseUI.h"
#include "Classes/UI/MainScene/Chip/events.h"
#include "Classes/UI/MainScene/MainScene.h"
#include "Classes/UI/MainScene/Ranking/events.h"
#include "Classes/UI/Screen.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/mail/AccountMail.h"
#include "account/rankings/AccountRankings.h"
#include "app/AppDelegate.h"
#include "app/Surroundings.h"
#include "app/workshop/Tour.h"
#include "app/workshop/samples/sample_account.h"
#include "drawn.h"
#include "engine/drawing/canvas.h"
#include "proto/ranking_messages.h"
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

    bool hasArrived = false;

    // One for all figures: the game can be started only once in a process.
    static InTown& get() {
        static InTown only;
        return only;
    }

    bool arrive() {
        if (hasArrived) return true;
        setLogSink([](const char*) {});
        game.localPort = surroundings.getPort();
        Canvas::get().onlyForPictures = true;
        Director::get().setSurface(Surface::offscreen);
        if (!game.onLaunch() || !logInSampleAccount(frames)) return false;
        takeErrors();  // of the figures before, which would end the tour
        LoadingSence::enterMainScene(qd::GameWorld::getInstance()->accountId);
        if (!Tour(frames, "").play("wait MainScene\npass 3")) return false;
        showScreen("BeneathUI");
        return hasArrived = true;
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
    InTown& town = InTown::get();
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
BENCHMARK(openTheLargestScreen)->Iterations(rounds(200))->Unit(benchmark::kMillisecond);

// Over the town, or "" for the town itself.
void drawAScreen(benchmark::State& state, const char* name) {
    InTown& town = InTown::get();
    if (!town.arrive()) return state.SkipWithError("no town");
    town.screens.hideAll();
    if (*name) showScreen(name);
    town.frames.pass(2);
    drawFrames(state, town.frames);
}
BENCHMARK_CAPTURE(drawAScreen, town, "")
    ->Iterations(rounds(300))
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(drawAScreen, page, "BagPageUI")
    ->Iterations(rounds(300))
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(drawAScreen, dialog, "SettingUI")
    ->Iterations(rounds(300))
    ->MeasureProcessCPUTime()
    ->Unit(benchmark::kMillisecond);

// With 2,000 chips in the bag, all of them new.
void openWithManyChips(benchmark::State& state, void (*open)()) {
    InTown& town = InTown::get();
    if (!town.arrive()) return state.SkipWithError("no town");
    for (int i = 0; i < 2000; ++i) {
        const qd::ItemTmp chip{.itemId = 3001 + i % 6 + i / 6 % 3 * 10,
                               .stack = 1,
                               .gId = "GameItem-9-" + std::to_string(i + 1),
                               .baseAttrs = {{2, {30}}},
                               .mainAttrs = {{7, {4}}},
                               .extraAttrs = {{8, {2}}, {20, {9}}}};
        qd::getCurrentGameAccount()->addGameItem(chip, true);
    }
    open();
    town.frames.pass(1);
    town.close();
    for (auto _ : state) {
        open();
        town.frames.frame();
        state.PauseTiming();
        town.close();
        state.ResumeTiming();
    }
    state.counters["limit_ms"] = 16;
}

void openWheel() { raise(MsgName::enterChipPanel); }
void openSmelter() { raise(ev::EnterChipSmeltUI); }
void openChipsForAPlace() {
    ChipPlace place;
    raise(MsgName::enterEquipChangePage, &place);
}
void openSmelterList() {
    openScreen<ChipSmeltChooseUI>([](ChipSmeltChooseUI& list) {
        list.show();
        list.setData({});
    });
}
BENCHMARK_CAPTURE(openWithManyChips, wheel, openWheel)->Iterations(rounds(50))->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openWithManyChips, place, openChipsForAPlace)->Iterations(rounds(50))->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openWithManyChips, smelter, openSmelter)->Iterations(rounds(50))->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(openWithManyChips, smelterList, openSmelterList)
    ->Iterations(rounds(50))
    ->Unit(benchmark::kMillisecond);

double heapInUse() {
    const auto heap = mallinfo2();
    return static_cast<double>(heap.uordblks + heap.hblkhd);
}

void openAndCloseTenThousandScreens(benchmark::State& state) {
    InTown& town = InTown::get();
    if (!town.arrive()) return state.SkipWithError("no town");
    size_t next = 0;
    const auto openAndClose = [&] {
        town.open(someScreens[next++ % someScreens.size()]);
        town.close();
    };
    for (int warming = 0; warming < rounds(1000); ++warming) openAndClose();
    const double before = heapInUse();
    for (auto _ : state) openAndClose();
    const double after = heapInUse();
    for (int frame = 0; frame < 2 * state.iterations(); ++frame) town.frames.frame();  // as long again, in idleness
    state.counters["heap_kB"] = before / 1000;
    state.counters["grown_kB"] = (after - before) / 1000;
    state.counters["grown_idle_kB"] = (heapInUse() - after) / 1000;
    state.counters["left_open"] = town.screens.getRuningNodesCount() - 1;
}
BENCHMARK(openAndCloseTenThousandScreens)->Iterations(rounds(10000))->Unit(benchmark::kMillisecond);

TableView* findTable(Node& node) {
    if (auto* table = dynamic_cast<TableView*>(&node)) return table;
    for (const auto& child : node.getChildren())
        if (TableView* table = findTable(*child)) return table;
    return nullptr;
}

// The time is that of opening, with the sorting; the counter that of a frame which jumps to the list's middle.
void openAndScroll(benchmark::State& state, InTown& town, const std::function<void()>& open) {
    std::chrono::duration<double, std::milli> scrolling{};
    for (auto _ : state) {
        open();
        town.frames.frame();
        state.PauseTiming();
        TableView* list = findTable(*town.screens.getRootNode());
        if (!list) return state.SkipWithError("no list");
        const auto start = std::chrono::steady_clock::now();
        list->jumpToPercent(0, 50);
        town.frames.frame();
        scrolling += std::chrono::steady_clock::now() - start;
        town.close();
        state.ResumeTiming();
    }
    state.counters["scroll_ms"] = scrolling.count() / state.iterations();
    state.counters["limit_ms"] = 16;
}

void openABagOfFiveThousandChips(benchmark::State& state) {
    InTown& town = InTown::get();
    if (!town.arrive()) return state.SkipWithError("no town");
    for (int count = 0; count < 5000; ++count) {
        const int chip = 3001 + count % 3 * 10 + count / 3 % 6;
        account().addGameItem({.itemId = chip, .stack = 1, .gId = "GameItem-9-" + std::to_string(count + 1)}, false);
    }
    openAndScroll(state, town, [] { raise(MsgName::enterBagPage, int(qd::ITEM_SHOW_CHIPS)); });
}
BENCHMARK(openABagOfFiveThousandChips)->Iterations(rounds(100))->Unit(benchmark::kMillisecond);

// The box closes all other screens, so what only it shows is read anew each time.
void openABoxOfFiveHundredMails(benchmark::State& state) {
    InTown& town = InTown::get();
    if (!town.arrive()) return state.SkipWithError("no town");
    for (uint64_t count = 0; count < 500; ++count) {
        account().mail().addMail({.gId = "GameMail-9-" + std::to_string(count + 1),
                                  .src = "The keeper",
                                  .sendTime = count * 7919 % 500,
                                  .delTime = INT64_MAX,
                                  .status = qd::GameMail::unread,
                                  .type = qd::GameMail::systemMail,
                                  .title = "Letter " + std::to_string(count),
                                  .items = {{2001, 3}}});
    }
    openAndScroll(state, town, [] { showScreen("MailBoxUI"); });
}
BENCHMARK(openABoxOfFiveHundredMails)->Iterations(rounds(100))->Unit(benchmark::kMillisecond);

void openARankingOfThreeHundred(benchmark::State& state) {
    InTown& town = InTown::get();
    if (!town.arrive()) return state.SkipWithError("no town");
    qd::GameRankBoard::Rows rows;
    for (uint32_t rank = 1; rank <= 300; ++rank) {
        const auto row = qd::Ref<qd::TeamPowerRankData>::adopt(new qd::TeamPowerRankData);
        row->rank = rank;
        row->name = "Townsperson " + std::to_string(rank);
        row->iconId = 1 + rank % 8;
        row->value = 1000 - rank;
        rows.push_back(row);
    }
    openAndScroll(state, town, [&] {
        raise(ev::EventRankingListEntrancePage);
        town.frames.frame();
        account().rankings().getRankBoard().setRankList(qd::MessageTeamPowerRank::op, rows, nullptr);
    });
}
BENCHMARK(openARankingOfThreeHundred)->Iterations(rounds(100))->Unit(benchmark::kMillisecond);

}  // namespace
