#pragma once

#include <map>
#include <set>
#include <string>

#include "app/workshop/ManualFrames.h"
#include "engine/engine.h"

// Plays the game from a text, one step a line, with the fingers and keys of a player:
//
//     account server/veteran.json   before all else: what the new player begins with
//     seed 7                        of the game's luck
//     luck kind                     the server's dice show their lowest: what may happen happens; "luck any": as ever
//     carry 5011 5012               each creature in the battle leaves these behind when it falls
//     repeat 3                      the lines until "end", so many times
//     pace 20                       frames a second from now on, as on a slow computer; else 60
//     late 0.3                      answers come so many seconds later from now on, while the game goes on
//     lose 2                        the next two answers get lost on their way; the server has done what was asked
//     login Marigold                the whole way into the town
//     wait LoginUI                  until that is on the screen, for 30 seconds of the game's time
//     wait WinUI within 200         or so many
//     gone NoticeUI                 until it isn't; it must have been there
//     absent NoticeUI               it isn't there now
//     tap AccountUI/btnLogin        waits until it lies open; somebody must take the touch
//     tap 300,200                   a point of the window, whatever is there
//     twice btnClose                two quick taps on the same spot, whatever lies there by then
//     hold btnFire                  the finger stays; also a point. hold2, drag2, release2: a second finger
//     drag 120,0                    so far from where it came down
//     release
//     swipe 1500,500 400,500        from, to
//     press left                    a key: left, right, up, down, fire, enter, back, 1 to 7, Q, E, F, R
//     lift left
//     type Mara                     into the open field
//     pass 1.5                      seconds
//     hours 24                      the computer with the game sleeps so long
//     expect txtName has Mari       a part of what it and its children show
//     expect txtCount = 12          the first number there; also > and <
//     expect $gold > 1000           a balance, or $level, "$item 2001", "$hero 1 power" (belongings.h)
//     mark $gold                    remembers that number,
//     expect $gold rose             for rose, fell, same, or a difference such as +500
//     error nobody handles          an error line with these words is expected; any other ends the tour
//     follow NoticeUI               taps where the guide's hand points, and closes what celebrates, until that is there
//     follow lesson 2/3             or until that lesson is learnt; also "within"
//     ask hero 1: raise garment 3   what a page of the town would ask of the server (checks/chores.h)
//     compare                       a new login shows the same account; every tour file ends with this
//     shot login                    draws, and writes the next picture, such as "03-login.png"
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
    static std::string accountOf(const std::string& path);  // what its "account" line says

    int serverPort = 0;  // without a server there is no "compare"

    // The one in front, of those that are shown; null when there is none.
    static engine::Node* find(std::string_view thing);

 private:
    bool step(const std::string& line);
    void lookRound();
    bool fail(std::string why);
    bool hasNoErrors();

    bool logIn(const std::string& name);
    bool wait(const std::string& thing);
    bool waitUntilGone(const std::string& thing);
    void awaitAnswer();
    bool tap(const std::string& thing);
    bool tapTwice(const std::string& thing);
    bool hold(const std::string& thing, int finger);
    bool drag(const std::string& offset, int finger);
    bool release(int finger);
    bool swipe(const std::string& points);
    bool key(const std::string& name, bool down);
    bool follow(const std::string& words);
    bool expect(const std::string& claim);
    bool comesTrue(const std::function<bool()>& claim);
    bool awaitLostAnswers();
    bool ask(const std::string& chore);
    bool compare();
    bool setLuck(const std::string& kind);
    bool carry(const std::string& items);
    bool shoot(const std::string& name);

    struct Finger {
        engine::Vec2 start;
        engine::Vec2 now;
    };

    ManualFrames& frames;
    const std::string shotFolder;
    int shots = 0;
    Finger fingers[2];
    std::string reason;
    std::set<std::string> watched;  // what a later "gone" names,
    std::set<std::string> seen;     // and of these, what has been there
    std::map<std::string, int64_t> marks;
    std::set<std::string> asked;  // which may have used it up
    std::set<std::string> expectedErrors;
};
