#include "app/command_line.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

#include "app/workshop/ScriptedPlayer.h"
#include "base/program.h"

namespace {

constexpr const char* usage =
    "game                          plays; without a display, a tour whose pictures go to build/shots/\n"
    "game --port N                 with the game server on that port, in place of one of its own\n"
    "game --home FOLDER            keeps settings, updates and progress there\n"
    "game --log                    prints the whole log, not only its errors\n"
    "game --tall                   in a window of 4:3\n"
    "game --fps N                  plays unwatched fights, tours and the monkey at so many frames a second\n"
    "game --late SECONDS           has each answer of the server come that much later, also in tours\n"
    "game --open NAME              a screen class with the sample account, or \"gallery\" or one of its pages\n"
    "game --open NAME --shot FILE  writes it as a picture\n"
    "game --shots FOLDER           writes all screens and pages as pictures\n"
    "game --tour FILE              plays a written tour; with --shots FOLDER it writes its pictures\n"
    "game --check [NAME]           names the flaws of all screens, or of those whose names begin so; \"A-F\" too\n"
    "game --keys [NAME]            presses Enter and the back key on them, and names where that does harm\n"
    "game --taps [NAME]            taps each of their buttons five times in a second, which must buy only once\n"
    "game --monkey STEPS           plays at random; --seed N, --account server/veteran.json or\n"
    "                              --tour FILE to begin where that ends\n"
    "game --chores STEPS           raises, buys, fits and claims at random, and logs in anew between; likewise\n"
    "game --meddle [ROUNDS]        lets several things happen at once in fights and asks what came of it; --seed N,\n"
    "                              --stage ID,ID for those fights, --shots DIR for a picture of each flaw\n"
    "game --campaign [CHAPTERS]    plays a new account through the story by itself, a line a stage\n"
    "  --idle                      without ever raising hero, partners or their things\n"
    "  --stage ID,ID --level N     up to that level, to try those stages with its team; --home FOLDER keeps it\n"
    "  --difficulty N              an adventure's or the tower's for that level, in place of the team's\n"
    "game --missing                lists pictures that nobody has drawn yet\n"
    "game --moves [NAME]           plays every move, or those with that in their line; --shots FOLDER: a strip each\n"
    "game --stage ID               starts that stage at once, with a fair team and without a server\n"
    "  --seed N  --level N  --hero N  --weapon N (the second)  --partners N,N,N,N (0: nobody)\n"
    "  --auto                      fights by itself without a window, and prints \"won\" or \"lost\"\n"
    "  --runs N                    so many times: wins, and what they depended on\n"
    "  --player auto|idle|rooted|decent  who plays; before each stage of a campaign, too\n"
    "  --fingers                   with the controls for fingers\n"
    "  --shots FOLDER              a picture --every SECONDS (2), --until SECONDS (its end)\n"
    "  --tour FILE                 is played by that tour\n";

bool isSensible(const CommandLine& line) {
    return line.fps > 0 && !std::ranges::count(line.stages, 0u) &&
           (line.player.empty() || ScriptedPlayer::isKnown(line.player));
}

}  // namespace

std::optional<CommandLine> readCommandLine(int count, char** words) {
    CommandLine line;
    const bool isUnderstood = base::readOptions(count, words,
                                                {{"--port", {&line.port}},
                                                 {"--home", {&line.home}},
                                                 {"--log", {&line.log}},
                                                 {"--tall", {&line.tall}},
                                                 {"--fps", {&line.fps}},
                                                 {"--late", {&line.late}},
                                                 {"--open", {&line.open}},
                                                 {"--shot", {&line.shot}},
                                                 {"--shots", {&line.shots}},
                                                 {"--tour", {&line.tour}},
                                                 {"--check", {&line.check, &line.only}},
                                                 {"--keys", {&line.keys, &line.only}},
                                                 {"--taps", {&line.taps, &line.only}},
                                                 {"--monkey", {&line.monkey}},
                                                 {"--chores", {&line.chores}},
                                                 {"--meddle", {&line.meddle, &line.rounds}},
                                                 {"--account", {&line.account}},
                                                 {"--campaign", {&line.campaign, &line.chapters}},
                                                 {"--idle", {&line.idle}},
                                                 {"--missing", {&line.missing}},
                                                 {"--moves", {&line.moves, &line.only}},
                                                 {"--stage", {&line.stages}},
                                                 {"--seed", {&line.seed}},
                                                 {"--level", {&line.level}},
                                                 {"--difficulty", {&line.difficulty}},
                                                 {"--hero", {&line.hero}},
                                                 {"--weapon", {&line.weapon}},
                                                 {"--partners", {&line.partners}},
                                                 {"--auto", {&line.automatic}},
                                                 {"--runs", {&line.runs}},
                                                 {"--player", {&line.player}},
                                                 {"--fingers", {&line.fingers}},
                                                 {"--every", {&line.every}},
                                                 {"--until", {&line.until}}});
    if (!isUnderstood || !isSensible(line)) {
        std::fputs(usage, stderr);
        return {};
    }
    if (!line.stages.empty()) line.stage = int(line.stages.front());
    std::erase(line.partners, 0u);
    for (std::string* path : {&line.shots, &line.tour})
        if (!path->empty()) *path = std::filesystem::absolute(*path);
    return line;
}
