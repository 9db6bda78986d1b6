#pragma once

#include <set>

#include "rig.h"

struct Key {
    double frame = 0;
    Turn turn;
    bool smooth = false;  // eases out of this key and into the next

    bool operator==(const Key&) const = default;
};

// The keys of one part, in the order of time; never empty.
using Track = std::vector<Key>;
Turn turnAt(const Track& track, double frame);

struct Cue {
    double frame = 0;
    std::string name;
    std::optional<double> number;
    std::string text;
};

// A part goes to and fro around where its keys have it. With the scale 1,-1 it turns about its own x, as a key does.
struct Sway {
    std::string part;
    Turn swing;
    double period = 2;  // frames
};

// One animation, 30 frames a second.
struct Move {
    double length = 0;
    bool loop = false;
    bool still = false;           // without the figure's constant sways
    std::set<std::string> layer;  // the only parts it touches, as it is played over another; empty: all
    std::map<std::string, Track> tracks;
    std::vector<Cue> cues;
    std::vector<double> moments;  // the frames of its written poses

    Pose at(double frame) const;

    void cut(double from, double to);
    void stretch(double factor);
    void reverse();
    void append(const Move& next, const Rig& rig);
    // Whole swings only, so that it ends where it began.
    void sway(const Sway& sway, double from, double to, const Rig& rig);
};
