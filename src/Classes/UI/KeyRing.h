#pragma once

#include <functional>
#include <vector>

#include "engine/engine.h"

// Where a finger's tap does something that no listener of a widget's own hears, as in the rows of a list.
struct TapPlace : engine::Panel {
    enum Call { waits, calls, insists, speaks };  // the ring comes to it; can't go elsewhere; and words tell the key
    Call call = waits;
};

// For hands that stay on the keys. The ring shows what Enter and Space press, the arrows move it. On a new page it lies
// on the main thing (KeyMark) until the player moves it, and when a page closes, where it was before. It is there from
// the first key on, until the mouse moves or a finger taps. What is only there to be read about shows its card, and a
// text that is longer than its window rolls.
class KeyRing : public engine::ImageView {
 public:
    // Comes into the node's scene, in front of all else there. A fight that goes on has its own use for the keys: then
    // they are `taken`, but for a speech that waits to be heard.
    static void serve(engine::Node*, std::function<bool()> isTaken = {});
    // Whether a button only shows an item: the items' own room knows.
    static inline std::function<bool(const engine::Widget&)> isPrize;
    static inline std::function<void(engine::Widget&, bool)> explainPrize;  // shows its card, or hides it
    // Whether a button belongs to a fight, where hands have their own keys.
    static inline std::function<bool(const engine::Node&)> isForFighting = [](const engine::Node&) { return false; };

    explicit KeyRing(std::function<bool()> isTaken) : isTaken(std::move(isTaken)) {}
    bool init() override;
    void update(float) override;

 private:
    struct Spot {
        bool isGone() const { return !(widget && widget->isOnStage()) && !(page && page->isOnStage()); }

        engine::Weak<engine::Widget> widget;
        engine::Weak<engine::Node> page;
        engine::Rect area;  // in the world
    };

    void onKey(int key);
    void repeatHeldKey(float dt);
    void press();
    void move(engine::Vec2 way);
    engine::Widget* nextInList(engine::Vec2 way);
    std::vector<engine::Widget*> choices() const;
    bool staysInPlace();  // after another look
    void look();
    void leave();
    engine::Widget* takeLast(const std::vector<engine::Widget*>& choices);
    void layOn(engine::Widget*);
    void fit();
    void explain(engine::Widget*);

    const std::function<bool()> isTaken;
    Spot now;
    bool isChosen = false;                   // by the player
    bool isNew = false;                      // there, by itself, since the last press
    std::vector<Spot> covered;               // where he was when a page came over it, the last one last
    engine::Weak<engine::Widget> caller;     // the place that called last, or the field that is typed into
    engine::Weak<engine::Widget> explained;  // whose card is shown
    engine::Node* keyCap = nullptr;
    engine::Vec2 touchedAt;
    int heldKey = 0;
    float untilRepeat = 0;
    float sinceKey = 0;
    float sinceFight = 0;
    float sinceLook = 0;
    float age = 0;
};
