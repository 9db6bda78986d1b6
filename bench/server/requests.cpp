// What the server costs. Limits: a request that changes a player of years takes at most twice a bare parse, write and
// synced commit of that player, with 10 and with 10,000 players in the store; a poll writes nothing, and a ranking
// takes 2 ms. The "ratio" is measured against its peer turn by turn, so that a busy disk slows both.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "../rounds.h"
#include "Classes/Template/loaders.h"
#include "base/files.h"
#include "base/log.h"
#include "frame/Town.h"
#include "player/newcomer.h"

using namespace server;

namespace {

constexpr int itemsOfYears = 5000;
constexpr const char* playerDocuments[] = {Account::kind, Team::kind, Bag::kind, Progress::kind, Tallies::kind};

// A town on the disk that the project lies on, with a player of years in it.
struct OldTown {
    const std::string folder = SOURCE_DIR "/build/bench-town" + std::to_string(getpid());
    std::optional<Town> town;
    std::string me;

    explicit OldTown(int players) {
        base::setLogSink([](const char*) {});
        base::Files::get().setSearchPaths({SOURCE_DIR "/content"});
        [[maybe_unused]] static const bool isLoaded = (loadAllTemplates(), loadTexts(), true);
        me = town.emplace(folder, "server/veteran.json").addPlayer("Mara");
        town->transact([&](Store& store) {
            for (int other = 1; other < players; ++other) {
                const std::string id = newAccountId(store);
                for (const char* kind : playerDocuments) store.write(kind, id, store.read(kind, me));
            }
        });
        town->act(me, [](Turn& turn) {
            turn.me.earn("energy", 100'000'000);
            while (turn.me.bag().items.size() < itemsOfYears) {
                const std::string gId = turn.newId("GameItem");
                turn.me.bag().items[gId] = {gId, 3001, 1};
            }
        });
    }

    ~OldTown() {
        town.reset();
        std::filesystem::remove_all(folder);
    }

    void rewriteBarely(int64_t round) {
        town->transact([&](Store& store) {
            for (const char* kind : playerDocuments)  // the blanks make it a change
                store.write(kind, me, std::string(1 + round % 2, ' ') + Json::parse(store.read(kind, me)).dump());
        });
    }

    int64_t rowsWritten() {
        int64_t rows = 0;
        town->transact([&](Store& store) { rows = store.database().rowsWritten(); });
        return rows;
    }
};

double secondsFor(auto work) {
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// A won stage changes all that a player has: money, levels, fighters, the bag.
void winOfAPlayerOfYears(benchmark::State& state) {
    OldTown old(int(state.range(0)));
    std::vector<double> ratios;
    int64_t number = 0;
    for (auto _ : state) {
        old.town->answer(old.me, {{"op", 204}, {"stageId", 101}});
        const Json end = {{"op", 210}, {"stageId", 101}, {"isWin", true}, {"star", 3}};
        const double seconds = secondsFor([&] {
            if (old.town->answer(old.me, end, ++number)["err"] != 0) state.SkipWithError("refused");
        });
        state.SetIterationTime(seconds);
        ratios.push_back(seconds / secondsFor([&] { old.rewriteBarely(number); }));
    }
    std::ranges::sort(ratios);
    state.counters["ratio"] = ratios[ratios.size() / 2];
}

void polls(benchmark::State& state) {
    OldTown old(10);
    const int64_t before = old.rowsWritten();
    int64_t number = 0;
    for (auto _ : state) old.town->answer(old.me, {{"op", state.range(0)}}, ++number);
    state.counters["rowsWritten"] = double(old.rowsWritten() - before);
}

// A ranking with 10,000 players on it, as the last of them asks for it. Limit: 2 ms.
void rankings(benchmark::State& state) {
    constexpr int players = 10'000;
    OldTown old(players);
    old.town->transact([&](Store& store) {
        int64_t score = 1'000'000;
        for (const std::string& id : store.idsOf(Account::kind))
            store.setScore("tower", id, id == old.me ? 1 : ++score);
    });
    int64_t number = 0;
    for (auto _ : state) {
        const Json told = old.town->answer(old.me, {{"op", state.range(0)}}, ++number);
        if (told["self"]["rank"] < players) state.SkipWithError("not the last");
    }
}

// A chat poll that finds nothing new, with that many players' private lines in the store. The number must not matter.
void chatPolls(benchmark::State& state) {
    OldTown old(10);
    old.town->transact([&](Store& store) {
        for (int64_t player = 0; player < state.range(0); ++player)
            for (int line = 0; line < 50; ++line)
                store.addLine("chat/GameAccount-1-" + std::to_string(900'000 + player), {{"content", "Hello!"}}, 50);
    });
    int64_t number = 0;
    for (auto _ : state) old.town->answer(old.me, {{"op", 7002}}, ++number);
}

}  // namespace

BENCHMARK(winOfAPlayerOfYears)
    ->ArgName("players")
    ->Arg(10)
    ->Arg(10'000)
    ->Iterations(rounds(40))
    ->UseManualTime()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(chatPolls)->ArgName("talkers")->Arg(10)->Arg(1000)->Iterations(rounds(200))->Unit(benchmark::kMicrosecond);
BENCHMARK(rankings)->ArgName("op")->Arg(2026)->Iterations(rounds(200))->Unit(benchmark::kMillisecond);
BENCHMARK(polls)->ArgName("op")->Arg(1010)->Arg(254)->Iterations(rounds(200))->Unit(benchmark::kMicrosecond);
