#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

// How far a part is from where the drawing has it: turned clockwise, moved, scaled, faded.
struct Turn {
    double angle = 0;
    double x = 0;
    double y = 0;
    double scaleX = 1;
    double scaleY = 1;
    double alpha = 1;

    bool operator==(const Turn&) const = default;
};

using Pose = std::map<std::string, Turn>;

struct Key {
    int frame = 0;
    Pose pose;
};

struct Cue {
    int frame = 0;
    std::string name;
    std::string text;
};

// One animation, 30 frames a second.
struct Move {
    int length = 0;
    bool loop = false;
    bool smooth = false;  // eases in and out of each key
    std::vector<Key> keys;
    std::vector<Cue> cues;
    std::map<std::string, int> late;  // parts that follow some frames behind

    // Parts that any key turns.
    std::vector<std::string> parts() const;
    // The frames at which this part has keys, and where it is then.
    std::vector<std::pair<int, Turn>> track(const std::string& part) const;
    Turn at(const std::string& part, double frame) const;
};

// A place without a picture, where the game hangs things on a figure.
struct Point {
    std::string part;
    double x = 0;
    double y = 0;
};

struct Moves {
    std::map<std::string, Move> moves;
    std::map<std::string, Point> points;
};

// A figure's animations, written as text:
//     like guard 0.6                        what another file says; ways there times 0.6
//     point gun 44,-14 muzzle spark{1..3}   places on a part
//     pose crouch: hips 0 0,10; body 12     part, degrees clockwise, x,y; *2 scales, ~0.5 fades
//     stand loop 48 smooth
//       0
//       24 crouch; head -4                  a pose, then single parts
//       late 2 scarf                        these follow two frames behind
//       cue 12 onShakeV
//     also idle wait = stand                further names, where there is no animation of that name yet
//     also legs = run only hips near-thigh  the same with some parts alone
Moves readMoves(const std::filesystem::path& file);
