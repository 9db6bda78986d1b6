#pragma once

#include <optional>
#include <string>

// What the player, or whoever looks at the game's pictures, asked for.
struct CommandLine {
    std::string open;      // a page of the gallery, or a screen class; "": the first page
    std::string shot;      // where to write its picture, instead of opening a window
    bool tall = false;     // a window of 4:3
    bool missing = false;  // list the pictures that nobody has drawn yet
};

// Nothing: it wasn't understood, and the usage has been printed.
std::optional<CommandLine> readCommandLine(int count, char** words);
