#pragma once

#include <memory>
#include <string>
#include <vector>

#include "base/scheduler.h"
#include "engine/action.h"
#include "engine/drawing/draw.h"

namespace engine {

// A place in the tree of what is shown: where it stands, how it looks, its children, actions and timers.
// A position places the anchor, measured from the parent's lower left content corner. Degrees turn clockwise.
struct Node : Object {
    Node();
    ~Node() override;
    virtual bool init() { return true; }

    // --- The tree ---
    // A node that has a parent is refused: hold a Ref and remove it first, without clean-up.
    void addChild(Node*);
    void addChild(Node*, int z);
    void addChild(Node*, int z, int tag);
    Node* getParent() const;
    virtual void removeChild(Node*, bool cleanup = true);
    void removeAllChildren(bool cleanup = true);
    virtual void removeFromParentAndCleanup(bool cleanup);
    void removeFromParent() { removeFromParentAndCleanup(true); }

    // A copy, by z, then by order of adding.
    std::vector<Ref<Node>> getChildren() const;
    // Direct children only; null when missing.
    Node* getChildByName(Str) const;
    Node* getChildByTag(int) const;
    // "a/b/c", each a direct child of the one before.
    template <class T = Node>
    T* getChild(Str path) const {
        return dynamic_cast<T*>(findPath(path));
    }

    // --- Place ---
    virtual void setPosition(const Vec2&);
    virtual void setPosition(float x, float y);
    Vec2 getPosition() const;
    void setX(float);
    float getX() const;
    void setY(float);
    float getY() const;
    void setScale(float);
    void setScale(float x, float y);
    float getScale() const;
    void setScaleX(float);
    float getScaleX() const;
    void setScaleY(float);
    float getScaleY() const;
    void setRotation(float degrees);
    float getRotation() const;
    void setAnchorPoint(Vec2);
    Vec2 getAnchorPoint() const;
    virtual void setContentSize(const Size&);
    virtual Size getContentSize() const;

    Vec2 toWorld(Vec2) const;
    Vec2 toLocal(Vec2) const;
    Vec2 toWorldFromAnchor(Vec2) const;
    Rect getBoundingBox() const;  // in the parent's space
    const Transform& getWorldTransform() const;

    // --- Looks ---
    virtual void setVisible(bool);
    bool isVisible() const;
    virtual void setOpacity(uint8_t);
    uint8_t getOpacity() const;
    virtual void setColor(Color3);
    Color3 getColor() const;
    // On stage, and visible with all ancestors.
    virtual bool isShown() const;
    // Whether an ancestor clips this node away at a world point.
    bool isClippedAt(Vec2 world) const;
    // The colour to draw with: premultiplied, with the opacity that widgets above pass on.
    Color4 getShownColor() const;

    // Children below 0 are drawn before their parent, the others after it.
    void setLocalZOrder(int);
    int getLocalZOrder() const;
    // Sorts over the whole scene first; each node's own.
    void setGlobalZOrder(float);
    float getGlobalZOrder() const;

    void setTag(int);
    int getTag() const;  // -1: none
    void setName(Str);
    Str getName() const;

    // Kept for you, never used here.
    void* userData = nullptr;
    Ref<Object> userObject;
    float zCoordinate = 0;

    // --- Life on the stage; overrides call the base ---
    virtual void onEnter();
    virtual void onEnterTransitionDidFinish();
    virtual void onExit();
    // Stops this node's timers, actions, touch and key listeners, not its children's.
    virtual void pause();
    virtual void resume();
    bool isOnStage() const;
    bool isPaused() const;
    // What kind of node it is; never its name.
    virtual std::string describe() const;

    // --- Time ---
    virtual void update(float dt);
    void scheduleUpdate();
    void unscheduleUpdate();
    void schedule(Str key, Fn<float>, Every = {});
    void unschedule(Str key);
    bool isScheduled(Str key) const;

    // The first step comes in the next frame.
    Action runAction(Action);
    void stopAction(const Action&);
    void stopActionByTag(int);
    void stopAllActions();
    Action getActionByTag(int) const;
    bool hasActions() const;

    // --- Drawing ---
    virtual void draw(Batch&);
    virtual void setProgram(Program*);

 protected:
    // Where children live: the node itself, or a scroll view's inner container.
    virtual Node* holder();
    // A node that clips its children draws here what they may be seen through. Nothing drawn: nothing clipped.
    virtual bool clipsChildren() const { return false; }
    virtual void drawClip(Batch&) {}
    virtual bool isClipInverted() const { return false; }
    // The position or the scale has changed.
    virtual void placeChanged() {}
    // Once a frame, before any place in the tree below is read for drawing.
    virtual void beforeDrawing() {}
    // From now on the opacity multiplies down the tree, as a widget's does.
    void passOpacityOn();
    Program* getProgram() const;

 private:
    friend struct NodeTree;
    friend class Painter;
    Node* findPath(Str) const;
    struct Inner;
    std::unique_ptr<Inner> inner;
};

// Scenes and layers are as large as the window.
struct Scene : Node {
    Scene();
};

struct Layer : Node {
    Layer();
};

struct ColorLayer : Layer {
    // Without a size it fills the window.
    static ColorLayer* create(Color4, Size = {});
    void draw(Batch&) override;
};

}  // namespace engine
