#include "app/workshop/stage_trials.h"

#include <cstdio>

#include "Classes/Scene/Battle/BattleField.h"
#include "app/workshop/PracticeRival.h"
#include "app/workshop/ScriptedPlayer.h"
#include "app/workshop/Tour.h"
#include "engine/engine.h"
#include "hud/BattleUILayer.h"
#include "world/GameWorld.h"
#include "world/instance/GameInstance.h"

namespace {

constexpr float longestLull = 60;   // seconds
constexpr float longestTale = 240;  // what a won stage may still have to tell
constexpr float longestEnding = 30;

// Takes a picture every so often. Answers false once the time is up.
class Photographer {
 public:
    explicit Photographer(const CommandLine& line) : line(line) {
        if (!line.shots.empty()) base::Files::get().createDirectory(line.shots);
    }

    bool operator()(float frameSeconds) {
        seconds += frameSeconds;
        if (!line.shots.empty() && seconds > next - frameSeconds / 2) {
            next += line.every;
            char name[32];
            std::snprintf(name, sizeof name, "/%06.2f.png", seconds);
            engine::Director::get().saveFrame(line.shots + name);
        }
        return !isOver();
    }
    bool isOver() const { return line.until > 0 && seconds >= line.until; }

 private:
    const CommandLine& line;
    double seconds = 0;
    double next = line.every;
};

// Keys that a player's hand presses would bring their own places.
void useFingers() {
    BattleUILayer* hud = BattleField::running ? BattleField::running->getUILayer() : nullptr;
    if (hud) hud->placeFor(BattleUILayer::Hands::fingers);
}

// With a player's hand, to the result: it also opens the chest and hears out whoever still talks. False when it is
// stuck on the way.
bool playByHand(ManualFrames& frames, const BattleWatch& battle, ScriptedPlayer& hand, bool withFingers,
                const std::function<bool()>& eachFrame) {
    const auto step = [&] {
        hand.frame(frames.frameSeconds);
        if (withFingers) useFingers();
        return eachFrame();
    };
    const bool isDecided = playUntilDecided(frames, battle, step);
    for (float passed = 0; isDecided && passed < longestEnding && !battle.outcome().shown && step();
         passed += frames.frameSeconds)
        frames.frame();
    // The very first fight has no result: it leads on by itself.
    const qd::GameInstance* run = qd::GameWorld::getInstance()->getRunningInstance();
    return isDecided && (battle.outcome().shown || !run || !run->getCurrentScene());
}

// A fight with a clock ends by itself.
int64_t timeLeft() {
    const qd::GameInstance* instance = qd::GameWorld::getInstance()->getRunningInstance();
    return instance ? instance->getCountdownRemaining() : 0;
}

bool isRunOver() {
    const qd::GameInstance* instance = qd::GameWorld::getInstance()->getRunningInstance();
    return instance && instance->isOver();
}

// The scene goes while its world is still there.
void clearScene(ManualFrames& frames) {
    engine::Director::get().replaceScene(engine::make<engine::Scene>());
    frames.frame();
}

bool playOneRun(ManualFrames& frames, const CommandLine& line) {
    PracticeBattle battle;
    ScriptedPlayer hand(line.player);
    PracticeBattle::Plan plan = planOf(line);
    if (line.tour.empty()) plan.automatic = hand.isAutomatic();
    frames.alignClock();
    if (!battle.begin(plan)) return false;
    if (!line.tour.empty()) return Tour(frames, line.shots).playFile(line.tour);

    Photographer photographer(line);
    const float frame = frames.frameSeconds;
    const bool isOver = playByHand(frames, battle, hand, line.fingers, [&] { return photographer(frame); });
    const PracticeBattle::Outcome& outcome = battle.outcome();
    for (float passed = 0; outcome.shown && passed < 4 && photographer(frame); passed += frame) frames.frame();

    if (outcome.decided) {
        std::printf("%s after %.1f s, with %d stars and %.0f %% of the hero's health\n", outcome.won ? "won" : "lost",
                    outcome.seconds, outcome.stars, 100 * outcome.health);
    }
    const bool isStuck = !isOver && !photographer.isOver();
    if (isStuck) std::printf("stuck: %s\n", battle.describeField().c_str());
    clearScene(frames);
    return !isStuck;
}

bool playOften(ManualFrames& frames, const CommandLine& line) {
    int stuck = 0;
    FightReport report;
    for (int run = 0; run < line.runs; ++run) {
        PracticeBattle battle;
        PracticeBattle::Plan plan = planOf(line);
        plan.automatic = ScriptedPlayer(line.player).isAutomatic();
        plan.seed += static_cast<uint32_t>(run);
        frames.alignClock();
        if (!battle.begin(plan)) return false;
        if (!playReported(frames, battle, report, line.player, line.fingers)) {
            ++stuck;
            std::printf("stuck with --seed %u: %s\n", plan.seed, battle.describeField().c_str());
        }
        clearScene(frames);
    }
    report.print(line.stage, line.player);
    return stuck == 0;
}

}  // namespace

PracticeBattle::Plan planOf(const CommandLine& line) {
    const auto id = [](int number) { return static_cast<uint32_t>(number); };
    return {.stage = id(line.stage),
            .lineup = {.avatar = id(line.hero),
                       .secondWeapon = id(line.weapon),
                       .level = line.level,
                       .partners = line.partners},
            .seed = id(line.seed),
            .automatic = line.automatic};
}

bool playUntilDecided(ManualFrames& frames, const BattleWatch& battle, const std::function<bool()>& eachFrame) {
    PracticeRival rival;
    for (float lull = 0; lull < (isRunOver() ? longestTale : longestLull) && !battle.outcome().decided;) {
        const int hits = battle.outcome().hits;
        const int64_t time = timeLeft();
        frames.frame();
        rival.frame();
        if (eachFrame && !eachFrame()) break;
        lull = battle.outcome().hits == hits && timeLeft() == time ? lull + frames.frameSeconds : 0;
    }
    return battle.outcome().decided;
}

bool playReported(ManualFrames& frames, BattleWatch& battle, FightReport& report, const std::string& player,
                  bool withFingers) {
    ScriptedPlayer hand(player);
    const bool isOver = playByHand(frames, battle, hand, withFingers, [&] {
        report.frame(frames.frameSeconds);
        return true;
    });
    report.add(battle.outcome());
    return isOver;
}

bool playStageUnwatched(ManualFrames& frames, const CommandLine& line) {
    return line.runs > 1 ? playOften(frames, line) : playOneRun(frames, line);
}
