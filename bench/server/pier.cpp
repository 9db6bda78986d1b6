// What a match's server costs. Limits: a frame that it passes on to the other player takes at most three times a bare
// echo over the same kind of socket, and no more than twice that with 100 matches running. The "ratio" is measured
// against the echo turn by turn.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <filesystem>

#include "Classes/Template/loaders.h"
#include "base/files.h"
#include "base/log.h"
#include "net/PierPeer.h"
#include "pier/PierServer.h"
#include "wire/settings.h"

using namespace server;

namespace {

constexpr const char* here = "127.0.0.1";

struct BusyPier {
    const std::string folder = SOURCE_DIR "/build/bench-pier" + std::to_string(getpid());
    std::optional<Town> town;
    std::optional<Accounts> accounts;
    std::optional<PierServer> server;

    struct Match {
        std::unique_ptr<PierPeer> one, other;
        int64_t id = 0;
        std::string news() const {
            return PierPeer::request(5004, {{"avatarRemaingHp", 1234.5},
                                            {"avatarAllHp", 2000.0},
                                            {"baseRemaingHp", 54321.0},
                                            {"baseAllHp", 60000.0},
                                            {"killedMonsterNum", 7.0},
                                            {"matchId", id},
                                            {"skillTplId", -1.0}});
        }
    };
    std::vector<Match> matches;

    explicit BusyPier(int count) {
        base::setLogSink([](const char*) {});
        base::Files::get().setSearchPaths({SOURCE_DIR "/content"});
        [[maybe_unused]] static const bool isLoaded = (NetSettings::load(), loadAllTemplates(), loadTexts(), true);
        town.emplace(folder, "server/veteran.json");
        accounts.emplace(*town);
        server.emplace(*town, *accounts);
        server->bind(here, 0);
        server->start();
        for (int match = 0; match < count; ++match) matches.push_back(begin(match));
        for (const Match& match : matches)
            for (PierPeer* peer : {match.one.get(), match.other.get()}) peer->hear(5011);
    }

    ~BusyPier() {
        matches.clear();
        server.reset();
        accounts.reset();
        town.reset();
        std::filesystem::remove_all(folder);
    }

    std::unique_ptr<PierPeer> greet() {
        auto peer = std::make_unique<PierPeer>(server->getPort());
        peer->send(PierPeer::greeting());
        return peer;
    }

    Match begin(int number) {
        Match match;
        std::string sids[2];
        for (const int side : {0, 1}) {
            const std::string user = std::to_string(number) + "-" + std::to_string(side);
            sids[side] = accounts->enter(user, accounts->logIn(user, "x", true));
            auto& peer = side ? match.other : match.one;
            peer = greet();
            peer->ask(5000, {{"passportId", user}, {"httpSid", sids[side]}});
            peer->ask(5001, {{"costTplId", 1}, {"avatarTmplId", 1}, {"partnerOneTmplId", 0}, {"partnerTwoTmplId", 0}});
        }
        match.id = match.one->hear(5002)["matchId"];
        for (const int side : {0, 1}) {
            const std::string user = std::to_string(number) + "-" + std::to_string(side);
            auto& peer = side ? match.other : match.one;
            peer = greet();
            peer->ask(5003, {{"accountId", accounts->accountOf(user, sids[side])}, {"httpSid", sids[side]}});
            peer->ask(5010, {{"matchId", match.id}, {"loadingPer", 100}});
        }
        return match;
    }
};

// Sends back whatever comes.
struct Echo {
    int listener = ::socket(AF_INET, SOCK_STREAM, 0);
    std::unique_ptr<PierPeer> peer;
    std::thread thread;

    Echo() {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        auto* any = reinterpret_cast<sockaddr*>(&address);
        if (bind(listener, any, size) || listen(listener, 1) || getsockname(listener, any, &size)) return;
        peer = std::make_unique<PierPeer>(ntohs(address.sin_port));
        thread = std::thread([socket = accept(listener, nullptr, nullptr)] {
            const int yes = 1;
            setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);
            char bytes[4096];
            for (ssize_t size; (size = recv(socket, bytes, sizeof bytes, 0)) > 0;) send(socket, bytes, size, 0);
            close(socket);
        });
    }
    ~Echo() {
        peer.reset();
        thread.join();
        close(listener);
    }
};

double secondsUntilHeard(PierPeer& from, PierPeer& to, const std::string& frame) {
    const auto start = std::chrono::steady_clock::now();
    from.send(frame);
    to.hearBody();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void passingOn(benchmark::State& state) {
    BusyPier pier(int(state.range(0)));
    Echo echo;
    const BusyPier::Match& match = pier.matches.front();
    const std::string news = match.news();
    std::vector<double> ratios;
    for (size_t round = 0; auto _ : state) {
        const BusyPier::Match& another = pier.matches[++round % pier.matches.size()];
        if (&another != &match) secondsUntilHeard(*another.one, *another.other, another.news());
        const double seconds = secondsUntilHeard(*match.one, *match.other, news);
        state.SetIterationTime(seconds);
        ratios.push_back(seconds / secondsUntilHeard(*echo.peer, *echo.peer, news));
    }
    std::ranges::sort(ratios);
    state.counters["ratio"] = ratios[ratios.size() / 2];
}

}  // namespace

BENCHMARK(passingOn)->ArgName("matches")->Arg(1)->Arg(100)->UseManualTime()->Unit(benchmark::kMicrosecond);
