// The bases of spell and effect objects. The running battle knows each of them for as long as it lives, so that a pause
// reaches them all.
#pragma once

#include "Classes/Object/View/AnimationObject.h"

class ControlAnimationObject : public AnimationObject {
 public:
    explicit ControlAnimationObject(SkeletonData*);
    ~ControlAnimationObject() override;
    static ControlAnimationObject* createWithData(SkeletonData*);  // null without data
};

class ControlNode : public Node {
 public:
    ControlNode();
    ~ControlNode() override;
};

class ControlSprite : public Sprite {
 public:
    ControlSprite();
    ~ControlSprite() override;
    static ControlSprite* create(Str picture);  // null when there is no such file
};
