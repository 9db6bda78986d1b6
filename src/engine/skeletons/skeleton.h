#pragma once

#include <functional>
#include <map>

#include "engine/node.h"
#include "engine/skeletons/skeleton_data.h"

namespace engine {

// --- The pose ---

struct Bone {
    const BoneData* data = nullptr;
    float x = 0;
    float y = 0;
    float rotation = 0;
    float scaleX = 1;
    float scaleY = 1;
    bool flipX = false;
    bool flipY = false;
    float turned = 0;  // the rotation after the constraints

    // In the skeleton's space, as of the last updateWorldTransform().
    float worldX = 0;
    float worldY = 0;
    float m00 = 1;
    float m01 = 0;
    float m10 = 0;
    float m11 = 1;
    float worldRotation = 0;
    float worldScaleX = 1;
    float worldScaleY = 1;
    bool worldFlipX = false;
    bool worldFlipY = false;
};

struct Slot {
    const SlotData* data = nullptr;
    Bone* bone = nullptr;
    Color4f color;
    Attachment* attachment = nullptr;
    float attachmentTime = 0;
    std::vector<float> deform;  // meshes: moved vertices; skinned ones: an offset for each influence
};

struct IkPose {
    const IkData* data = nullptr;
    float mix = 1;
    int bend = 1;
};

// One figure's pose. It begins as the file sets it up, and nothing resets it later: an animation changes only what it
// has keys for.
struct Skeleton {
    explicit Skeleton(const SkeletonDef&);
    Skeleton(const Skeleton&) = delete;  // points into itself
    Skeleton& operator=(const Skeleton&) = delete;

    const SkeletonDef* def;
    std::vector<Bone> bones;
    std::vector<Slot> slots;
    std::vector<Slot*> drawOrder;
    std::vector<IkPose> iks;
    Skin* skin = nullptr;  // looked in before the default one
    Color4f color;
    float time = 0;

    // Null when there is none.
    Bone* findBone(Str name);
    Slot* findSlot(Str name);

    // Shows what the skins have under that key in the slot, or nothing.
    void setAttachment(Slot&, Str key);
    void show(Slot&, Attachment*);

    void updateWorldTransform();
    // x, y pairs in the skeleton's space.
    std::vector<float> worldVertices(const Attachment&, const Slot&) const;
    void worldVertices(const Attachment&, const Slot&, std::vector<float>& into) const;

 private:
    void placeBone(Bone&);
    void placeBones(size_t first);
    void reach(const IkPose&);
    void reach(const IkPose&, Bone& upper, Bone& lower, const Bone& target);
};

// --- Tracks ---

// An animation that plays on a track. Everything may be changed while it does.
struct TrackEntry {
    const Animation* animation = nullptr;
    bool loop = false;
    float delay = 0;      // of a queued one: the time of the one before at which it starts
    float time = 0;       // grows on over the rounds of a loop
    float lastTime = -1;  // up to here the keys have fired
    float endTime = 0;
    float timeScale = 1;
    Fn<int /*loopCount*/> onComplete;
};

struct TrackListener : Interface {
    virtual void trackStarted(int track) = 0;
    virtual void trackEnded(int track) = 0;
    virtual void trackCompleted(int track, int loopCount) = 0;
    virtual void trackFired(int track, const SkeletonEvent&) = 0;

    // Asked after each call: whether the figure still moves.
    virtual bool goesOn() const = 0;
    // Kept alive while the state works, for a call may let go of all.
    virtual Object* owner() const = 0;
};

// Plays animations on numbered tracks; later tracks win. Without a listener nothing is told, not even to the entries.
struct AnimationState {
    explicit AnimationState(const SkeletonDef&, TrackListener* = nullptr);
    AnimationState(const AnimationState&) = delete;
    AnimationState& operator=(const AnimationState&) = delete;

    float timeScale = 1;

    // Unknown names: a line in the log, null, and the track plays on.
    TrackEntry* setAnimation(int track, Str name, bool loop);
    // Plays `delay` seconds after the end, or the running round, of what is on the track; at once when nothing is.
    TrackEntry* addAnimation(int track, Str name, bool loop, float delay = 0);
    TrackEntry* getCurrent(int track) const;  // null when nothing plays
    void clearTrack(int track);
    void clearTracks();
    // The time from one animation to the other; none at first.
    void setMix(Str from, Str to, float seconds);

    // One step: first all states of a figure advance, then they are applied.
    void advance(float dt);
    void apply(Skeleton&);

 private:
    using Entry = std::unique_ptr<TrackEntry>;
    struct Track {
        Entry current;
        std::vector<Entry> queue;
        Entry fading;  // the one before, while the two are mixed
        float mixTime = 0;
        float mixLength = 0;
        int emptyRounds = 0;    // of an animation without length
        bool advanced = false;  // set in the middle of a step, an animation waits for the next
        bool ending = false;
    };

    Entry createEntry(Str name, bool loop) const;
    void replaceCurrent(int index, Track&, Entry next);
    void advance(int index, Track&, float dt);
    void apply(int index, Track&, Skeleton&);
    void complete(int index, Track&, TrackEntry&);
    int endedRounds(Track&, const TrackEntry&) const;
    bool stillPlays(const Track&, const TrackEntry&) const;
    void retire(Entry);
    void tell(auto call);
    Ref<Object> keepOwner() const;

    const SkeletonDef& def;
    TrackListener* listener;
    std::map<int, Track> tracks;
    std::map<std::pair<const Animation*, const Animation*>, float> mixes;
    std::vector<Entry> retired;  // a caller may still hold them: freed with the next step
    bool telling = false;
};

// --- The node ---

// Shows a skeleton and plays its animations. It moves by itself from its creation on, also while hidden. Its space is
// the skeleton's; the anchor has no effect.
struct SkeletonNode : Node {
    explicit SkeletonNode(SkeletonData*);  // without data it shows nothing
    ~SkeletonNode() override;

    static SkeletonNode* createWithData(SkeletonData*);  // null without data
    static SkeletonNode* createWithFiles(Str skeleton, Str atlas, int fileType, float scale = 1);

    Skeleton& getSkeleton() { return skeleton; }
    Rect getSkeletonBox() const;  // around all that is drawn, in the node's space

    // The main animations. Only they call back.
    AnimationState* getState() { return &state; }
    TrackEntry* setAnimation(int track, Str name, bool loop) { return state.setAnimation(track, name, loop); }
    TrackEntry* addAnimation(int track, Str name, bool loop, float delay = 0) {
        return state.addAnimation(track, name, loop, delay);
    }
    Fn<int /*track*/> onStart;
    Fn<int /*track*/> onEnd;
    Fn<int /*track*/, int /*loopCount*/> onComplete;
    Fn<int /*track*/, const SkeletonEvent&> onEvent;

    // Two more sets of animations that play at the same time: the extra ones win over the main ones, the special ones
    // over both. Create before use.
    void createExtraAnimationState();
    void destroyExtraAnimationState();
    TrackEntry* setExtraAnimation(int track, Str name, bool loop);
    void clearExtraTracks();
    void createSpecialAnimationState();
    TrackEntry* setSpecialAnimation(int track, Str name, bool loop);
    void clearSpecialTracks();

    float timeScale = 1;
    bool premultiplied = true;
    Blend blend = Blend::normal;

    // Asked for each slot before it is drawn; true: it was drawn or stays hidden. The batch is there meanwhile.
    std::function<bool(Slot&)> drawSlot;
    Batch* batch = nullptr;

    void update(float dt) override;
    void draw(Batch&) override;

    // --- Kept for other callers ---
    static SkeletonNode* createWithBinaryFile(Str skeleton, Str atlas, float scale = 1);
    void clearExtraTrack(int track);
    void destroySpecialAnimationState();
    void clearSpecialTrack(int track);

 protected:
    void drawAttachment(Batch&, const Slot&);

 private:
    struct Callbacks : TrackListener {
        explicit Callbacks(SkeletonNode& node) : node(node) {}
        void trackStarted(int track) override;
        void trackEnded(int track) override;
        void trackCompleted(int track, int loopCount) override;
        void trackFired(int track, const SkeletonEvent&) override;
        bool goesOn() const override;
        Object* owner() const override { return &node; }

        SkeletonNode& node;
        bool needsStage = false;  // the step began on the stage and stops when the node leaves it
    };

    bool step(float dt);

    SkeletonData* data;
    Skeleton skeleton;
    Callbacks callbacks;
    AnimationState state;
    std::unique_ptr<AnimationState> extra;
    std::unique_ptr<AnimationState> special;
    std::vector<float> corners;  // kept between frames for their memory
    std::vector<Vertex> vertices;
};

}  // namespace engine
