/*
 * Keeps the pieces that sheets cut out of textures and finds them by name. A sheet's frames go
 * into one shared table, and a second table notes which names each sheet brought, so that both can
 * be cleared together. A name that no sheet brought gets a frame around a whole texture, made on
 * the spot and not entered in the table. Frame animations take their pictures through the same
 * lookup, so a sheet has to be added before an animation is created from its frames.
 */
#include <algorithm>
#include <cstdlib>
#include <unordered_map>

#include "base/files.h"
#include "base/log.h"
#include "base/seek.h"
#include "engine/drawing/texture.h"

namespace engine {
namespace {

// "12 3.5": exactly as many numbers as asked for.
template <size_t n>
bool readNumbers(const Value& text, float (&numbers)[n]) {
    const std::string copy = text.asText();
    const char* at = copy.c_str();
    for (float& number : numbers) {
        char* end = nullptr;
        number = std::strtof(at, &end);
        // strtof leaves end where it began when it finds no number, so "12" fails in the second
        // round when two are asked for.
        if (end == at) return false;
        at = end;
    }
    // Anything left over fails too: "1 2 3" read as two numbers stops before " 3".
    return *at == 0;
}

// Gives null for a frame to be reported as broken. The rect is required; offset and size may be
// absent, but a malformed one rejects the frame.
Ref<SpriteFrame> readFrame(Str name, const Value& data, Texture* picture) {
    float rect[4];
    if (!readNumbers(data["rect"], rect)) return nullptr;
    float offset[2] = {0, 0};
    if (!data["offset"].isNull() && !readNumbers(data["offset"], offset)) return nullptr;
    float size[2] = {rect[2], rect[3]};
    if (!data["size"].isNull() && !readNumbers(data["size"], size)) return nullptr;

    Ref<SpriteFrame> frame = Ref<SpriteFrame>::adopt(new SpriteFrame);
    frame->name = name;
    frame->texture = picture;
    frame->rect = {rect[0], rect[1], rect[2], rect[3]};
    frame->rotated = data["rotated"].asBool();
    frame->offset = {offset[0], offset[1]};
    frame->sourceSize = {size[0], size[1]};

    // A rotated frame lies on its side in the texture while its rect keeps the upright measures:
    // 10 by 30 covers 30 by 10 there.
    const float covered[2] = {frame->rotated ? rect[3] : rect[2], frame->rotated ? rect[2] : rect[3]};
    // The range in which the upper left corner may lie: a frame that covers 30 of a picture 100
    // wide may start at 0 to 70.
    const Rect inside = {0, 0, picture->pixels.width - covered[0], picture->pixels.height - covered[1]};
    const bool fits = rect[2] >= 0 && rect[3] >= 0 && inside.contains({rect[0], rect[1]});
    return fits || picture->standIn ? frame : nullptr;
}

Ref<SpriteFrame> wholePicture(Str name, Texture* texture) {
    Ref<SpriteFrame> frame = Ref<SpriteFrame>::adopt(new SpriteFrame);
    frame->name = name;
    frame->texture = texture;
    if (texture) frame->sourceSize = texture->pixels;
    frame->rect = {0, 0, frame->sourceSize.width, frame->sourceSize.height};
    return frame;
}

// The last dot counts as the start of an ending unless a slash follows it: "ui/stars.plist" gives
// "ui/stars.png", but "v1.2/stars" gives "v1.2/stars.png".
std::string pictureOfSheet(Str plist) {
    const size_t dot = plist.rfind('.');
    return plist.substr(0, dot == std::string::npos || plist.find('/', dot) != std::string::npos ? plist.size() : dot) +
           ".png";
}

// Puts the number in place of the pattern's "%d" or "%04d".
std::string numbered(Str pattern, int number) {
    const size_t mark = pattern.find('%');
    const size_t end = pattern.find('d', mark);
    if (mark == std::string::npos || end == std::string::npos) return pattern;
    // atoi stops at the "d": "%04d" gives 4 and turns 7 into "0007", while "%d" gives 0 and so no
    // padding.
    const size_t width = static_cast<size_t>(std::clamp(std::atoi(pattern.c_str() + mark + 1), 0, 20));
    std::string digits = std::to_string(number);
    if (digits.size() < width) digits.insert(0, width - digits.size(), '0');
    return pattern.substr(0, mark) + digits + pattern.substr(end + 1);
}

}  // namespace

// Takes shares of the upright picture. When rotated, the picture's top edge runs down the right
// side of its area: for a rect of 10 by 30 the upper left corner is at (30, 0) from the rect's
// start and the upper right at (30, 10).
Vec2 SpriteFrame::uvAt(float fromLeft, float fromTop) const {
    if (!texture || texture->pixels.width <= 0 || texture->pixels.height <= 0) return {};
    const Vec2 point = rotated ? Vec2(rect.height * (1 - fromTop), rect.width * fromLeft)
                               : Vec2(rect.width * fromLeft, rect.height * fromTop);
    return {(rect.x + point.x) / texture->pixels.width, (rect.y + point.y) / texture->pixels.height};
}

struct SpriteFrames::Inner {
    std::unordered_map<std::string, Ref<SpriteFrame>> frames;
    std::unordered_map<std::string, std::vector<std::string>> sheets;  // what each brought
};

SpriteFrames::SpriteFrames() : inner(std::make_unique<Inner>()) {}
SpriteFrames::~SpriteFrames() = default;

SpriteFrames& SpriteFrames::get() {
    // Made at the first call and never deleted, so it can still be used while other static objects
    // are destroyed.
    static auto* only = new SpriteFrames;
    return *only;
}

void SpriteFrames::addSheet(Str plist, Texture* picture) {
    if (inner->sheets.contains(plist)) return;
    const Value sheet = Files::get().readPropertyList(plist);
    const ValueMap& frames = sheet["frames"].asMap();
    // The entry is made before the sheet is known to be good. An unreadable sheet is therefore
    // read and reported once, until removeSheet takes the entry out.
    std::vector<std::string>& names = inner->sheets[plist];
    if (frames.empty()) {
        const bool saidAlready = sheet.isNull() && Files::get().exists(plist);
        if (!saidAlready) logError("%s: no sheet of pictures", plist.c_str());
        return;
    }
    if (!picture) picture = Textures::get().load(pictureOfSheet(plist));
    if (!picture) picture = Textures::get().standIn(pictureOfSheet(plist));

    std::string broken;
    for (const auto& [name, data] : frames) {
        if (Ref<SpriteFrame> frame = readFrame(name, data, picture)) {
            inner->frames[name] = frame;
            names.push_back(name);
        } else {
            broken += " " + name;
        }
    }
    if (!broken.empty()) logError("%s: broken frames:%s", plist.c_str(), broken.c_str());
}

SpriteFrame* SpriteFrames::find(Str name) const { return base::seek(inner->frames, name); }

// Names outside the table get a new frame at each call. An empty name gives a frame without a
// texture, not null.
SpriteFrame* SpriteFrames::picture(Str name) {
    if (SpriteFrame* frame = find(name)) return frame;
    Textures& textures = Textures::get();
    Texture* texture = nullptr;
    if (!name.empty()) {
        texture = textures.hasStandIn(name) ? nullptr : textures.load(name);
        if (!texture) texture = textures.standIn(name);
    }
    const Ref<SpriteFrame> frame = wholePicture(name, texture);
    // The local Ref lets go on return. This extra hold, given up later through autorelease, keeps
    // the frame alive for the caller, who must retain it to keep it longer.
    frame->retain();
    frame->autorelease();
    return frame;
}

void SpriteFrames::removeSheet(Str plist) {
    const auto sheet = inner->sheets.extract(plist);
    if (sheet.empty()) return;
    for (const std::string& name : sheet.mapped()) inner->frames.erase(name);
}

void SpriteFrames::removeUnused() {
    // A count of 1 means that the table alone holds the frame. This has to come before the sheets
    // are checked, as they are judged by which names are gone.
    std::erase_if(inner->frames, [](const auto& entry) { return entry.second->refCount() == 1; });
    // A sheet that lost frames is read again when it is added again.
    std::erase_if(inner->sheets, [this](const auto& sheet) {
        return std::any_of(sheet.second.begin(), sheet.second.end(), [this](Str name) { return !find(name); });
    });
}

FrameAnimation* FrameAnimation::create(const char* pattern, int first, int last, float secondsPerFrame,
                                       bool restoreFrame) {
    auto* animation = make<FrameAnimation>();
    animation->secondsPerFrame = secondsPerFrame;
    animation->restoreFrame = restoreFrame;
    // Both ends count: 1 to 3 gives three frames. A last number below the first gives an animation
    // without frames.
    for (int number = first; number <= last; ++number) {
        animation->frames.push_back(SpriteFrames::get().picture(numbered(pattern, number)));
    }
    return animation;
}

FrameAnimations& FrameAnimations::get() {
    static auto* only = new FrameAnimations;
    return *only;
}

void FrameAnimations::add(FrameAnimation* animation, Str name) { animations[name] = animation; }

FrameAnimation* FrameAnimations::find(Str name) const { return base::seek(animations, name); }

void FrameAnimations::clear() { animations.clear(); }

}  // namespace engine
