/*
 * Works out where an attachment's corners lie relative to its bone and which part of the atlas
 * page they show, and answers lookups by name in a skeleton's definition. The two updates
 * overwrite offset and uv from the attachment's other fields, so they have to run again after one
 * of those changes. Both list a region's corners in the same order, which ties position to
 * texture.
 */
#include "engine/skeletons/skeleton_data.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/seek.h"
#include "base/text.h"

namespace engine {

namespace {

auto* findNamed(auto& list, Str name) {
    const auto found = std::ranges::find(list, name, [](const auto& entry) -> Str { return entry.name; });
    return found == list.end() ? nullptr : &*found;
}

int indexOf(const auto& list, Str name) {
    const auto* found = findNamed(list, name);
    // The subtraction needs entries that lie side by side in memory, as a vector's do.
    return found ? static_cast<int>(found - list.data()) : -1;
}

// Where the packed part of an untrimmed picture lies when that is drawn `size` long around the middle.
std::pair<float, float> packedSpan(float size, float original, float packedOffset, float packedSize, float scale) {
    const auto shrink = static_cast<float>(ratio(size, original));
    // With size 100, original 200, offset 20, packed size 120, scale 1 and a ratio of 0.5, the
    // span runs from 10 - 50 = -40 to -40 + 60 = 20.
    const float first = (packedOffset * shrink - size / 2) * scale;
    return {first, first + packedSize * shrink * scale};
}

}  // namespace

void Attachment::updateOffsets() {
    const auto [left, right] = packedSpan(width, picture.origWidth, picture.offX, picture.width, scaleX);
    const auto [lower, upper] = packedSpan(height, picture.origHeight, picture.offY, picture.height, scaleY);
    const float radians = rotation * std::numbers::pi_v<float> / 180;
    const float cosine = std::cos(radians);
    const float sine = std::sin(radians);
    const float corners[8] = {left, lower, left, upper, right, upper, right, lower};
    for (int i = 0; i < 8; i += 2) {
        offset[i] = corners[i] * cosine - corners[i + 1] * sine + x;
        offset[i + 1] = corners[i] * sine + corners[i + 1] * cosine + y;
    }
}

void Attachment::updateUV() {
    const std::vector<float> corners = {0, 1, 0, 0, 1, 0, 1, 1};
    const std::vector<float>& inside = kind == region ? corners : regionUV;
    const float across = picture.u2 - picture.u;
    const float down = picture.v2 - picture.v;
    uv.resize(inside.size());
    for (size_t i = 0; i + 1 < inside.size(); i += 2) {
        const float right = inside[i];
        const float below = inside[i + 1];
        // A turned picture swaps the axes: its upper left corner (0, 0) lands at (u2, v), and
        // going down the picture moves left on the page.
        uv[i] = picture.rotate ? picture.u2 - below * across : picture.u + right * across;
        uv[i + 1] = picture.v + (picture.rotate ? right : below) * down;
    }
}

Attachment* Skin::find(int slot, Str key) const { return base::seek(at, {slot, key}); }

int SkeletonDef::findBone(Str name) const { return indexOf(bones, name); }

int SkeletonDef::findSlot(Str name) const { return indexOf(slots, name); }

const Animation* SkeletonDef::findAnimation(Str name) const { return findNamed(animations, name); }

Skin* SkeletonDef::findSkin(Str name) const {
    // Null entries have to be passed over before the name is read.
    const auto found = std::ranges::find_if(skins, [&](const auto& skin) { return skin && skin->name == name; });
    return found == skins.end() ? nullptr : found->get();
}

}  // namespace engine
