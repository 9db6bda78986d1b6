#include "app/command_line.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <sstream>
#include <string_view>

#include "app/workshop/PlayerHand.h"

namespace {

constexpr const char* usage =
    "game                          plays; without a display, a tour whose pictures go to build/shots/\n"
    "game --port N                 with the game server on that port, in place of one of its own\n"
    "game --home FOLDER            keeps settings, updates and progress there\n"
    "game --log                    prints the whole log, not only its errors\n"
    "game --tall                   in a window of 4:3\n"
    "game --late SECONDS           has each answer of the server come that much later, also in tours\n"
    "game --open NAME              a screen class with the sample account, or \"gallery\" or one of its pages\n"
    "game --open NAME --shot FILE  writes it as a picture\n"
    "game --shots FOLDER           writes all screens and pages as pictures\n"
    "game --tour FILE              plays a written tour; with --shots FOLDER it writes its pictures\n"
    "game --check [NAME]           names the flaws of all screens, or of those whose names begin so\n"
    "game --monkey STEPS           plays at random; --seed N, --account server/veteran.json or\n"
    "                              --tour FILE to begin where that ends\n"
    "game --campaign [CHAPTERS]    plays a new account through the story by itself, a line a stage\n"
    "  --idle                      without ever raising hero, partners or their things\n"
    "  --stage ID,ID --level N     up to that level, to try those stages with its team; --home FOLDER keeps it\n"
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

std::vector<uint32_t> idsIn(const std::string& text) {
    std::vector<uint32_t> ids;
    std::istringstream list(text);
    for (std::string part; std::getline(list, part, ',');)
        if (const int id = std::atoi(part.c_str()); id > 0) ids.push_back(static_cast<uint32_t>(id));
    return ids;
}

}  // namespace

std::optional<CommandLine> readCommandLine(int count, char** words) {
    CommandLine line;
    const std::map<std::string_view, int*> numbers{{"--port", &line.port},     {"--seed", &line.seed},
                                                   {"--level", &line.level},   {"--hero", &line.hero},
                                                   {"--weapon", &line.weapon}, {"--runs", &line.runs}};
    for (int i = 1; i < count; ++i) {
        const std::string_view word = words[i];
        const bool hasValue = i + 1 < count;
        if (word == "--missing") {
            line.missing = true;
        } else if (word == "--check" || word == "--moves") {
            (word == "--check" ? line.check : line.moves) = true;
            if (hasValue && words[i + 1][0] != '-') line.only = words[++i];
        } else if (word == "--campaign") {
            line.campaign = true;
            if (hasValue && words[i + 1][0] != '-') line.chapters = std::atoi(words[++i]);
        } else if (word == "--idle") {
            line.idle = true;
        } else if (word == "--fingers") {
            line.fingers = true;
        } else if (word == "--monkey" && hasValue) {
            line.monkey = std::atoi(words[++i]);
        } else if (word == "--late" && hasValue) {
            line.late = std::strtof(words[++i], nullptr);
        } else if (word == "--account" && hasValue) {
            line.account = words[++i];
        } else if (word == "--log") {
            line.log = true;
        } else if (word == "--tall") {
            line.tall = true;
        } else if (word == "--open" && hasValue) {
            line.open = words[++i];
        } else if (word == "--shot" && hasValue) {
            line.shot = words[++i];
        } else if (word == "--shots" && hasValue) {
            line.shots = std::filesystem::absolute(words[++i]);
        } else if (word == "--tour" && hasValue) {
            line.tour = std::filesystem::absolute(words[++i]);
        } else if (word == "--home" && hasValue) {
            line.home = words[++i];
        } else if (word == "--auto") {
            line.automatic = true;
        } else if (word == "--player" && hasValue && PlayerHand::isKnown(words[i + 1])) {
            line.player = words[++i];
        } else if (word == "--stage" && hasValue) {
            line.stages = idsIn(words[++i]);
            line.stage = line.stages.empty() ? 0 : int(line.stages.front());
        } else if (word == "--partners" && hasValue) {
            line.partners = idsIn(words[++i]);
        } else if ((word == "--every" || word == "--until") && hasValue) {
            (word == "--every" ? line.every : line.until) = std::strtof(words[++i], nullptr);
        } else if (numbers.contains(word) && hasValue) {
            *numbers.at(word) = std::atoi(words[++i]);
        } else {
            std::fputs(usage, stderr);
            return {};
        }
    }
    return line;
}
