#pragma once

#include <functional>
#include <vector>

#include "engine/engine.h"

// Where a finger's tap does something that no listener of a widget's own hears, as in the rows of a list.
struct TapPlace : engine::Panel {
    bool isOnly = false;  // it can't go elsewhere meanwhile, and comes also in a fight
};

// All that keys do where nobody fights: the ring shows what Enter and Space press, the arrows move it, and the back key
// goes back. It stays where it is. When a page comes over that, the ring begins there, on its main thing, and
// afterwards it lies where it was; when only the thing goes, it goes on to the next like it, or back.
// While the mouse plays, the ring is hidden: the first arrow only shows it, and Enter presses the page's yellow button.
class KeyRing : public engine::ImageView {
 public:
    // In the scene of this ground, in front of all else there. When there is nothing to go back from and nothing lies
    // over the ground, the back key goes away from it. A fight that goes on has its own use for the other keys.
    static void serve(engine::Node* ground, engine::Fn<> goAway, std::function<bool()> isFought = {});
    // Whether a button belongs to a fight, where hands have their own keys.
    static inline std::function<bool(const engine::Node&)> isForFighting = [](const engine::Node&) { return false; };

    static inline engine::Weak<engine::Widget> shownOn;  // null while the mouse plays

    KeyRing(engine::Node* ground, engine::Fn<> goAway, std::function<bool()> isFought);
    bool init() override;
    void update(float) override;

 private:
    using Widgets = std::vector<engine::Widget*>;
    struct Place {
        engine::Weak<engine::Widget> widget;
        engine::Weak<engine::Node> page;
        engine::Rect area;  // in the world
        int pages = 0;      // that were open
    };

    void onKey(int key);
    void repeatHeldKey(float dt);
    void press();
    void move(engine::Vec2 way);
    void goBack();

    Widgets choices() const;
    engine::Widget* nextInList(engine::Rect& from, engine::Vec2 way) const;
    void look();
    void enterPage(const Widgets& choices);
    void layOn(engine::Widget*);
    void fit();

    const engine::Weak<engine::Node> ground;
    const engine::Fn<> goAway;
    const std::function<bool()> isFought;

    engine::Weak<engine::Widget> now;
    std::vector<Place> places;  // that one, and before it those that something has come over
    static inline engine::Rect leftInTown;
    bool isDear = false;                                 // what it lies on: each press takes something dear
    bool isNew = false;                                  // there, by itself
    bool begins = false;                                 // on a page that may still be building
    std::vector<engine::Weak<engine::Widget>> cameFrom;  // by arrows, the newest first: the opposite one leads back
    engine::Vec2 cameBy;
    engine::Vec2 touchedAt;
    engine::Vec2 bow;  // after an arrow that leads nowhere
    int heldKey = 0;
    float untilRepeat = 0;
    float untilLook = 0;
    float sinceNews = 0;  // the last key, or its own last move
    float sinceFight = 1;
    float age = 0;
};
