#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/node.h"

namespace engine {

struct Touch {
    int finger = 0;
    // World points.
    Vec2 start;
    Vec2 previous;
    Vec2 now;
    bool isStray = false;  // meant for what was here before: to be claimed, but not heard

    // A finger that means one place rolls a little there, some 1.3 mm on a phone.
    static constexpr float rolling = 20;
    bool stays() const { return (now - start).length() < rolling; }
};

// Hears touches anywhere in the window, also for a hidden node: the handler tests both.
struct TouchListener : Object {
    // True claims the finger: its moves and its end go to those who claimed it only.
    std::function<bool(Touch&)> onTouchBegan;
    Fn<Touch&> onTouchMoved;
    Fn<Touch&> onTouchEnded;
    Fn<Touch&> onTouchCancelled;

    // A claimed touch then reaches nothing behind; other listeners of the same node still hear it.
    void setSwallowTouches(bool);
    bool isSwallowTouches() const;

    bool holdsTapsBack = false;  // covers for a moment: a series of taps that it interrupts is heard afterwards

 private:
    bool swallow = false;
};

enum KeyCode {
    keyBack = 6,   // escape
    keyFire = 7,   // space
    keyLeft = 26,  // the arrows, and A, D, W, S
    keyRight = 27,
    keyUp = 28,
    keyDown = 29,
    keyQuit = 76  // F10
};

struct KeyListener : Object {
    Fn<int> onKeyPressed;
    Fn<int> onKeyReleased;
};

enum class TouchType { began, moved, ended, cancelled };

// Touches go to listeners with a negative priority first, then to those of nodes, topmost drawn first, then to those
// with a positive one.
struct Input {
    static Input& get();

    // Heard while the node is on stage and not paused; gone with the node.
    void add(TouchListener*, Node*);
    void add(TouchListener*, int priority);
    void add(KeyListener*, Node*);
    void remove(Object* listener);

    // As if the player did it.
    void touch(TouchType, Vec2 at, int finger = 0);
    std::vector<Node*> claimersOf(int finger) const;  // of a finger that is down; null for one without a node
    void letAllGo();                                  // fingers and keys: their ends won't be heard
    // A series of quick taps in one place belongs to whoever heard the first, until the hand rests: what comes up or is
    // uncovered there isn't meant. The way back leads on through page after page.
    void hearOnce();  // by the tap that is being heard: the rest of its series is lost, unless it goes step by step
    void noteFrame(float seconds);
    // A real key is known by its place on the keyboard. Of two with one code the last release counts, and one whose
    // release got lost is well again with its next press.
    void key(int code, bool down, int place = 0);
    bool isKeyDown(int code) const;
    float secondsAtRest() const;  // nothing has been pressed, or only held for long
    void type(Str text);
    bool isTyping() const;  // then keys with a letter are only that

    // Who gets typed text: pieces of UTF-8, "\b" for the erase key and "\t" for tab. One at a time; null: nobody.
    void setTypingListener(const void* owner, Fn<Str>);
    // Ends listening if it is still this owner's.
    void endTyping(const void* owner);

 private:
    Input();
    ~Input();
    struct Inner;
    std::unique_ptr<Inner> inner;
};

}  // namespace engine
