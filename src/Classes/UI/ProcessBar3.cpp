#include "Classes/UI/ProcessBar3.h"

#include <algorithm>

void ProcessBar3::Fill::show(float share) {
    sprite->setVisible(share > 0);
    const float shown = std::min(share, 1.0f) * whole.width;
    sprite->setTextureRect({whole.x, whole.y, shown, whole.height});
}

ProcessBar3* ProcessBar3::create(const Pictures& background, const Pictures& fill, float width, int segments) {
    auto* bar = make<ProcessBar3>();
    bar->segments = std::max(segments, 1);
    bar->build(background, fill, width);
    bar->setPercentage(0);
    return bar;
}

void ProcessBar3::build(const Pictures& background, const Pictures& fill, float width) {
    const auto piece = [this](const std::string& picture) {
        Sprite* sprite = Sprite::create(picture);
        sprite->setAnchorPoint({0, 0});
        addChild(sprite);
        return sprite;
    };
    Sprite* backLeft = piece(background.left);
    left.sprite = piece(fill.left);
    Sprite* backMiddle = piece(background.middle);
    middle.sprite = piece(fill.middle);
    Sprite* backRight = piece(background.right);
    right.sprite = piece(fill.right);
    for (Fill* part : {&left, &middle, &right}) part->whole = part->sprite->getTextureRect();

    const Size leftEnd = backLeft->getContentSize();
    const Size rightEnd = backRight->getContentSize();
    const float middleWidth = backMiddle->getContentSize().width;
    const float room = width - leftEnd.width - rightEnd.width;
    float rightX = leftEnd.width + middleWidth;
    if (room > middleWidth) {
        const float stretch = static_cast<float>(ratio(room, middle.whole.width));
        backMiddle->setScaleX(stretch);
        middle.sprite->setScaleX(stretch);
        rightX = leftEnd.width + room;
        leftShare = static_cast<float>(ratio(leftEnd.width, width));
    } else {
        const float natural = leftEnd.width + middleWidth + rightEnd.width;
        setScaleX(static_cast<float>(ratio(width, natural)));
        leftShare = static_cast<float>(ratio(leftEnd.width, natural));
    }
    const float up = (leftEnd.height - left.whole.height) / 2;
    left.sprite->setPosition(leftEnd.width - left.whole.width, up);
    backMiddle->setPosition(leftEnd.width, 0);
    middle.sprite->setPosition(leftEnd.width, up);
    backRight->setPosition(rightX, 0);
    right.sprite->setPosition(rightX, up);
    setContentSize({width, rightEnd.height});
}

void ProcessBar3::setPercentage(float fraction) {
    const float segment = 1.0f / static_cast<float>(segments);
    fraction = std::clamp(fraction, 0.0f, 1.0f);
    while (fraction - segment > 0.00001f) fraction -= segment;  // a segment exactly filled is full
    fraction *= static_cast<float>(segments);

    left.show(static_cast<float>(ratio(fraction, leftShare)));
    middle.show(static_cast<float>(ratio(fraction - leftShare, 1 - 2 * leftShare)));
    right.show(static_cast<float>(ratio(fraction - (1 - leftShare), leftShare)));
}
