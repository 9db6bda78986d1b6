#include "app/command_line.h"

#include <cstdio>
#include <string_view>

namespace {

constexpr const char* usage =
    "game                          the gallery in a window; without a display its pictures in build/shots/\n"
    "game --open PAGE              begins at that page, or shows the screen class of that name\n"
    "game --open PAGE --shot FILE  writes it as a picture\n"
    "game --tall                   in a window of 4:3\n"
    "game --missing                lists pictures that nobody has drawn yet\n";

}  // namespace

std::optional<CommandLine> readCommandLine(int count, char** words) {
    CommandLine line;
    for (int i = 1; i < count; ++i) {
        const std::string_view word = words[i];
        const bool hasValue = i + 1 < count;
        if (word == "--missing") {
            line.missing = true;
        } else if (word == "--tall") {
            line.tall = true;
        } else if (word == "--open" && hasValue) {
            line.open = words[++i];
        } else if (word == "--shot" && hasValue) {
            line.shot = words[++i];
        } else {
            std::fputs(usage, stderr);
            return {};
        }
    }
    return line;
}
