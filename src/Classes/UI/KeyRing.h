#pragma once

#include <functional>
#include <vector>

#include "engine/engine.h"

// Where a finger's tap does something that no listener of a widget's own hears, as in the rows of a list.
struct TapPlace : engine::Panel {
    bool isOnly = false;  // it can't go elsewhere meanwhile, and comes also in a fight
};

// All that keys do where nobody fights: the ring shows what Enter and Space press, the arrows move it, and the back key
// goes back. It moves only with a key, or when what it lies on has gone. A tab leads into its page, and left and right
// lead out of a long list. While the mouse plays it is hidden and lies on the page's main thing (KeyMark), where it
// begins, so that Enter presses what everybody expects; where there is none, the first key only shows the ring. A text
// that is longer than its window rolls, and a field is open as long as the ring has come to it by itself.
class KeyRing : public engine::ImageView {
 public:
    // In the scene of this ground, in front of all else there. When there is nothing to go back from and nothing lies
    // over the ground, the back key goes away from it. A fight that goes on has its own use for the other keys.
    static void serve(engine::Node* ground, engine::Fn<> goAway, std::function<bool()> isFought = {});
    // Whether a button belongs to a fight, where hands have their own keys.
    static inline std::function<bool(const engine::Node&)> isForFighting = [](const engine::Node&) { return false; };

    static inline engine::Weak<engine::Widget> shownOn;  // null while the mouse plays

    KeyRing(engine::Node* ground, engine::Fn<> goAway, std::function<bool()> isFought);
    ~KeyRing() override { engine::Input::get().endTyping(this); }
    bool init() override;
    void update(float) override;

 private:
    struct Spot {
        bool isGone() const { return !(widget && widget->isOnStage()) && !(page && page->isOnStage()); }

        engine::Weak<engine::Widget> widget;
        engine::Weak<engine::Node> page;
        engine::Rect area;  // in the world
        int pages = 0;      // that were open
    };

    void onKey(int key);
    void hearWordsFor(const std::vector<engine::Widget*>& choices);
    void repeatHeldKey(float dt);
    void press();
    void lift();
    void move(engine::Vec2 way);
    void goBack();
    engine::Widget* nextInList(engine::Vec2 way);
    std::vector<engine::Widget*> choices() const;
    engine::Widget* mainThing(bool isListed) const;  // in the page's lists, or beside them
    bool isExpected();
    void look();
    void keepPlace();
    void goOn(const std::vector<engine::Widget*>& choices, bool isThere);
    engine::Widget* takeLast(const std::vector<engine::Widget*>& choices);
    void layOn(engine::Widget*);
    void fit();

    const engine::Weak<engine::Node> ground;
    const engine::Fn<> goAway;
    const std::function<bool()> isFought;
    Spot now;
    bool isPlaced = false;                  // by the player: it stays
    engine::Weak<engine::Widget> cameFrom;  // by the last arrow
    engine::Vec2 cameBy;
    bool isNew = false;         // there, by itself, since the last press
    std::vector<Spot> covered;  // where he was when a page came over it, the last one last
    engine::Vec2 touchedAt;
    engine::Vec2 bow;  // after an arrow that leads nowhere
    int heldKey = 0;
    float untilRepeat = 0;
    float sinceKey = 0;
    float sinceFight = 1;
    float sinceLook = 0;
    float age = 0;
};
