/*
 * Holds nodes that work out their own geometry or place others: clipping, polygons, partly shown
 * sprites, fading trails and parallax layers. The drawing ones find corners in their own or their
 * parent's space, take them to the world and hand them to the batch with the node's shown colour.
 * Clipping passes its stencil to the node tree instead, and parallax draws nothing itself but sets
 * its layers' positions whenever its place changes and again before drawing.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/log.h"
#include "engine/drawing/sprite.h"
#include "engine/widgets/tree.h"

namespace engine {
namespace {

// Adding 127 rounds to the nearest: 100 times 130 gives 51, where plain division would give 50.
// Two premultiplied colours give a premultiplied one.
Color4 multiplied(Color4 a, Color4 b) {
    const auto part = [](int x, int y) { return static_cast<uint8_t>((x * y + 127) / 255); };
    return {part(a.r, b.r), part(a.g, b.g), part(a.b, b.b), part(a.a, b.a)};
}

}  // namespace

// --- Clipping ---

ClipNode* ClipNode::create(Node* stencil) {
    auto* const node = make<ClipNode>();
    if (stencil && stencil->getParent()) {
        // The node is still returned, but without a stencil, and so does not clip.
        checkFailed(__FILE__, __func__, __LINE__, "the stencil has a parent already");
        return node;
    }
    node->stencil = stencil;
    NodeTree::setCompanion(*node, stencil);
    return node;
}

ClipNode::~ClipNode() { NodeTree::setCompanion(*this, nullptr); }

void ClipNode::setInverted(bool flag) { inverted = flag; }
bool ClipNode::clipsChildren() const { return stencil; }
bool ClipNode::isClipInverted() const { return inverted; }
// Follows the stencil without a check, so it may be called only while clipsChildren is true.
void ClipNode::drawClip(Batch& batch) { NodeTree::collect(*stencil, batch); }

// --- Shapes ---

void DrawNode::addPolygon(const std::vector<Vec2>& convex, Color4 fill, float outline, Color4 outlineColor) {
    if (convex.size() < 3) return;
    shapes.push_back({convex, fill});
    // The border comes after the fill in the list and is therefore drawn over it.
    if (outline > 0) addBorder(convex, outline, outlineColor);
}

void DrawNode::addBorder(const std::vector<Vec2>& corners, float width, Color4 color) {
    for (size_t i = 0; i < corners.size(); ++i) {
        const Vec2 from = corners[i];
        // The remainder leads from the last corner back to the first and so closes the outline.
        const Vec2 to = corners[(i + 1) % corners.size()];
        const float length = (to - from).length();
        // Two equal corners in a row have no direction, and the next step would divide by zero.
        if (length == 0) continue;
        // Half the width to either side, and as much beyond the ends, so that neighbours meet.
        const Vec2 along = (to - from) * (width / 2 / length);
        // The same length, turned a quarter to the left. From (0, 0) to (10, 0) at width 2, along
        // is (1, 0) and aside (0, 1), so the box runs from (-1, -1) to (11, 1).
        const Vec2 aside{-along.y, along.x};
        shapes.push_back({{from - along - aside, from - along + aside, to + along + aside, to + along - aside}, color});
    }
}

void DrawNode::clear() { shapes.clear(); }

void DrawNode::draw(Batch& batch) {
    const Transform& world = getWorldTransform();
    const Color4 shown = getShownColor();
    std::vector<Vertex> points;
    for (const Shape& shape : shapes) {
        const Color4 color =
            multiplied(premultiplied({shape.color.r, shape.color.g, shape.color.b}, shape.color.a), shown);
        points.clear();
        for (const Vec2 corner : shape.corners) points.push_back({world.apply(corner), {}, color});
        batch.addShape(nullptr, points, Blend::normal, getProgram());
    }
}

// --- Progress ---

ProgressTimer* ProgressTimer::create(Sprite* sprite) {
    auto* const timer = make<ProgressTimer>();
    timer->setAnchorPoint({0.5f, 0.5f});
    // An empty sprite replaces null, so the other methods need no check. Size, colour and opacity
    // are copied once here; later changes to them on the sprite do not reach the timer.
    timer->sprite = sprite ? sprite : Sprite::create();
    timer->setContentSize(timer->sprite->getContentSize());
    timer->setColor(timer->sprite->getColor());
    timer->setOpacity(timer->sprite->getOpacity());
    return timer;
}

Sprite* ProgressTimer::getSprite() const { return sprite; }
void ProgressTimer::setKind(Kind newKind) { kind = newKind; }
void ProgressTimer::setReversed(bool flag) { reversed = flag; }
void ProgressTimer::setMidpoint(Vec2 point) { midpoint = point; }
void ProgressTimer::setBarRate(Vec2 rate) { barRate = rate; }
// The comparison is false for NaN as well, which thus becomes 0.
void ProgressTimer::setPercentage(float percent) { percentage = percent > 0 ? std::min(percent, 100.0f) : 0; }
float ProgressTimer::getPercentage() const { return percentage; }

// Both give the corners of a shape within the unit square.
std::vector<Vec2> ProgressTimer::shownBar() const {
    // The shown stretch along one axis. Rate 0 keeps the full length, rate 1 follows the
    // percentage. At 30 percent and rate 1, middle 0 gives 0 to 0.3, middle 0.5 gives 0.35 to
    // 0.65, and middle 0 reversed gives 0.7 to 1, as the clamp pushes the stretch back inside the
    // square.
    const auto range = [this](float middle, float rate) {
        const float length = 1 - rate + rate * percentage / 100;
        const float start = std::clamp((reversed ? 1 - middle : middle) - length / 2, 0.0f, 1 - length);
        return std::pair(start, start + length);
    };
    const auto [left, right] = range(midpoint.x, barRate.x);
    const auto [bottom, top] = range(midpoint.y, barRate.y);
    return {{left, bottom}, {left, top}, {right, top}, {right, bottom}};
}

// Goes from the midpoint to the edge above it, past the corners swept so far, to the edge at the
// end angle. A quarter from the centre gives (0.5, 0.5), (0.5, 1), (1, 1), (1, 0.5). Angles run
// clockwise from the top, or the other way when reversed.
std::vector<Vec2> ProgressTimer::shownSector() const {
    const float fullTurn = 2 * std::numbers::pi_v<float>;
    const float end = fullTurn * percentage / 100;
    const float way = reversed ? -1 : 1;

    // Where the ray at an angle from the top leaves the square.
    const auto edgeAt = [this, way](float angle) {
        const Vec2 ray{way * std::sin(angle), std::cos(angle)};
        // How far the ray goes to the side it heads for, and next to the upper or lower edge; the
        // nearer one is where it leaves. A ray parallel to an edge gets a huge distance and so
        // never picks it.
        const float toSide = ray.x > 0 ? (1 - midpoint.x) / ray.x : ray.x < 0 ? -midpoint.x / ray.x : 1e9f;
        const float toEnd = ray.y > 0 ? (1 - midpoint.y) / ray.y : ray.y < 0 ? -midpoint.y / ray.y : 1e9f;
        return midpoint + ray * std::min(toSide, toEnd);
    };

    std::vector<std::pair<float, Vec2>> passed;
    for (const Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
        // With x as the first argument, the angle counts from the top. atan2 gives negative angles
        // for the second half turn, so the lower left corner seen from the centre moves from -135
        // to 225 degrees.
        float angle = std::atan2(way * (corner.x - midpoint.x), corner.y - midpoint.y);
        if (angle < 0) angle += fullTurn;
        if (angle < end) passed.push_back({angle, corner});
    }
    // The order in which corners are passed depends on the direction and the midpoint, and the
    // outline must follow it.
    std::sort(passed.begin(), passed.end(), [](const auto& a, const auto& b) { return a.first < b.first; });

    std::vector<Vec2> shape = {midpoint, edgeAt(0)};
    for (const auto& [angle, corner] : passed) shape.push_back(corner);
    shape.push_back(edgeAt(end));
    return shape;
}

void ProgressTimer::draw(Batch& batch) {
    // Also spares the sector at 0 percent, which would have no area.
    if (percentage <= 0 || !sprite->getTexture()) return;
    const Transform& world = getWorldTransform();
    const Color4 color = getShownColor();
    std::vector<Vertex> points;
    for (const Vec2 share : kind == bar ? shownBar() : shownSector()) {
        const Vertex point = sprite->pointAt(share);
        points.push_back({world.apply(point.at), point.uv, color});
    }
    batch.addShape(sprite->getTexture(), points, sprite->blend, getProgram(), sprite->uniforms);
}

// --- Trails ---

Streak* Streak::create(float fadeSeconds, float minSegment, float width, Color3 color, Str picture) {
    auto* const streak = make<Streak>();
    streak->fadeSeconds = fadeSeconds;
    streak->minSegment = minSegment;
    streak->width = width;
    streak->picture = SpriteFrames::get().picture(picture);
    streak->setColor(color);
    streak->scheduleUpdate();
    return streak;
}

void Streak::reset() { points.clear(); }
void Streak::setBlend(Blend newBlend) { blend = newBlend; }

// Ages and drops points before adding one. Points are kept in the parent's space, as getPosition
// gives them, which is why draw applies the parent's transform and not the node's own.
void Streak::update(float dt) {
    for (Point& point : points) point.age += dt;
    std::erase_if(points, [this](const Point& point) { return point.age >= fadeSeconds; });
    const Vec2 now = getPosition();
    const auto isFarEnough = [this, now] {
        const float moved = (now - points.back().at).length();
        // The first test keeps a resting node from piling up equal points when minSegment is 0.
        return moved > 0 && moved >= minSegment;
    };
    // Without a fade time no point is stored, so draw never divides by zero. The test for empty
    // must come first, as isFarEnough reads the last point.
    if (fadeSeconds > 0 && (points.empty() || isFarEnough())) points.push_back({now, 0});
}

namespace {

// The same way without corners. Where frames are few, the points of a flight lie far apart.
template <class Point>
std::vector<Point> rounded(const std::vector<Point>& line) {
    constexpr int parts = 5;
    constexpr float straight = 0.02f;  // radians
    // The line must hold at least one point; draw makes sure of two.
    std::vector<Point> curve{line.front()};
    // The unit direction from the point before to the point after, or to the sole neighbour at
    // either end. The lower bound on the length avoids dividing by zero when both coincide.
    const auto heading = [&line](size_t i) {
        const Vec2 along = line[std::min(i + 1, line.size() - 1)].at - line[i > 0 ? i - 1 : 0].at;
        return along * (1 / std::max(along.length(), 0.001f));
    };
    for (size_t i = 1; i < line.size(); ++i) {
        const Point &from = line[i - 1], &to = line[i];
        const float length = (to.at - from.at).length();
        const Vec2 start = heading(i - 1) * length, end = heading(i) * length;
        // The cross product over the squared length is the sine of the angle between the headings,
        // close to the angle itself when small. Below about one degree no points are added.
        const bool bends = std::abs(start.x * end.y - start.y * end.x) > straight * length * length;
        for (int part = 1; bends && part < parts; ++part) {
            const float t = float(part) / parts, rest = 1 - t;
            // A Hermite curve that leaves and arrives along the two headings. Halfway, at t = 0.5,
            // it is the mean of both points plus an eighth of start minus end.
            const Vec2 at = from.at * (rest * rest * (1 + 2 * t)) + to.at * (t * t * (1 + 2 * rest)) +
                            start * (t * rest * rest) - end * (t * t * rest);
            curve.push_back({at, from.age * rest + to.age * t});
        }
        curve.push_back(to);
    }
    return curve;
}

}  // namespace

void Streak::draw(Batch& batch) {
    // Works on a copy, so the node's present place ends the drawn trail without being stored
    // closer than minSegment allows.
    std::vector<Point> line = points;
    if (!line.empty() && line.back().at != getPosition()) line.push_back({getPosition(), 0});
    if (line.size() < 2) return;
    line = rounded(line);

    const Transform world = getParent() ? getParent()->getWorldTransform() : Transform();
    const Color4 shown = getShownColor();
    std::vector<Vertex> edges;
    std::vector<uint16_t> triangles;
    for (size_t i = 0; i < line.size(); ++i) {
        // Taken across both neighbours, so that the pieces before and after a point share one pair
        // of edge points and leave no gap.
        const Vec2 along = line[std::min(i + 1, line.size() - 1)].at - line[i > 0 ? i - 1 : 0].at;
        const Vec2 aside = Vec2(-along.y, along.x) * (width / 2 / std::max(along.length(), 0.001f));
        // From 1 when new towards 0. update has dropped points that reached fadeSeconds, so an age
        // of 0.5 out of 2 gives 0.75 and a strength of 191.
        const float left = 1 - line[i].age / fadeSeconds;
        const uint8_t strength = static_cast<uint8_t>(255 * left);
        const Color4 color = multiplied(shown, {strength, strength, strength, strength});
        // Runs from 0 at the oldest point to 1 at the newest, so the picture's top lies at the
        // tail.
        const float way = static_cast<float>(i) / static_cast<float>(line.size() - 1);
        edges.push_back({world.apply(line[i].at + aside), picture->uvAt(0, way), color});
        edges.push_back({world.apply(line[i].at - aside), picture->uvAt(1, way), color});
        if (i == 0) continue;
        const size_t first = 2 * (i - 1);
        // Point i owns vertices 2i and 2i + 1. Triangles 0 1 2 and 1 3 2 join the previous pair to
        // this one.
        for (const size_t corner : {0, 1, 2, 1, 3, 2}) triangles.push_back(static_cast<uint16_t>(first + corner));
    }
    batch.add(picture->texture, edges, triangles, blend, getProgram());
}

// --- Parallax ---

void ParallaxNode::addLayer(Node* layer, int z, Vec2 ratio, Vec2 offset) {
    addChild(layer, z);
    // Only a node that has really become a child is recorded, since placeLayers moves whatever is
    // in the list.
    if (!layer || layer->getParent() != this) return;
    shares.push_back({layer, ratio, offset});
    placeLayers();
}

Vec2& ParallaxNode::offsetOf(Node* layer) {
    for (Share& share : shares) {
        if (share.node == layer) return share.offset;
    }
    // An unknown layer gets a spare value, reset at each call, so writing to it moves nothing.
    static Vec2 nobodys;
    return nobodys = {};
}

void ParallaxNode::removeChild(Node* child, bool cleanup) {
    // Forgotten before it is removed, so that placeLayers no longer reaches for a child that may
    // be gone.
    std::erase_if(shares, [child](const Share& share) { return share.node == child; });
    Node::removeChild(child, cleanup);
}

void ParallaxNode::placeChanged() { placeLayers(); }
// An offset changed through offsetOf gives no notice; placing again here makes it take effect.
void ParallaxNode::beforeDrawing() { placeLayers(); }

void ParallaxNode::placeLayers() {
    // Makes up for the node's own movement, so that the layer moves by ratio times as much. At
    // position 100 and ratio 0.5 the layer is set 50 back; at scale 2 it is set 25 back, which the
    // scale turns into 50 again. Scale 0 leaves the plain offset instead of dividing by zero.
    const auto place = [](float position, float ratio, float offset, float scale) {
        return offset + (scale != 0 ? position * (ratio - 1) / scale : 0);
    };
    for (const Share& share : shares) {
        share.node->setPosition(Vec2(place(getX(), share.ratio.x, share.offset.x, getScaleX()),
                                     place(getY(), share.ratio.y, share.offset.y, getScaleY())));
    }
}

}  // namespace engine
