// Plays a stage without a screen and tells what happened.
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <map>
#include <string>
#include <vector>

#include "EventLog.h"
#include "base/log.h"
#include "core/log.h"
#include "duel.h"
#include "headless_director/PracticeGround.h"
#include "world/BattleAttack.h"
#include "world/GameAvatar.h"
#include "world/GameBullet.h"
#include "world/GameInstance.h"
#include "world/GameMonster.h"
#include "world/GamePartner.h"
#include "world/GameScene.h"
#include "world/GameWeapon.h"
#include "world/events.h"

using namespace qd;

namespace {

constexpr const char* usage = R"(battle --stage N [--seed N] [--log]     plays a stage (1: the first; or its id) and tells what happened
battle --stage N --runs N               plays it many times: wins, times, runs that got stuck
battle --duel avatar:1 monster:3        two fighters, hit by hit

  --data FOLDER   the game's data (default: content)
  --avatar N  --weapon N  --level N  --star N  --partners N,N,N,N
  --hold          keeps the trigger pressed instead of fighting by itself
)";

struct Options {
    std::vector<std::string> data;
    uint32_t stage = 0, seed = 1;
    int runs = 0;
    bool log = false, hold = false;
    Lineup lineup;
    std::vector<std::string> duel;
};

Options read(int argc, char** argv) {
    Options options;
    for (int i = 1; i < argc; ++i) {
        const std::string name = argv[i];
        const auto next = [&] { return i + 1 < argc ? argv[++i] : ""; };
        const auto number = [&] { return std::atoi(next()); };
        if (name == "--stage")
            options.stage = number();
        else if (name == "--seed")
            options.seed = number();
        else if (name == "--runs")
            options.runs = number();
        else if (name == "--log")
            options.log = true;
        else if (name == "--hold")
            options.hold = true;
        else if (name == "--data")
            options.data.push_back(next());
        else if (name == "--avatar")
            options.lineup.avatar = number();
        else if (name == "--weapon")
            options.lineup.weapon = number();
        else if (name == "--level")
            options.lineup.level = number();
        else if (name == "--star")
            options.lineup.star = number();
        else if (name == "--duel")
            options.duel = {next(), next()};
        else if (name == "--partners")
            for (char* part = std::strtok(argv[++i], ","); part; part = std::strtok(nullptr, ","))
                options.lineup.partners.push_back(std::atoi(part));
        else {
            std::fputs(usage, stderr);
            std::exit(2);
        }
    }
    if (options.data.empty()) options.data = {"content"};
    return options;
}

// What one run was like.
struct Report {
    int monsters = 0, kills = 0, shots = 0;
    std::map<std::string, double> damage;  // by who or what did it
    double taken = 0;
    bool over = false, won = false;
    double seconds = 0;

    base::Listeners listeners;

    Report() {
        listeners.on<MonsterMade>(ev::MonsterCreated.name, [this](MonsterMade*) { ++monsters; });
        listeners.on<GameMonster>(ev::MonsterDie.name, [this](GameMonster*) { ++kills; });
        listeners.on<Shot>(ev::MakeBullet.name, [this](Shot*) { ++shots; });
        listeners.on<BattleAttack>(ev::AttackDamageCommited.name, [this](BattleAttack* attack) { count(*attack); });
    }

    void count(const BattleAttack& attack) {
        if (dynamic_cast<GameAvatar*>(attack.getTarget())) taken += attack.getRealDamage();
        if (!dynamic_cast<GameMonster*>(attack.getTarget())) return;
        std::string source = "others";
        if (auto* bullet = dynamic_cast<const BulletAttack*>(&attack); bullet && bullet->getBullet()->getWeapon())
            source = "weapon " + std::to_string(bullet->getBullet()->getWeapon()->getTmplId());
        else if (auto* partner = dynamic_cast<GamePartner*>(attack.getOwner()))
            source = "partner " + std::to_string(partner->getTmplId());
        else if (dynamic_cast<GameAvatar*>(attack.getOwner()))
            source = "spells";
        damage[source] += attack.getRealDamage();
    }

    void print() const {
        std::printf("%s after %.1f s: %d of %d monsters killed, %d shots, %.0f damage taken\n",
                    !over ? "stuck"
                    : won ? "won"
                          : "lost",
                    seconds, kills, monsters, shots, taken);
        for (const auto& [source, amount] : damage) std::printf("  %-12s %8.0f damage\n", source.c_str(), amount);
    }
};

constexpr int longestRun = 600;  // seconds

// Where everyone stands in a run that came to no end.
void printFighters(const GameScene& scene) {
    for (const auto& fighter : scene.getBattleObjectList()) {
        const GamePosition at = fighter->getGamePosition();
        const auto* monster = dynamic_cast<const GameMonster*>(fighter.get());
        std::printf("  %-20s", fighter->getStringId().c_str());
        if (monster) std::printf(" monster %u in state %d,", monster->getTmplId(), monster->getMonsterState());
        std::printf(" at (%.0f, %.0f, %.0f), hp %.0f%s\n", at.x, at.y, at.z, fighter->getHp(),
                    fighter->isCanAttacked() ? "" : ", can't be hit");
    }
}

bool playOnce(PracticeGround& ground, const Options& options, Report& report) {
    if (!ground.recruit(options.lineup) || !ground.start(storyStage(options.stage))) return false;
    GameInstance& instance = *ground.director->getInstance();
    options.hold ? instance.onStartShot() : ground.fightAlone();
    report.over = ground.play(longestRun);
    report.won = instance.getState() == INSTANCE_WON;
    report.seconds = instance.getPassTime() / 1000.0;
    if (!report.over) printFighters(*instance.getCurrentScene());
    ground.finish();
    return true;
}

int playMany(PracticeGround& ground, const Options& options) {
    std::vector<double> times;
    int won = 0;
    for (int run = 0; run < options.runs; ++run) {
        ground.seed(options.seed + run);
        Report report;
        if (!playOnce(ground, options, report)) return 1;
        if (!report.over) std::printf("stuck: --seed %u\n", options.seed + run);
        if (!report.over) continue;
        won += report.won;
        times.push_back(report.seconds);
    }
    std::ranges::sort(times);
    std::printf("%d runs: %.1f %% won, %d stuck\n", options.runs, 100.0 * won / options.runs,
                options.runs - int(times.size()));
    if (!times.empty())
        std::printf("time: %.1f s shortest, %.1f s middle, %.1f s longest\n", times.front(), times[times.size() / 2],
                    times.back());
    return int(times.size()) == options.runs ? 0 : 1;
}

}  // namespace

int main(int argc, char** argv) {
    const Options options = read(argc, argv);
    PracticeGround ground(options.data, options.seed);
    if (options.duel.size() == 2) return duel(ground, options.duel[0], options.duel[1], options.lineup);
    if (options.runs) return playMany(ground, options);

    const auto start = ground.clock.wallMs();
    EventLog log([&](const char* event, const std::string& what) {
        if (options.log) std::printf("%8.3f %-28s %s\n", (ground.clock.wallMs() - start) / 1000.0, event, what.c_str());
    });
    Report report;
    if (!playOnce(ground, options, report)) {
        std::fprintf(stderr, "stage %u can't be played\n", options.stage);
        return 1;
    }
    report.print();
    return report.over ? 0 : 1;
}
