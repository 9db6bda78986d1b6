#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// What the player, or whoever looks at the game's pictures, asked for.
struct CommandLine {
    int port = 0;           // of a game server that runs already; 0: the game starts its own
    std::string home;       // for settings, updates and progress; "": the user's, or a new one for tours and samples
    bool tall = false;      // a window of 4:3
    std::string open;       // a screen class or a page of the gallery, in place of the game
    std::string shot;       // where to write its picture, instead of opening a window
    std::string tour;       // a file of steps to play
    std::string shots;      // the folder for the pictures of a tour, or of all screens
    bool log = false;       // print the whole log, not only its errors
    bool missing = false;   // list the pictures that nobody has drawn yet
    bool check = false;     // look for flaws on the screens
    bool keys = false;      // press Enter and the back key on the screens
    bool taps = false;      // tap each of their buttons twice
    bool moves = false;     // play the moves of all fighters
    std::string only;       // a part of their names
    int monkey = 0;         // steps to play at random
    int chores = 0;         // things to ask the server for at random
    bool meddle = false;    // let things happen at once in fights
    int rounds = 20;        // so often
    bool campaign = false;  // play the whole story
    int chapters = 0;       // or so many of it
    bool idle = false;      // without raising anything
    float fps = 60;         // frames a second, where no window sets the pace
    std::optional<float> late;  // seconds by which each answer of the server is
    std::string account;        // the file of what a new player begins with

    // A stage by itself.
    int stage = 0;                 // its id, or its number in the story
    std::vector<uint32_t> stages;  // all that were named, for a campaign
    int seed = 1;
    int level = 0;       // of the team; 0: the stage's
    int difficulty = 0;  // the level of the page that is meant; 0: the one for the team
    int hero = 1;
    int weapon = 0;                        // the second one
    std::vector<uint32_t> partners{1, 2};  // the first two fight, the others wait their turn
    bool automatic = false;
    int runs = 1;
    std::string player;    // who plays it: auto, idle, rooted or decent
    bool fingers = false;  // with the controls for fingers
    float every = 2;       // seconds between two pictures
    float until = 0;       // seconds after which it stops; 0: at its end
};

// Nothing: it wasn't understood, and the usage has been printed.
std::optional<CommandLine> readCommandLine(int count, char** words);
