/*
 * Turns frames, each a texture plus the part of it to show, into textured triangles: one quad for
 * a sprite, a grid of nine cells for a nine slice. A change of picture, texture or part ends in
 * setFrame, which swaps the frame, takes over its texture and resizes the node. The resize runs
 * place, which works out the corners in node space, and draw moves them into the world only after
 * a change. A nine slice shares that frame but works out its points at every draw.
 */
#include "engine/drawing/sprite.h"

#include <algorithm>

#include "engine/drawing/label.h"
#include "engine/widgets/tree.h"

namespace engine {
namespace {

// The trimmed part's lower left corner in the untrimmed picture.
Vec2 partCorner(const SpriteFrame& frame) {
    // The offset runs from the centre of the untrimmed picture to the centre of the part. With a
    // source width of 100, a part 60 wide and an offset of 5, the corner lies at 20 + 5 = 25.
    return {(frame.sourceSize.width - frame.rect.width) / 2 + frame.offset.x,
            (frame.sourceSize.height - frame.rect.height) / 2 + frame.offset.y};
}

Size sizeOf(const Rect& rect) { return {rect.width, rect.height}; }

}  // namespace

Sprite::Sprite() : frame(make<SpriteFrame>()) { setAnchorPoint({0.5f, 0.5f}); }
Sprite::~Sprite() = default;

Sprite* Sprite::create(Str picture) {
    SpriteFrame* const frame = SpriteFrames::get().picture(picture);
    Sprite* const sprite = create(frame->texture, frame->rect);
    // The call above treats the part as a picture of its own, without trimming. Setting the named
    // frame brings back its untrimmed size and offset.
    sprite->setFrame(frame);
    return sprite;
}

Sprite* Sprite::create(Texture* texture, const Rect& part) {
    auto* const sprite = make<Sprite>();
    sprite->initWithTexture(texture, part);
    return sprite;
}

bool Sprite::initWithTexture(Texture* picture, const Rect& part) {
    // Has to come first: it installs a frame for the whole texture, which setTextureRect then
    // copies and narrows.
    setTexture(picture);
    setTextureRect(part);
    return true;
}

void Sprite::setPicture(Str picture) {
    const Size before = getContentSize();
    SpriteFrame* const shown = SpriteFrames::get().picture(picture);
    setFrame(shown);
    if (shown->texture && shown->texture->standIn && before != Size{}) setContentSize(before);
}

void Sprite::setTexture(Texture* picture) {
    auto* const whole = make<SpriteFrame>();
    whole->texture = picture;
    if (picture) whole->sourceSize = picture->pixels;
    whole->rect = {0, 0, whole->sourceSize.width, whole->sourceSize.height};
    setFrame(whole);
}

Texture* Sprite::getTexture() const { return texture; }

void Sprite::setFrame(SpriteFrame* shown) {
    // Null becomes an empty frame, so frame can be read without a check. It must be in place
    // before setContentSize, which leads to place and pointAt.
    frame = shown ? shown : make<SpriteFrame>();
    texture = frame->texture;
    setContentSize(frame->sourceSize);
}

SpriteFrame* Sprite::getFrame() const { return frame; }

void Sprite::setMirrored(bool flag) {
    mirrored = flag;
    place();
}

bool Sprite::isMirrored() const { return mirrored; }
void Sprite::setBlend(Blend newBlend) { blend = newBlend; }

void Sprite::setTextureRect(const Rect& part, bool keepSize) {
    const Vec2 corner = partCorner(*frame);
    const Size size = getContentSize();
    // Changes a copy, because the current frame may be in use elsewhere, for instance by whoever
    // passed it to setFrame.
    auto* const changed = make<SpriteFrame>(*frame.get());
    changed->rect = part;
    changed->offset = {};
    if (keepSize) {
        // Holds the part's lower left corner still. If a full part of a picture 100 wide is cut to
        // 40, centring would put it at 30, so the offset becomes 0 - 30 = -30 and the corner stays
        // at 0.
        changed->offset = corner - partCorner(*changed);
    } else {
        changed->sourceSize = sizeOf(part);
    }
    setFrame(changed);
    if (keepSize) setContentSize(size);
}

Rect Sprite::getTextureRect() const { return frame->rect; }

void Sprite::setUniform(Str name, float value) { setUniform({name, {value, 0}, false}); }
void Sprite::setUniform(Str name, Vec2 value) { setUniform({name, value, true}); }

void Sprite::setUniform(Uniform uniform) {
    // Dropping the old entry first leaves one value per name.
    std::erase_if(uniforms, [&uniform](const Uniform& known) { return known.name == uniform.name; });
    uniforms.push_back(std::move(uniform));
}

void Sprite::setContentSize(const Size& size) {
    // The node must know its size before place runs, since pointAt reads it from there.
    Node::setContentSize(size);
    place();
}

void Sprite::place() {
    const Vec2 shares[4] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    for (size_t i = 0; i < 4; ++i) corners[i] = pointAt(shares[i]);
    NodeTree::of(*this).looksChanged = true;
}

Vertex Sprite::pointAt(Vec2 share) const {
    const Size size = Node::getContentSize();
    const Size source = frame->sourceSize;
    // An empty source gives a stretch of 1 instead of a division by zero. With a source width of
    // 100, a content width of 200 and a centred part 40 wide, the right edge lies at (30 + 40) * 2
    // = 140, or mirrored at 200 - 140 = 60.
    const float stretchX = source.width > 0 ? size.width / source.width : 1;
    const float stretchY = source.height > 0 ? size.height / source.height : 1;
    const Vec2 corner = partCorner(*frame);
    Vertex point;
    point.at = {(corner.x + share.x * frame->rect.width) * stretchX,
                (corner.y + share.y * frame->rect.height) * stretchY};
    if (mirrored) point.at.x = size.width - point.at.x;
    // Shares count up from the bottom but texture rows count down from the top, hence 1 - share.y.
    point.uv = frame->uvAt(share.x, 1 - share.y);
    return point;
}

void Sprite::draw(Batch& batch) {
    if (!texture) return;
    if (NodeTree::takeChange(*this)) {
        const Transform& world = getWorldTransform();
        const Color4 color = getShownColor();
        for (size_t i = 0; i < 4; ++i) shown[i] = {world.apply(corners[i].at), corners[i].uv, color};
    }
    batch.addQuad(texture, shown, blend, NodeTree::of(*this).program, uniforms);
    if (texture->standIn) drawLabel(batch, texture->key, getWorldTransform(), Node::getContentSize(), getShownColor());
}

// Overwrites the caller's points with world positions and the node's colour, so the same array
// must not be passed twice.
void Sprite::addTriangles(Batch& batch, std::span<Vertex> points, std::span<const uint16_t> triangles) const {
    const Transform& world = getWorldTransform();
    const Color4 color = getShownColor();
    for (Vertex& point : points) point = {world.apply(point.at), point.uv, color};
    batch.add(frame->texture, points, triangles, blend, getProgram(), uniforms);
}

// --- Nine slices ---

NineSlice* NineSlice::create(Str picture, Insets insets) {
    auto* const slices = make<NineSlice>();
    SpriteFrame* const frame = SpriteFrames::get().picture(picture);
    slices->initWithTexture(frame->texture, frame->rect);
    slices->setFrame(frame);
    slices->setInsets(insets);
    return slices;
}

NineSlice* NineSlice::create(Str picture, const Rect& part, const Rect& middle) {
    auto* const slices = create(picture, Insets{});
    const Rect whole = slices->getTextureRect();
    slices->setTextureRect({whole.x + part.x, whole.y + part.y, part.width, part.height});
    // The right and bottom insets are what the middle leaves over: a part 30 wide with a middle at
    // 10 that is 8 wide gives left 10 and right 12.
    slices->setInsets(
        {middle.x, middle.y, part.width - middle.x - middle.width, part.height - middle.y - middle.height});
    return slices;
}

void NineSlice::setInsets(Insets newInsets) { insets = newInsets; }

void NineSlice::draw(Batch& batch) {
    const SpriteFrame& frame = *getFrame();
    const Size size = getContentSize();
    const Size part = sizeOf(frame.rect);
    if (!frame.texture || part.width <= 0 || part.height <= 0) return;
    if (frame.texture->standIn) return Sprite::draw(batch);

    // Corners shrink when there is no room for them.
    const float shrinkX = std::min(1.0f, size.width / std::max(insets.left + insets.right, 1.0f));
    const float shrinkY = std::min(1.0f, size.height / std::max(insets.top + insets.bottom, 1.0f));
    // Insets of 30 and 30 in a width of 40 shrink by 40 / 60 to 20 each, so the two inner columns
    // meet and don't cross.
    const float x[4] = {0, insets.left * shrinkX, size.width - insets.right * shrinkX, size.width};
    const float y[4] = {size.height, size.height - insets.top * shrinkY, insets.bottom * shrinkY, 0};
    const float u[4] = {0, insets.left / part.width, 1 - insets.right / part.width, 1};
    // These cuts use the unshrunk insets, so a squeezed corner still shows its whole picture. Row
    // 0 is the top: y starts at the full height where v starts at 0.
    const float v[4] = {0, insets.top / part.height, 1 - insets.bottom / part.height, 1};

    Vertex points[16];
    for (size_t row = 0; row < 4; ++row) {
        for (size_t column = 0; column < 4; ++column) {
            const float at = isMirrored() ? size.width - x[column] : x[column];
            points[row * 4 + column] = {{at, y[row]}, frame.uvAt(u[column], v[row]), {}};
        }
    }
    std::vector<uint16_t> triangles;
    for (uint16_t row = 0; row < 3; ++row) {
        for (uint16_t column = 0; column < 3; ++column) {
            const auto first = static_cast<uint16_t>(row * 4 + column);
            // Points run four to a row, so first is the cell's upper left and first + 4 its lower
            // left. The last cell starts at 10 and reaches 15.
            for (const int corner : {4, 0, 1, 4, 1, 5}) triangles.push_back(static_cast<uint16_t>(first + corner));
        }
    }
    addTriangles(batch, points, triangles);
}

}  // namespace engine
