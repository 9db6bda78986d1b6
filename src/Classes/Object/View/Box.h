#pragma once

#include "Classes/Object/View/AnimationObject.h"

// A skeleton that can be tapped.
class AnimationSprite : public AnimationObject {
 public:
    explicit AnimationSprite(SkeletonData*);

    virtual void setTouchEnabled(bool on);
    bool isTouchEnabled() const { return touchListener; }
    virtual bool onTouchBegan(Touch&);
    virtual void onTouchEnded(Touch&);
    void addClickEventListener(Fn<AnimationSprite*> callback) { onClick = std::move(callback); }

 private:
    Ref<TouchListener> touchListener;
    Fn<AnimationSprite*> onClick;
};

// A chest of loot: it drops in, waits for a tap, opens and stays open.
class Box : public AnimationSprite {
 public:
    using AnimationSprite::AnimationSprite;
    static Box* create(int skeletonId, Node* layer);  // hidden; null without the skeleton

    virtual void initBox(Node* layer);
    void show();
    void beckon();  // an arrow over it, in front of all who stand there, until it opens
    void open();    // only once
    void destroy();
    void setGamePosition(const qd::GamePosition&);
    void setOrientation(qd::GameOrientation) override;
    qd::GamePosition getGameBoxWorldPosition() override { return boxWorldPositionOn(*this); }
    void onAnimationComplete(int track, int loopCount) override;

    Fn<Box*> openCallback;  // when the lid is up

 private:
    engine::Weak<Node> arrow;
};
