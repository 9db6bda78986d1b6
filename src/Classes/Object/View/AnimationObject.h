#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "Classes/Object/Handler/AnimationLogicManager.h"
#include "Classes/Object/View/BaseGameObject.h"
#include "Classes/Template/CutSceneTemplate.h"
#include "world/battle_view.h"

// Wears skins, which hide slots of its skeleton or show other pictures in them.
class IKlSkinObj {
 public:
    virtual ~IKlSkinObj() = default;
    virtual void addKlSkin(const std::string& name) = 0;
    virtual void removeKlSkin(const std::string& name) = 0;
    virtual bool drawSkinSlot(Slot*) = 0;  // false: the skeleton draws it as it is
};

// The group that plays on one kind of track.
struct AnimationGroupState {
    enum Status { pending, playing, finished };

    int serial = 0;            // 0: idle
    unsigned spellTmplId = 0;  // whose handlers hear of it, also when the spell itself is gone
    qd::Id spellId = 0;
    std::string name;
    int index = 0;
    std::vector<Status> statuses;  // one an animation

    bool isRunning() const { return !statuses.empty() && statuses.front() != pending && statuses.back() != finished; }
    qd::GameSpell* getSpell() const;  // null when it isn't played for one, or that is gone
};

// The base of every skeleton on the battle field. It plays groups, named rows of animations, and calls the handlers
// that were installed for their starts, cues and ends; those of the group's spell win over the default ones.
class AnimationObject : public SkeletonNode, public BaseGameObject, public IKlSkinObj {
 public:
    // Only a main group goes on to its next animation; the others loop their first over it.
    enum TrackKind { mainTrack, extraTrack, specialTrack };
    struct AnimationGroup {
        int tag = mainTrack;
        std::vector<std::string> list;
    };
    using AnimationGroups = std::unordered_map<std::string, AnimationGroup>;

    explicit AnimationObject(SkeletonData*);  // without data it shows nothing
    ~AnimationObject() override;
    static AnimationObject* createWithData(SkeletonData*);  // null without data

    // --- Playing ---
    // Interrupts the group on the same kind of track. False, with one log line, when the group or its first animation
    // is missing; a missing animation counts as over in the next frame, so that no move hangs on it.
    virtual bool play(const std::string& group, float timeScale = 1, qd::GameSpell* spell = nullptr);
    virtual bool playSpell(qd::GameSpell*, float timeScale = 1);
    void interruptCurrentAnimationGroup();
    // For so long the stretch between the cues "singBegin" and "singEnd" is played again.
    void setCastBeforeTime(float seconds) { castBeforeTime = seconds; }
    bool hasAnimation(const std::string& name);

    qd::FighterView* asFighterView() { return &fighterView; }  // as the rules see it

    int nextAnimationIndex = -1;  // where the running group goes on instead of its next animation
    bool isSkillLooping = false;  // a move, or the object it has launched, wants its loop played again

    // --- Groups ---
    bool addAnimationGroup(const std::string& name, const AnimationGroup&);  // false: the name is taken
    void setAnimationCollection(const AnimationGroups& collection) { groups = collection; }
    const AnimationGroup* getAnimationGroup(const std::string& name) const;
    AnimationGroupState* getAnimationGroupState(int trackKind) { return &groupStates[trackKind]; }
    void clearAnimationGroupState(AnimationGroupState* state) { *state = {}; }
    void clearStatus();  // forgets all running groups; nobody is told

    // --- Handlers; spell record 0 is the default ---
    virtual void initAnimationHandlers();
    // By their registered names.
    void installGroupHandler(const std::string& group, const std::string& handler, unsigned spellTmplId = 0);
    void installAnimationHandler(const std::string& animation, const std::string& handler, unsigned spellTmplId = 0);
    void installStartHandler(const std::string& animation, const std::string& handler, unsigned spellTmplId = 0);
    void installEventHandler(const std::string& cue, const std::string& handler, unsigned spellTmplId = 0);
    // The groups and handlers that "tpl_animation_handler.json" has for a fighter.
    void installHandlerTemplates(qd::Id fighterId, unsigned fighterTmplId);

    bool setAnimationGroupHandler(Str name, std::unique_ptr<AnimationGroupHandler>, unsigned spellTmplId = 0);
    bool setAnimationHandler(Str name, std::unique_ptr<AnimationHandler>, unsigned spellTmplId = 0);
    bool setAnimationStartHandler(Str name, std::unique_ptr<AnimationStartHandler>, unsigned spellTmplId = 0);
    bool setAnimationEventHandler(Str name, std::unique_ptr<AnimationEventHandler>, unsigned spellTmplId = 0);
    AnimationEventHandler* getAnimationEventHandler(Str name, unsigned spellTmplId = 0) const;

    virtual void onAnimationStart(int track);
    virtual void onAnimationEnd(int track) {}
    virtual void onAnimationComplete(int track, int loopCount);
    virtual void onAnimationEvent(int track, const SkeletonEvent&);

    // --- Bones; a missing one is one log line and stands at the feet ---
    bool hasBone(const std::string& name);
    Vec2 getBoneNodePosition(const std::string& name);
    Vec2 getBoneWorldPosition(const std::string& name);
    Vec2 getBonePosition(const std::string& name);  // in the parent's space
    // Its x in the parent, its height in the skeleton, the view's depth.
    qd::GamePosition getBoneGamePosition(const std::string& name);
    // Where it is in game space: what is thrown starts here.
    qd::GamePosition getBoneLaunchPosition(const std::string& name);

    // --- Skins ---
    void addKlSkin(const std::string& name) override;
    void removeKlSkin(const std::string& name) override;
    bool drawSkinSlot(Slot*) override;

    // --- Over its head ---
    void showPopo(Node* parent, const std::string& text, float seconds);
    void hidePopo();
    void updatePopo(int z);  // -1: by its height on the screen
    Vec2 getPopoPos();
    void addStunEffect();
    void removeStunEffect();

    void setPosition(const Vec2&) override;
    void setPosition(float x, float y) override { setPosition(Vec2(x, y)); }
    void setVisible(bool) override;
    void removeChild(Node*, bool cleanup = true) override;
    void removeFromParentAndCleanup(bool cleanup) override;

    // --- Kept for other callers ---
    static AnimationObject* createWithFile(Str skeleton, Str atlas, float scale = 1);
    AnimationGroupHandler* getAnimationGroupHandler(Str name, unsigned spellTmplId = 0) const;
    void clearHandlers();

 protected:
    void faceAsOriented();  // mirrors the node
    virtual void reportMissing(const std::string& animation, int trackKind);

 private:
    struct ForRules : qd::FighterView {
        explicit ForRules(AnimationObject& view) : view(view) {}
        bool play(const std::string& group, bool loop, int track) override;
        void queue(const std::string& animation) override { view.addAnimation(0, animation, false); }
        void setVisible(bool visible) override { view.setVisible(visible); }
        void setUpdating(bool updating) override { updating ? view.scheduleUpdate() : view.unscheduleUpdate(); }
        qd::Point2D bone(const std::string& name) override;
        AnimationObject& view;
    };

    // By spell record, then by name.
    template <class Handler>
    using Handlers = std::map<unsigned, std::unordered_map<std::string, std::unique_ptr<Handler>>>;

    bool startAnimation(int trackKind, const std::string& name);
    void advanceGroup(bool toNext);
    void endGroup(AnimationGroupState&, GroupEnd reason);
    void onSingEnd();
    void loopPlayAnimationEvent(int track, const TrackEntry& saved);
    std::string problemKey(const std::string& name);

    ForRules fighterView{*this};
    int playSerial = 0;
    AnimationGroups groups;
    std::map<int, AnimationGroupState> groupStates;
    Handlers<AnimationStartHandler> startHandlers;
    Handlers<AnimationGroupHandler> groupHandlers;
    Handlers<AnimationHandler> completeHandlers;
    Handlers<AnimationEventHandler> eventHandlers;
    qd::SkinTemplate skin;  // all that it wears
    Weak<Node> bubble;
    float castBeforeTime = 0;
    float remainingCastTime = 0;
    std::optional<TrackEntry> singLoopPoint;
};

// Adds the groups of a file {"actionList": [{"name", "tag", "list"}, …]}; a name that is there stays as it is.
void loadAnimationGroups(const std::string& file, AnimationObject::AnimationGroups& into);

// A skeleton of the catalogue that plays one animation under the parent and then leaves. Null when either is missing.
SkeletonNode* playOnce(Node* parent, int skeletonId, const std::string& animation, Vec2 at = {}, int z = 0);
