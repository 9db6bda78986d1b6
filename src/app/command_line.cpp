#include "app/command_line.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string_view>

namespace {

constexpr const char* usage =
    "game                          plays; without a display, a tour whose pictures go to build/shots/\n"
    "game --port N                 with the game server on that port, in place of one of its own\n"
    "game --home FOLDER            keeps settings, updates and progress there\n"
    "game --log                    prints the whole log, not only its errors\n"
    "game --tall                   in a window of 4:3\n"
    "game --open NAME              a screen class with the sample account, or \"gallery\" or one of its pages\n"
    "game --open NAME --shot FILE  writes it as a picture\n"
    "game --shots FOLDER           writes all screens and pages as pictures\n"
    "game --tour FILE              plays a written tour; with --shots FOLDER it writes its pictures\n"
    "game --missing                lists pictures that nobody has drawn yet\n";

}  // namespace

std::optional<CommandLine> readCommandLine(int count, char** words) {
    CommandLine line;
    for (int i = 1; i < count; ++i) {
        const std::string_view word = words[i];
        const bool hasValue = i + 1 < count;
        if (word == "--missing") {
            line.missing = true;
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
        } else if (word == "--port" && hasValue) {
            line.port = std::atoi(words[++i]);
        } else {
            std::fputs(usage, stderr);
            return {};
        }
    }
    return line;
}
