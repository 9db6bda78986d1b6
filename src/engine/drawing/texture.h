#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/math.h"
#include "base/object.h"
#include "base/value.h"

namespace engine {
using namespace base;

// A picture in memory. Its colours are premultiplied, its first row is the upper one.
struct Texture : Object {
    std::string key;
    Size pixels;           // in points: a file of 144 dots an inch has two pixels for each, 72 or no note means one
    int format = 0;        // 14: ETC, never on a desktop
    bool standIn = false;  // shown as a box with the key on it, because the picture is missing

    Texture();
    ~Texture() override;

    // The drawing context's name for it; the picture moves there at its first use. 0 without a context.
    unsigned handle();
    // So that it stays smooth when it is drawn far smaller. Only for a picture whose sides are powers of two.
    void keepSmallerCopies();

 private:
    friend struct Textures;
    struct Inner;
    std::unique_ptr<Inner> inner;
};

// All pictures, each loaded once. A key is the path as it was first asked for.
struct Textures {
    static Textures& get();

    // Null when there is no such file or it can't be read.
    Texture* load(Str path);
    Texture* find(Str key) const;
    // Decodes in the background and always answers on the main thread: at once when the picture is here, with null when
    // it failed.
    void loadAsync(Str path, Fn<Texture*> done);
    // Answers come in the frames' main-thread step; this waits until all are on their way there.
    void waitForDecoding();

    // Takes plain colours, not premultiplied. A texture of that key stays the same object and gets the new picture.
    Texture* add(Str key, int width, int height, const uint8_t* rgba);
    // Changes a part of a texture that came through add().
    void paint(Texture*, int x, int y, int width, int height, const uint8_t* rgba);
    Texture* white();

    // The box that stands for a missing or broken picture. Logs and remembers the name once.
    Texture* standIn(Str name, Size size = {48, 48});
    bool hasStandIn(Str name) const;
    // All names that got one, in order.
    const std::vector<std::string>& missing() const;

    void remove(Str key);
    void removeUnused();

 private:
    Textures();
    ~Textures();
    struct Inner;
    std::unique_ptr<Inner> inner;
};

// A part of a texture, as a sheet lists it.
struct SpriteFrame : Object {
    std::string name;
    Ref<Texture> texture;
    Rect rect;             // pixels from the texture's upper left, with the size of the upright picture
    bool rotated = false;  // packed turned by 90° clockwise: it covers height × width
    Vec2 offset;           // from the untrimmed picture's middle to the trimmed one's, y up
    Size sourceSize;       // untrimmed

    // The texture coordinates of a point of the upright part, given as shares of its size from the upper left.
    Vec2 uvAt(float fromLeft, float fromTop) const;
};

struct SpriteFrames {
    static SpriteFrames& get();

    // The sheet's picture has the same path with ".png", unless one is given. Adding a sheet again changes nothing.
    void addSheet(Str plist, Texture* picture = nullptr);
    SpriteFrame* find(Str name) const;
    // The frame of that name, else the whole file, else a stand-in: never null. "" gives an empty frame.
    SpriteFrame* picture(Str name);
    void removeSheet(Str plist);
    void removeUnused();

 private:
    SpriteFrames();
    ~SpriteFrames();
    struct Inner;
    std::unique_ptr<Inner> inner;
};

// Frames shown one after the other.
struct FrameAnimation : Object {
    std::vector<Ref<SpriteFrame>> frames;
    float secondsPerFrame = 0;
    bool restoreFrame = false;  // at the end the frame shown before comes back

    // The pattern holds one number, as in "effect/1_%04d.png".
    static FrameAnimation* create(const char* pattern, int first, int last, float secondsPerFrame, bool restoreFrame);
};

struct FrameAnimations {
    static FrameAnimations& get();

    void add(FrameAnimation*, Str name);
    FrameAnimation* find(Str name) const;
    void clear();

 private:
    std::map<std::string, Ref<FrameAnimation>> animations;
};

}  // namespace engine
