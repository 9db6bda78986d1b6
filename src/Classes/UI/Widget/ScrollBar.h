#pragma once

#include "engine/engine.h"

// Shows which part of a list is seen; the thumb can be dragged, and a tap on the track jumps there. It stands at the
// middle of the list's right, or lower, edge and hides while everything fits.
class ScrollBar : public engine::Node {
 public:
    enum ScrollBarDirection { vertical, horizontal };

    static ScrollBar* create(const std::string& track, const std::string& thumb, engine::ScrollView*, int direction);
    static void addWithin(engine::Node* frame, engine::ScrollView*);  // along the right edge of a list's frame

    void updateSlider();
    engine::Vec2 getTargetContentOffset() const { return list->getContentOffset(); }
    void setTargetContentOffset(engine::Vec2 offset, bool animated) { list->setContentOffset(offset, animated); }

    void onEnter() override;
    void onExit() override;
    void update(float) override;

 private:
    float along(engine::Size size) const { return direction == vertical ? size.height : size.width; }
    float along(engine::Vec2 point) const { return direction == vertical ? point.y : point.x; }
    float hidden() const { return along(contentSize) - along(viewSize); }  // how much of the list isn't seen
    float room() const;                                                    // for the thumb to move
    void placeThumb(float middle);
    void scrollBy(float thumbWay);

    bool touchBegan(engine::Touch&);
    void touchMoved(engine::Touch&);

    engine::Ref<engine::ScrollView> list;
    engine::ImageView* track = nullptr;
    engine::ImageView* thumb = nullptr;
    int direction = vertical;
    engine::Size contentSize;
    engine::Size viewSize;

    bool dragging = false;
    engine::Vec2 touchStart;
    float thumbStart = 0;
    engine::Vec2 offsetStart;
    engine::Ref<engine::TouchListener> listener;
};

// Two fixed pictures that show a place in something long.
class ScrollBarUI : public engine::Node {
 public:
    static ScrollBarUI* create(float length);
    void setButtonSize(float visibleShare);
    void setButtonPos(float fromTop);  // 0 … 1

 private:
    engine::NineSlice* thumb = nullptr;
    float length = 0;
    float travel = 0;
};
