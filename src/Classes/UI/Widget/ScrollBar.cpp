#include "Classes/UI/Widget/ScrollBar.h"

#include <algorithm>
#include <cmath>

#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/SpriteFactory.h"

using namespace engine;

namespace {

constexpr Insets ends{0, 8, 0, 8};

}  // namespace

ScrollBar* ScrollBar::create(Str trackPicture, Str thumbPicture, ScrollView* list, int direction) {
    ScrollBar* bar = make<ScrollBar>();
    bar->passOpacityOn();
    bar->list = list;
    bar->direction = direction;
    bar->contentSize = list->getInnerContainerSize();
    bar->viewSize = list->getContentSize();
    for (auto [part, picture] : {std::pair{&bar->track, trackPicture}, {&bar->thumb, thumbPicture}}) {
        *part = SpriteFactory::getInstance()->createImageView(picture);
        (*part)->setInsets(direction == vertical ? ends : Insets{8, 0, 8, 0});
        bar->addChild(*part);
    }
    Size size = bar->track->getContentSize();
    if (direction == vertical) {
        size.height = bar->viewSize.height;
        bar->track->setPosition(size.width / 2, 0);
    } else {
        size.width = bar->viewSize.width;
        bar->track->setPosition(0, -size.height / 2);
    }
    bar->track->setContentSize(size);
    bar->thumb->setPosition(bar->track->getPosition());
    bar->setContentSize(size);
    bar->updateSlider();
    return bar;
}

void ScrollBar::addWithin(Node* frame, ScrollView* list) {
    ScrollBar* bar = create(ResourceName::pictureScrollBarBg2, ResourceName::pictureScrollBar2, list, vertical);
    bar->setPosition(frame->getContentSize().width - 4, frame->getContentSize().height / 2);
    bar->setScaleY(0.95f);
    frame->addChild(bar, list->getLocalZOrder() + 1);
}

float ScrollBar::room() const { return along(viewSize) - along(thumb->getContentSize()); }

void ScrollBar::updateSlider() {
    const float share = static_cast<float>(ratio(along(viewSize), along(contentSize)));
    Size size = thumb->getContentSize();
    (direction == vertical ? size.height : size.width) = along(viewSize) * std::min(share, 1.0f);
    thumb->setContentSize(size);
    setVisible(share > 0 && share < 1);
}

void ScrollBar::placeThumb(float middle) {
    if (std::abs(middle) > room() / 2 + 0.01f) return;  // pulled past the end: it stays
    direction == vertical ? thumb->setY(middle) : thumb->setX(middle);
}

void ScrollBar::update(float) {
    const Size content = list->getInnerContainerSize();
    if (std::abs(content.width - contentSize.width) > 0.00001f ||
        std::abs(content.height - contentSize.height) > 0.00001f) {
        contentSize = content;
        updateSlider();
    }
    if (hidden() <= 0) return;
    const float fromMiddle = along(getTargetContentOffset()) / hidden() + 0.5f;
    placeThumb((direction == vertical ? -fromMiddle : fromMiddle) * room());
}

void ScrollBar::scrollBy(float thumbWay) {
    const float way = static_cast<float>(ratio(thumbWay, room())) * hidden();
    const Vec2 offset = direction == vertical ? Vec2{0, offsetStart.y - way} : Vec2{offsetStart.x + way, 0};
    setTargetContentOffset(offset, false);
}

// --- The finger ---

void ScrollBar::onEnter() {
    Node::onEnter();
    scheduleUpdate();
    listener = Ref<TouchListener>::adopt(new TouchListener);
    listener->onTouchBegan = [this](Touch& touch) { return touchBegan(touch); };
    listener->onTouchMoved = [this](Touch& touch) { touchMoved(touch); };
    listener->onTouchEnded = [this](Touch&) { dragging = false; };
    listener->onTouchCancelled = listener->onTouchEnded;
    Input::get().add(listener, this);
}

void ScrollBar::onExit() {
    Node::onExit();
    Input::get().remove(listener);
    unscheduleUpdate();
    dragging = false;
}

bool ScrollBar::touchBegan(Touch& touch) {
    if (!isShown() || getOpacity() == 0) return false;
    const Vec2 point = toLocal(touch.now);
    if (!track->getBoundingBox().contains(point)) return false;
    touchStart = touch.now;
    thumbStart = along(thumb->getPosition());
    offsetStart = getTargetContentOffset();
    dragging = thumb->getBoundingBox().contains(point);
    if (!dragging) {
        const float half = along(thumb->getContentSize()) / 2;
        scrollBy(along(point) - thumbStart + (along(point) > 0 ? -half : half));
    }
    return true;
}

void ScrollBar::touchMoved(Touch& touch) {
    if (!dragging) return;
    const float way = along(toLocal(touch.now)) - along(toLocal(touchStart));
    scrollBy(std::clamp(thumbStart + way, -room() / 2, room() / 2) - thumbStart);
}

// --- Two fixed pictures ---

ScrollBarUI* ScrollBarUI::create(float length) {
    ScrollBarUI* bar = make<ScrollBarUI>();
    bar->length = length;
    NineSlice* track = NineSlice::create("ui/scrollbar_1.png", {});
    track->setAnchorPoint({0, 0});
    track->setScaleY(length / track->getContentSize().height);
    bar->addChild(track);
    bar->thumb = NineSlice::create("ui/scrollbar_2.png", {});
    bar->thumb->setAnchorPoint({0, 1});
    bar->thumb->setPosition(0, length);
    bar->addChild(bar->thumb);
    bar->setButtonSize(1);
    return bar;
}

void ScrollBarUI::setButtonSize(float visibleShare) {
    thumb->setScaleY(length / thumb->getContentSize().height * visibleShare);
    travel = length - length * visibleShare;
}

void ScrollBarUI::setButtonPos(float fromTop) { thumb->setY(length - fromTop * travel); }
