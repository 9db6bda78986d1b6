/*
 * Draws bars of progress, two kinds from three pieces and one from stretched pictures. With
 * pieces, addTrack has to run before addFilling and clip, because it measures the left end and the
 * middle they work with. setPercentage turns a fraction into a place among equal steps, and clip
 * spreads that over the pieces by cutting their texture rectangles. The layered bar also lets a
 * faint trail follow after a delay.
 */
#include "Classes/UI/Widget/ProcessBar3.h"

#include <algorithm>

#include "Classes/UI/Widget/NumericLabel.h"
#include "Classes/Utils/SpriteFactory.h"
#include "Classes/Utils/UITools.h"

namespace {

constexpr float trailSeconds = 0.4f;
constexpr uint8_t trailOpacity = 128;

float share(float part, float whole) { return static_cast<float>(ratio(part, whole)); }

float widthOf(const Node* node) { return node->getContentSize().width; }

// Where a fraction lies among equal steps. A step that is exactly filled is full; the next hasn't begun.
struct Step {
    int index = 0;
    float filled = 0;
};

Step stepAt(float fraction, int steps) {
    const float size = 1.0f / static_cast<float>(steps);
    Step step{0, std::clamp(fraction, 0.0f, 1.0f)};
    // With 4 steps 0.6 becomes 0.35, then 0.1, which is index 2 filled to 0.4. 0.5 stops at index
    // 1, filled to 1. The small tolerance keeps rounding from opening a further step, and the
    // index stays below the number of steps.
    for (; step.filled - size > 0.00001f && step.index + 1 < steps; ++step.index) step.filled -= size;
    step.filled /= size;
    return step;
}

// Past the last style or colour they begin again.
const ThreePieceBar::Pictures& picturesOf(const ResourceName::BarStyles& styles, unsigned style, unsigned colour) {
    const auto& colours = styles[style % styles.size()];
    return colours[colour % colours.size()];
}

}  // namespace

// --- Three pieces ---

void ThreePieceBar::Piece::show(float part) const {
    sprite->setVisible(part > 0);
    // Cuts from the stored full rectangle, not from the current one, so repeated calls don't
    // shrink the piece further.
    sprite->setTextureRect({whole.x, whole.y, std::clamp(part, 0.0f, 1.0f) * whole.width, whole.height});
}

ThreePieceBar::Pieces ThreePieceBar::addPieces(const Pictures& pictures, uint8_t opacity) {
    const auto add = [&](Str picture) {
        Sprite* sprite = SpriteFactory::getInstance()->createSprite(picture);
        sprite->setAnchorPoint({0, 0});
        sprite->setOpacity(opacity);
        addChild(sprite);
        return Piece{sprite, sprite->getTextureRect()};
    };
    return {add(pictures.left), add(pictures.middle), add(pictures.right)};
}

// The middle is stretched; where there isn't even room for it as it is, the whole bar is squeezed.
ThreePieceBar::Pieces ThreePieceBar::addTrack(const Pictures& pictures, float width) {
    const Pieces track = addPieces(pictures, 255);
    leftEnd = track.left.sprite->getContentSize();
    const float ends = leftEnd.width + widthOf(track.right.sprite);
    // Ends of 20 each and a middle of 30: a width of 200 stretches the middle to 160 and leaves
    // the scale at 1. A width of 50 keeps 30, and the bar of 70 is scaled by 50 / 70.
    middleWidth = std::max(width - ends, widthOf(track.middle.sprite));
    setScaleX(share(width, ends + middleWidth));
    leftShare = share(leftEnd.width, ends + middleWidth);

    track.middle.sprite->setScaleX(share(middleWidth, widthOf(track.middle.sprite)));
    track.middle.sprite->setX(leftEnd.width);
    track.right.sprite->setX(leftEnd.width + middleWidth);
    setContentSize({width, track.right.sprite->getContentSize().height});
    return track;
}

ThreePieceBar::Pieces ThreePieceBar::addFilling(const Pictures& pictures, uint8_t opacity) {
    const Pieces filling = addPieces(pictures, opacity);
    const Size left = filling.left.sprite->getContentSize();
    const float y = (leftEnd.height - left.height) / 2;
    // The left end is pushed against the seam with the middle, so a filling narrower than the
    // track's end leaves its gap on the outside.
    filling.left.sprite->setPosition(leftEnd.width - left.width, y);
    filling.middle.sprite->setScaleX(share(middleWidth, widthOf(filling.middle.sprite)));
    filling.middle.sprite->setPosition(leftEnd.width, y);
    filling.right.sprite->setPosition(leftEnd.width + middleWidth, y);
    return filling;
}

void ThreePieceBar::clip(const Pieces& filling, float fraction) const {
    // Both ends are taken to be equally wide. With a leftShare of 0.1, a fraction of 0.55 fills
    // the left piece, shows 0.45 / 0.8 of the middle and hides the right one.
    filling.left.show(share(fraction, leftShare));
    filling.middle.show(share(fraction - leftShare, 1 - 2 * leftShare));
    filling.right.show(share(fraction - (1 - leftShare), leftShare));
}

// --- In segments ---

ProcessBar3* ProcessBar3::create(const Pictures& background, const Pictures& fill, float width, int segments) {
    auto* bar = make<ProcessBar3>();
    // At least one segment, as stepAt divides by the number.
    bar->segments = std::max(segments, 1);
    bar->track = bar->addTrack(background, width);
    bar->filling = bar->addFilling(fill);
    bar->setPercentage(0);
    return bar;
}

void ProcessBar3::setPercentage(float fraction) {
    // Only the place within the current segment is shown: with 4 segments 0.6 fills the bar to
    // 0.4.
    shown = stepAt(fraction, segments).filled;
    clip(filling, shown);
}

void ProcessBar3::repaint(Piece& piece, Str picture) {
    SpriteFactory::getInstance()->addSpriteFrames(picture);
    piece.sprite->setPicture(picture);
    // The new picture has its own rectangle; with the old one, clip would cut out the wrong part.
    piece.whole = piece.sprite->getTextureRect();
    clip(filling, shown);
}

// --- In layers ---

ProcessBar3M::ProcessBar3M(int style, int background, float width, int layerCount) {
    addTrack(picturesOf(ResourceName::g_hp_bgs_types, style, background), width);
    for (int i = 0; i < std::max(layerCount, 1); ++i) {
        const Pictures& colour = picturesOf(ResourceName::g_hp_fores_types, style, i);
        // Braces are evaluated from left to right, so the faint trail is added first and lies
        // under its solid filling.
        layers.push_back({addFilling(colour, trailOpacity), addFilling(colour)});
    }
    if (layerCount > 1) {
        layerLabel = make<NumericLabel>(Align::right, &digits::commonWhite, "x", -5.0f);
        layerLabel->setPosition(width - 80, (getContentSize().height - layerLabel->getContentSize().height) / 2);
        addChild(layerLabel, 100);
    }
    setPercentage(1);
}

void ProcessBar3M::setPercentage(float fraction) {
    const Step step = stepAt(fraction, static_cast<int>(layers.size()));
    top = step.index;
    for (int i = 0; i < std::ssize(layers); ++i) {
        // With 4 layers 0.6 fills layers 0 and 1, shows 0.4 of layer 2 and empties layer 3.
        const float filled = i < top ? 1 : i == top ? step.filled : 0;
        clip(layers[i].solid, filled);
        // The top layer's trail keeps its old length until the delayed call, which is what makes
        // the loss visible.
        if (i != top) clip(layers[i].trail, filled);
    }
    delayDo(this, [this, step] { backgroudPercent(step.filled, step.index); }, trailSeconds);
    // Counts the layers below the top one, so a full bar of 4 shows "x3".
    if (layerLabel) layerLabel->setString("x" + std::to_string(top));
}

// A layer that was used up meanwhile keeps no trail.
void ProcessBar3M::backgroudPercent(float fraction, int layer) {
    if (layer == top) clip(layers[layer].trail, fraction);
}

// --- Stretched ---

ProcessScale9SpriteBar* ProcessScale9SpriteBar::create(Str fillPicture, Str backgroundPicture, const Size& size) {
    constexpr float border = 3;
    auto* bar = make<ProcessScale9SpriteBar>();
    const auto add = [&](Str picture, float corner, float inside) {
        SpriteFactory::getInstance()->addSpriteFrames(picture);
        NineSlice* part = NineSlice::create(picture, {corner, corner, corner, corner});
        // A bar of 100 by 20 gets a background of that size and a filling of 94 by 14 at (3, 3).
        part->setContentSize({size.width - 2 * inside, size.height - 2 * inside});
        part->setAnchorPoint({0, 0});
        part->setPosition(inside, inside);
        bar->addChild(part);
        return part;
    };
    add(backgroundPicture, 20, 0);
    bar->fill = add(fillPicture, 0, border);
    bar->setContentSize(size);
    return bar;
}

// The anchor at the left edge makes the filling shrink towards the left.
void ProcessScale9SpriteBar::setPercentage(float fraction) { fill->setScaleX(std::clamp(fraction, 0.0f, 1.0f)); }
