#include "Classes/UI/looks.h"

#include <algorithm>

#include "Classes/UI/ResourceName.h"
#include "Classes/UI/Widget/ScrollBar.h"
#include "Classes/Utils/SpriteFactory.h"

void showPicture(ImageView* view, Str picture) { SpriteFactory::getInstance()->loadTexture(view, picture); }

void placeBehind(Node* node, const Node* before, float gap) {
    const float width = before->getContentSize().width * before->getScaleX();
    node->setX(before->getX() + width * (1 - before->getAnchorPoint().x) + gap);
}

void pulse(Node* node) {
    constexpr int pulseTag = 7102;
    if (node->getActionByTag(pulseTag).get()) return;
    const float size = node->getScale();
    node->setScale(1.4f * size);
    node->runAction(backOut(scaleTo(0.3f, size)))->setTag(pulseTag);
}

void showReady(Widget* button, bool isReady) {
    button->setColor(isReady ? Color3{255, 255, 255} : Color3{190, 190, 190});
}

void hangFromTop(Node* beam) { beam->setY(Director::get().getWindowSize().height / 2); }

Node* addRailAbove(ScrollView* row) {
    const Size size = row->getContentSize();
    ScrollBar* bar =
        ScrollBar::create(ResourceName::pictureScrollBarBg, ResourceName::pictureScrollBar, row, ScrollBar::horizontal);
    bar->setPosition(size.width / 2, size.height + 10);
    bar->setScale(-0.5f, 1);
    Node* ends = make<Node>();
    for (const float side : {-1.0f, 1.0f}) {
        ImageView* knob = SpriteFactory::getInstance()->createImageView(ResourceName::pictureScrollBarIcon);
        knob->setPosition(bar->getX() + side * (size.width / 4 + knob->getContentSize().width / 2), bar->getY());
        ends->addChild(knob);
    }
    row->getParent()->addChild(bar);
    row->getParent()->addChild(ends);
    return ends;
}

void scrollRowTo(ScrollView* row, float x) {
    const float farthest = std::min(0.0f, row->getContentSize().width - row->getInnerContainerSize().width);
    row->setContentOffset({std::clamp(x, farthest, 0.0f), 0});
}
