#include "app/workshop/workshop.h"

#include <SDL.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>

#include "Classes/Scene/NextScene.h"
#include "app/AppDelegate.h"
#include "app/Surroundings.h"
#include "app/screens.h"
#include "app/workshop/Campaign.h"
#include "app/workshop/Tour.h"
#include "app/workshop/checks/Monkey.h"
#include "app/workshop/checks/key_check.h"
#include "app/workshop/checks/screen_check.h"
#include "app/workshop/checks/tap_check.h"
#include "app/workshop/gallery/gallery.h"
#include "app/workshop/meddling/Meddler.h"
#include "app/workshop/moves/move_show.h"
#include "app/workshop/samples/sample_account.h"
#include "app/workshop/samples/samples.h"
#include "app/workshop/stage_trials.h"
#include "wire/server_folder.h"

using Guest = Surroundings::Guest;

namespace {

constexpr const char* firstTour = "tours/first-evening.tour";
constexpr float secondsIntoPage = 3.3f;  // so that the gallery's actions are under way

bool hasDisplay() {
    if (!std::getenv("DISPLAY") && !std::getenv("WAYLAND_DISPLAY")) return false;
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    const std::string driver = SDL_GetCurrentVideoDriver();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return driver != "offscreen" && driver != "dummy";
}

// The game in its surroundings, launched without a display and on a clock that moves by hand.
struct Rehearsal {
    Rehearsal(const CommandLine& line, Guest guest, Surface surface = Surface::offscreen)
        : surroundings(line, guest), frames(surroundings.getClockFile()) {
        SDL_setenv("SDL_AUDIODRIVER", "dummy", true);
        game.localPort = surroundings.getPort();
        frames.frameSeconds = 1 / line.fps;
        if (line.late) frames.setLate(*line.late);
        Director::get().setSurface(surface);
        launched = (surface == Surface::none || openWindow(surface, line)) && game.onLaunch();
    }

    Tour tour(const std::string& shotFolder) {
        Tour made(frames, shotFolder);
        made.serverPort = surroundings.getPort();
        return made;
    }

    Surroundings surroundings;
    ManualFrames frames;
    AppDelegate game;
    bool launched = false;
};

bool playTour(const CommandLine& line) {
    CommandLine withAccount = line;
    withAccount.account = Tour::accountOf(line.tour);
    Rehearsal rehearsal(withAccount, Guest::newcomer);
    return rehearsal.launched && rehearsal.tour(line.shots).playFile(line.tour);
}

bool playAtRandom(CommandLine line) {
    const std::string beginning = line.tour.empty() ? "" : Files::get().readText(line.tour);
    if (!line.tour.empty() && beginning.empty()) {
        std::printf("%s: no such tour\n", line.tour.c_str());
        return false;
    }
    if (!line.tour.empty()) line.account = Tour::accountOf(line.tour);
    const std::string file = Surroundings::buildFolder() + "monkey-" + std::to_string(line.seed) + ".tour";
    std::printf("The steps go to %s\n", file.c_str());
    std::fflush(stdout);
    // Drawing takes longer than all else.
    Rehearsal rehearsal(line, Guest::newcomer, line.shots.empty() ? Surface::none : Surface::offscreen);
    Tour tour = rehearsal.tour(line.shots);
    Monkey monkey(tour, line.seed, file, line.account, beginning);
    monkey.pace = std::min(monkey.pace, int(line.fps));
    monkey.doesChores = line.chores > 0;
    if (rehearsal.launched && monkey.play(std::max(line.monkey, line.chores))) return true;
    std::printf("This repeats it: game --monkey 1 --tour %s\n", file.c_str());
    return false;
}

// An account that is kept goes on by the real clock: what the campaign puts it through must be over by now. One that
// has been through another goes on where that ended.
void beginLongAgo(const CommandLine& line) {
    const std::string players = line.home + "/players";
    std::error_code ignored;
    std::filesystem::create_directories(players, ignored);
    const bool isStoryOnly = !line.idle && line.player.empty() && line.stages.empty();
    const int64_t needed = (isStoryOnly ? 3 : 20) * int64_t{3'600'000};
    base::RehearsalTime time(players + ServerFile::clock);
    const int64_t moved = time.getMoved() / 1'000'000, reached = moved == 0 ? 0 : time.beginningMs() + moved;
    time.beginAt(std::max(Clock::get().wallMs() - needed, reached) - moved);
}

bool playCampaign(const CommandLine& line) {
    if (!line.home.empty()) beginLongAgo(line);
    Rehearsal rehearsal(line, Guest::newcomer, Surface::none);
    return rehearsal.launched && logInSampleAccount(rehearsal.frames) &&
           Campaign(rehearsal.frames, {.chapters = line.chapters,
                                       .seed = uint32_t(line.seed),
                                       .isIdle = line.idle,
                                       .player = line.player,
                                       .trials = line.runs,
                                       .level = line.level,
                                       .elsewhere = line.stages,
                                       .difficulty = line.difficulty})
               .play();
}

// A program has one window, one player and one home, so a twin of it does the other half of the work. True when both
// end well.
bool withTwin(CommandLine line, const std::function<bool(const CommandLine& line, bool isTwin)>& work) {
    const pid_t twin = fork();
    if (twin < 0) return false;
    if (twin == 0 && !line.home.empty()) line.home += "/twin";
    const bool isDone = work(line, twin == 0);
    int twinsResult = 0;
    return (twin == 0 || waitpid(twin, &twinsResult, 0) == twin) && twinsResult == 0 && isDone;
}

// A check of no screen would find nothing wrong.
bool anyBeginsWith(const std::string& beginning) {
    registerScreens();
    if (!sampleNames(beginning).empty()) return true;
    std::fprintf(stderr, "No screen's name begins with %s. \"game --open ?\" lists them.\n", beginning.c_str());
    return false;
}

bool check(const CommandLine& line) {
    return anyBeginsWith(line.only) && withTwin(line, [](CommandLine half, bool isTwin) {
               half.tall = isTwin;
               Rehearsal rehearsal(half, Guest::veteran);
               const bool isSound = rehearsal.launched && logInSampleAccount(rehearsal.frames) &&
                                    checkScreens(rehearsal.frames, half.only);
               if (!isSound) std::printf("So much on %s.\n", half.tall ? "4:3" : "16:9");
               return isSound;
           });
}

// Whoever can pay for all has no button that does nothing.
bool checkHands(CommandLine line, bool (*work)(ManualFrames&, const std::string& beginning)) {
    if (!anyBeginsWith(line.only)) return false;
    line.account = "server/harbourmaster.json";
    Rehearsal rehearsal(line, Guest::newcomer, Surface::none);
    return rehearsal.launched && work(rehearsal.frames, line.only);
}

// Screens and pages of the gallery, by themselves.

std::vector<std::string> allNames() {
    std::vector<std::string> names = Gallery::pageNames();
    std::ranges::copy(sampleNames(), std::back_inserter(names));
    return names;
}

bool isKnown(const std::string& name) {
    registerScreens();
    if (name == "gallery" || std::ranges::count(allNames(), name) > 0) return true;
    std::fprintf(stderr, "There is no page or screen %s. There are:\n", name.c_str());
    for (const std::string& known : allNames()) std::fprintf(stderr, "  %s\n", known.c_str());
    return false;
}

// Answers the seconds until it is worth a picture.
float show(const std::string& name) {
    if (name != "gallery" && !Gallery::hasPage(name)) return showSample(name);
    Director::get().replaceScene(Gallery::create(name == "gallery" ? "" : name));
    return secondsIntoPage;
}

bool writePicture(ManualFrames& frames, const std::string& name, const std::string& file) {
    frames.pass(show(name));
    if (!Director::get().saveFrame(file)) return false;
    std::printf("%s\n", file.c_str());
    return true;
}

bool writePictures(ManualFrames& frames, const std::vector<std::string>& names, const std::string& folder) {
    Files::get().createDirectory(folder);
    return std::ranges::all_of(
        names, [&](const auto& name) { return writePicture(frames, name, folder + "/" + name + ".png"); });
}

bool writeOne(const CommandLine& line) {
    Rehearsal rehearsal(line, Guest::veteran);
    const std::string file = line.shot.empty() ? line.open + ".png" : line.shot;
    return rehearsal.launched && logInSampleAccount(rehearsal.frames) &&
           writePicture(rehearsal.frames, line.open, file);
}

bool writeAll(const CommandLine& line) {
    Rehearsal rehearsal(line, Guest::veteran);
    return rehearsal.launched && logInSampleAccount(rehearsal.frames) &&
           writePictures(rehearsal.frames, allNames(), line.shots);
}

// For a computer without a display: the first tour, then the gallery.
bool playInPictures(const CommandLine& line) {
    std::printf("There is no display here, so a written tour plays the game. Its pictures:\n");
    const std::string folder = Surroundings::buildFolder() + "shots";
    Rehearsal rehearsal(line, Guest::newcomer);
    return rehearsal.launched && Tour(rehearsal.frames, folder).playFile(firstTour) &&
           writePictures(rehearsal.frames, Gallery::pageNames(), folder + "/gallery");
}

// On the first tour and on every screen. True when there is none.
bool listMissing(const CommandLine& line) {
    return withTwin(line, [](const CommandLine& half, bool takesTour) {
        Rehearsal rehearsal(half, takesTour ? Guest::newcomer : Guest::veteran);
        if (!rehearsal.launched) return false;
        if (takesTour) {
            if (!Tour(rehearsal.frames, "").playFile(firstTour)) return false;
        } else {
            if (!logInSampleAccount(rehearsal.frames)) return false;
            for (const std::string& name : allNames()) rehearsal.frames.pass(show(name));
        }
        const std::vector<std::string> missing = Textures::get().missing();
        for (const std::string& name : missing) std::printf("%s\n", name.c_str());
        return missing.empty();
    });
}

struct Showcase : AppDelegate {
    std::string name;

    bool onLaunch() override {
        ManualFrames frames;
        if (!AppDelegate::onLaunch() || !logInSampleAccount(frames)) return false;
        show(name);
        return true;
    }
};

bool showInWindow(const CommandLine& line) {
    const Surroundings surroundings(line, Guest::veteran);
    Showcase showcase;
    showcase.localPort = surroundings.getPort();
    showcase.name = line.open;
    return openWindow(Surface::window, line) && run(showcase) == 0;
}

// A stage by itself.

struct Practice : AppDelegate {
    explicit Practice(const CommandLine& line) : line(line) {}

    bool onLaunch() override {
        if (!AppDelegate::onLaunch()) return false;
        NextScene::lobby = [](const SceneConfig&) {
            Director::get().end();
            return make<Scene>();
        };
        return battle.emplace().begin(planOf(line));
    }

    const CommandLine& line;
    std::optional<PracticeBattle> battle;
};

bool playUnwatched(const CommandLine& line, bool (*play)(ManualFrames&, const CommandLine&)) {
    SDL_setenv("SDL_AUDIODRIVER", "dummy", true);
    ManualFrames frames;
    frames.frameSeconds = 1 / line.fps;
    AppDelegate game;
    Director::get().setSurface(Surface::none);
    if (!line.shots.empty() && !openWindow(Surface::offscreen, line)) return false;
    return game.onLaunch() && play(frames, line);
}

bool playStage(const CommandLine& line) {
    const Surroundings surroundings(line, Guest::nobody);
    if (!line.automatic && line.player.empty() && line.runs == 1 && line.tour.empty() && line.shots.empty() &&
        hasDisplay()) {
        Practice practice(line);
        return openWindow(Surface::window, line) && run(practice) == 0;
    }
    return playUnwatched(line, playStageUnwatched);
}

bool playAlone(const CommandLine& line, bool (*play)(ManualFrames&, const CommandLine&)) {
    const Surroundings surroundings(line, Guest::nobody);
    return playUnwatched(line, play);
}

}  // namespace

std::optional<bool> runWorkshop(const CommandLine& line) {
    if (line.moves) return playAlone(line, showMoves);
    if (line.meddle) return playAlone(line, meddle);
    if (line.check) return check(line);
    if (line.keys) return checkHands(line, checkKeys);
    if (line.taps) return checkHands(line, checkQuickTaps);
    if (line.monkey > 0 || line.chores > 0) return playAtRandom(line);
    if (line.campaign) return playCampaign(line);
    if (line.stage) return playStage(line);
    if (line.missing) return listMissing(line);
    if (!line.tour.empty()) return playTour(line);
    if (!line.open.empty()) {
        if (!isKnown(line.open)) return false;
        return line.shot.empty() && hasDisplay() ? showInWindow(line) : writeOne(line);
    }
    if (!line.shots.empty()) return writeAll(line);
    if (!hasDisplay()) return playInPictures(line);
    return {};
}
