#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/engine.h"

// Where a finger's tap does something that no listener of a widget's own hears, as in the rows of a list.
struct TapPlace : engine::Panel {};

// For hands that stay on the keys: the arrows move a ring from one thing that can be tapped to the next, and Enter or
// Space taps what it lies on; what pays, only Space, and the ring says so. On a new page the first arrow lays it on
// what Enter would press, else on what pays or on the first thing in the list; back on an old one it goes on from where
// it was. It hides when a finger comes, and when its place is covered; once that lies open again it comes back, unless
// Enter has a use of its own there. On a text that is longer than its window, the arrows roll it. What is
// only there to be read about shows its card.
class KeyRing : public engine::ImageView {
 public:
    // Moves the running scene's ring, in front of all else there. Not while hands still fight: then the arrow isn't
    // free, or wasn't just now.
    static void onArrow(int key, bool isFree);
    // A finger comes down there, and stays until the key is let go. False when the key is free for the page's own
    // button: nothing there can be tapped now, or it is a prize to read about.
    static bool press(int key);
    static void letGo();
    // Whether a button only shows an item: the items' own room knows.
    static inline std::function<bool(const engine::Widget&)> isPrize;
    static inline std::function<void(engine::Widget&, bool)> explainPrize;  // shows its card, or hides it
    // Whether a button belongs to a fight that goes on, where hands have their own keys.
    static inline std::function<bool(const engine::Widget&)> isForFighting;
    static bool isOut();
    static void putAway();
    // Lies on what Enter didn't pay: what the guide's hand points at, or else the page's own button.
    static bool showPaidAdvice();

    bool init() override;
    void update(float) override;

 private:
    struct Left {
        bool isGone() const { return !widget && !page; }

        engine::Weak<engine::Widget> widget;
        engine::Weak<engine::Node> page;
        engine::Vec2 place;
    };

    static KeyRing* inRunningScene();
    void onKey(int key);
    void repeatHeldKey(float dt);
    void move(engine::Vec2 way);
    engine::Widget* nextInList(engine::ScrollView&, engine::Vec2 way);
    engine::Widget* lastOf(const std::vector<engine::Widget*>& choices) const;
    static engine::Widget* whereToBegin(const std::vector<engine::Widget*>& choices);
    void layOn(engine::Widget*);
    void layOnSuccessor();
    void lift();
    void comeBack();
    void explain(engine::Widget*);
    std::optional<engine::Vec2> placeToTap() const;
    bool askForSpace(int key);

    engine::Weak<engine::Widget> target;
    engine::Weak<engine::Widget> explained;  // whose card is shown
    engine::Weak<engine::Node> page;         // of the target
    engine::Rect area;                       // of the target, in the world
    engine::Weak<engine::Widget> cameFrom;   // by the last arrow: the opposite one leads back
    engine::Vec2 lastWay;
    std::vector<const engine::Widget*> seenThen;  // only to be compared: what has come since may lie nearer
    std::vector<Left> covered;                    // where it was when a page came over it, the last one last
    engine::Node* spaceKey = nullptr;
    float sinceLook = 0;
    int looksWhileFree = 0;
    float untilPaid = 0;  // seconds: nobody pays who hasn't seen the ring
    int heldKey = 0;
    float untilRepeat = 0;
};
