#pragma once

#include "engine/engine.h"

// For hands that stay on the keys: the arrows move a ring from one thing that can be tapped to the next, and Space taps
// what it lies on. It goes when a finger comes, and when its place is covered.
class KeyRing : public engine::ImageView {
 public:
    bool init() override;
    void update(float) override;

    bool isOnSomething() const { return isVisible(); }

 private:
    void onKey(int key);
    void move(engine::Vec2 way);
    void scroll(engine::Vec2 way);
    void layOn(engine::Widget*);
    void tap() const;

    engine::Weak<engine::Widget> target;
    engine::Vec2 place;  // of the last one, to go on from
    float sinceLook = 0;
};
