// Plays a stage without a screen and tells what happened.
#include <algorithm>
#include <cstdio>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "Classes/Template/StageTemplate.h"
#include "EventLog.h"
#include "Report.h"
#include "base/log.h"
#include "base/program.h"
#include "duel.h"
#include "headless_director/HeadlessWorld.h"
#include "world/instance/GameInstance.h"

using namespace qd;

namespace {

constexpr const char* usage =
    R"(battle --stage N [--seed N] [--log]   plays a stage (1: the first; or its id) and tells what happened
battle --stage N --runs N             plays it many times: wins, times, runs that got stuck
battle --duel avatar:1 monster:3      two fighters (avatar, partner or monster), hit by hit

  --level N  --star N   the fighters' strength (default: what suits the stage)
  --partners N,N,N,N    who comes along; the first two attack (default: nobody)
  --avatar N  --weapon N
  --hold                stands and keeps the trigger pressed instead of fighting by itself
  --data FOLDER         the game's data (default: content); of several, the first that has a file counts
)";

// A run is stuck when nobody has been hurt for a while, or when it goes on and on. Seconds.
constexpr int longestLull = 120;
constexpr int longestRun = 7200;

struct Options {
    uint32_t stage = 0, seed = 1, runs = 0;
    int level = 0, star = 0;  // 0: what suits the stage
    uint32_t avatar = 0;      // 0: the usual one
    uint32_t weapon = 0;
    std::vector<uint32_t> partners;
    std::vector<std::string> duel;
    std::vector<std::string> data;
    bool log = false;
    bool hold = false;
};

bool read(int count, char** words, Options& options) {
    const bool isUnderstood = base::readOptions(count, words,
                                                {{"--stage", {&options.stage}},
                                                 {"--seed", {&options.seed}},
                                                 {"--runs", {&options.runs}},
                                                 {"--level", {&options.level}},
                                                 {"--star", {&options.star}},
                                                 {"--avatar", {&options.avatar}},
                                                 {"--weapon", {&options.weapon}},
                                                 {"--partners", {&options.partners}},
                                                 {"--duel", {&options.duel}},
                                                 {"--data", {&options.data}},
                                                 {"--log", {&options.log}},
                                                 {"--hold", {&options.hold}}});
    if (options.data.empty()) options.data = {"content"};
    return isUnderstood && (options.duel.empty() ? options.stage > 0 : options.duel.size() == 2);
}

// The game's complaints about its data, each kind once and without the time of day.
void showComplaintsOnce() {
    base::setLogSink([seen = std::set<std::string>()](const char* line) mutable {
        std::string text = line;
        if (text.starts_with("[DEBUG]") || text.starts_with("[INFO]")) return;
        if (text.starts_with("[")) text.erase(0, text.find("] ") + 2);
        std::string kind = text;
        std::erase_if(kind, [](unsigned char letter) { return std::isdigit(letter); });
        if (seen.insert(kind).second) std::fprintf(stderr, "log: %s\n", text.c_str());
    });
}

Lineup lineupFor(const Options& options, int stageLevel) {
    Lineup lineup = fairLineup(options.level ? options.level : stageLevel);
    if (options.star) lineup.star = options.star;
    if (options.avatar) lineup.avatar = options.avatar;
    lineup.weapon = options.weapon;
    lineup.partners = options.partners;
    return lineup;
}

// One stage with one lineup, played as often as asked.
class Trial {
 public:
    Trial(HeadlessWorld& headless, const Options& options, const StageTemplate& stage)
        : headless(headless), options(options), stage(stage), lineup(lineupFor(options, stage.stageLevel)) {}

    int tell(uint32_t seed) {
        printTitle(seed);
        const auto start = headless.clock.wallMs();
        std::optional<EventLog> log;
        if (options.log)
            log.emplace([&](const char* event, const std::string& what) {
                std::printf("%8.3f %-28s %s\n", (headless.clock.wallMs() - start) / 1000.0, event, what.c_str());
            });
        Report report;
        if (!play(seed, report)) return 1;
        report.print();
        return report.over ? 0 : 1;
    }

    int repeat(uint32_t firstSeed, uint32_t runs) {
        printTitle(firstSeed);
        std::vector<double> won;
        std::vector<double> lost;
        for (uint32_t seed = firstSeed; seed < firstSeed + runs; ++seed) {
            Report report;
            if (!play(seed, report)) return 1;
            if (report.over) {
                (report.won ? won : lost).push_back(report.seconds);
                continue;
            }
            std::printf("stuck with --seed %u\n", seed);
            report.printFighters();
        }
        const size_t stuck = runs - won.size() - lost.size();
        std::printf("%u runs: %.1f %% won, %zu stuck\n", runs, 100.0 * won.size() / runs, stuck);
        printSpread("won", won);
        printSpread("lost", lost);
        return stuck ? 1 : 0;
    }

 private:
    bool play(uint32_t seed, Report& report) {
        headless.seed(seed);
        if (!headless.recruit(lineup) || !headless.start(stage.tmplId)) {
            std::fprintf(stderr, "stage %u can't be played\n", stage.tmplId);
            return false;
        }
        GameInstance& instance = *headless.director->getInstance();
        options.hold ? instance.onStartShot() : headless.fightAlone();
        for (int seconds = 0, hits = -1; seconds < longestRun && hits != report.hits; seconds += longestLull) {
            hits = report.hits;
            if (headless.play(longestLull)) break;
        }
        report.close(instance, headless.director->isOver());
        headless.finish();
        return true;
    }

    void printTitle(uint32_t seed) const {
        std::printf("stage %u \"%s\" (level %d), seed %u\n", stage.tmplId, stage.name.c_str(), stage.stageLevel, seed);
        std::printf("avatar %u at level %d, star %d, with %zu partners of its own\n\n", lineup.avatar, lineup.level,
                    lineup.star, lineup.partners.size());
    }

    static void printSpread(const char* result, std::vector<double>& times) {
        if (times.empty()) return;
        std::ranges::sort(times);
        const auto at = [&](size_t tenths) { return times[(times.size() - 1) * tenths / 10]; };
        std::printf("%s after %.1f to %.1f s; middle %.1f s, eight in ten between %.1f and %.1f s\n", result, at(0),
                    at(10), at(5), at(1), at(9));
    }

    HeadlessWorld& headless;
    const Options& options;
    const StageTemplate& stage;
    const Lineup lineup;
};

}  // namespace

int main(int count, char** words) {
    Options options;
    if (!read(count, words, options)) {
        std::fputs(usage, stderr);
        return 2;
    }
    showComplaintsOnce();
    HeadlessWorld headless(options.data, options.seed);
    if (!options.duel.empty()) return duel(headless, options.duel[0], options.duel[1], lineupFor(options, 1));

    const auto* stage = getTemplate<StageTemplate>(storyStage(options.stage));
    if (!stage) {
        std::fprintf(stderr, "there is no stage %u\n", options.stage);
        return 1;
    }
    Trial trial(headless, options, *stage);
    return options.runs ? trial.repeat(options.seed, options.runs) : trial.tell(options.seed);
}
