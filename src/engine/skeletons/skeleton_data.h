#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/drawing/texture.h"

namespace engine {

// What a skeleton file defines: bones, the slots on them, the skins that fill the slots, and the animations. Never
// changes once read; any number of figures move by it.

struct BoneData {
    std::string name;
    int parent = -1;  // always an earlier bone
    float x = 0;
    float y = 0;
    float rotation = 0;
    float scaleX = 1;
    float scaleY = 1;
    float length = 0;
    bool flipX = false;
    bool flipY = false;
    bool inheritScale = true;
    bool inheritRotation = true;
};

// One or two bones that reach for a target bone.
struct IkData {
    std::string name;
    std::vector<int> bones;
    int target = 0;
    float mix = 1;
    int bend = 1;
};

struct SlotData {
    std::string name;
    int bone = 0;
    Color4f color;
    std::string attachment;
    bool additive = false;
};

// An event's definition, and a key of an animation that was passed.
struct SkeletonEvent {
    std::string name;
    int i = 0;
    float f = 0;
    std::optional<std::string> s;
};

// A part of the atlas page. u, v, u2, v2 are its left, upper, right and lower edge there.
struct Region {
    Ref<Texture> texture;
    float u = 0;
    float v = 0;
    float u2 = 1;
    float v2 = 1;
    bool rotate = false;  // packed turned by 90° clockwise
    float offX = 0;       // from the untrimmed picture's left and lower edge
    float offY = 0;
    float width = 0;
    float height = 0;
    float origWidth = 0;  // untrimmed
    float origHeight = 0;
};

// What a slot can show.
struct Attachment {
    enum Kind { region, box, mesh, skinned };

    Kind kind = region;
    std::string name;
    std::string path;
    Color4f color;
    Region picture;

    // Regions. The corners are lower left, upper left, upper right, lower right, relative to the bone.
    float x = 0;
    float y = 0;
    float scaleX = 1;
    float scaleY = 1;
    float rotation = 0;
    float width = 0;
    float height = 0;
    float offset[8] = {};
    void updateOffsets();

    std::vector<float> vertices;  // boxes and meshes: x, y pairs
    std::vector<float> regionUV;  // meshes: 0…1 within the picture, from its upper left
    std::vector<float> uv;        // within the page; a region's corners too
    std::vector<float> weights;   // skinned: x, y, weight for each influence
    std::vector<int> bones;       // skinned: for each vertex the number of influences, then their bones
    std::vector<int> edges;
    std::vector<uint16_t> triangles;
    int hull = 0;
    void updateUV();
};

struct Skin {
    std::string name;
    std::map<std::pair<int, std::string>, std::unique_ptr<Attachment>> at;  // by slot index and key

    Attachment* find(int slot, Str key) const;
};

struct Skeleton;
using Fired = std::vector<SkeletonEvent>;

// What an animation does to one property.
struct Timeline : Interface {
    // Moves the figure from where it stands towards its state at `time`, by `alpha` of the way. Event keys after `last`
    // are added to the list, if there is one.
    virtual void apply(Skeleton&, float last, float time, Fired*, float alpha) const = 0;
};

struct Animation {
    std::string name;
    std::vector<std::unique_ptr<Timeline>> timelines;
    float duration = 0;

    void apply(Skeleton&, float last, float time, bool loop, Fired*, float alpha = 1) const;
};

struct SkeletonDef {
    std::string hash;
    std::string version;
    float width = 0;
    float height = 0;
    std::vector<BoneData> bones;
    std::vector<IkData> iks;
    std::vector<SlotData> slots;               // in drawing order
    std::vector<std::unique_ptr<Skin>> skins;  // may hold null entries
    Skin* defaultSkin = nullptr;
    std::vector<SkeletonEvent> events;
    std::vector<Animation> animations;

    // The first of exactly that name; -1 or null when there is none.
    int findBone(Str name) const;
    int findSlot(Str name) const;
    const Animation* findAnimation(Str name) const;
    Skin* findSkin(Str name) const;
};

struct SkeletonData;

// Hears of nodes that let go of shared data, and takes over their reference.
struct ISkeletonDataStory : Interface {
    virtual void removeSkeleton(SkeletonData*) = 0;
};

// A skeleton that nodes share, with the textures of its atlas.
struct SkeletonData : Object {
    std::unique_ptr<SkeletonDef> def;
    int id = 0;
    ISkeletonDataStory* story = nullptr;

    // File types: 0 JSON, 1 binary. Null, with a line in the log, when one of the files can't be read.
    static SkeletonData* create(const char* skeletonFile, const char* atlasFile, float scale, int id,
                                ISkeletonDataStory*, int fileType);

    // For a node that lets go: the reference goes to the story, or is released without one.
    void releaseSelf();
};

// Where the picture of a skeleton's atlas lies, which is its key among the textures too.
std::string skeletonPicture(Str skeletonFile);

}  // namespace engine
