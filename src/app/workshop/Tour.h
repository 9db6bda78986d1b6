#pragma once

#include <string>

#include "app/workshop/ManualFrames.h"
#include "engine/engine.h"

// Plays the game from a text, one step a line, with the fingers and keys of a player:
//
//     wait LoginUI               until that is on the screen
//     gone NoticeUI              until it isn't
//     tap AccountUI/btnLogin     waits for it, too
//     type Mara                  into the open field
//     swipe 1500,500 400,500     from, to, in points of the window
//     pass 1.5                   seconds
//     shot login                 writes the next picture, such as "03-login.png"
//
// A thing is named by its name in the layout, its class, or the text it shows; "a/b" is a b anywhere within an a.
// Lines that begin with # are remarks.
class Tour {
 public:
    // Without a folder no picture is written.
    Tour(ManualFrames& frames, std::string shotFolder) : frames(frames), shotFolder(std::move(shotFolder)) {}

    // Stops at the first step that can't be done, and says which.
    bool play(const std::string& text);
    bool playFile(const std::string& path);

    // The one in front, of those that are shown; null when there is none.
    static engine::Node* find(std::string_view thing);

 private:
    bool step(const std::string& verb, const std::string& rest);
    bool tap(const std::string& thing);
    bool swipe(const std::string& points);
    bool shoot(const std::string& name);

    ManualFrames& frames;
    const std::string shotFolder;
    int shots = 0;
};
