#pragma once

#include <string>

#include "Classes/Scene/SceneConfig.h"
#include "engine/engine.h"

using namespace engine;

// An entrance of the town: a skeleton that stirs now and then, and raises the event named by its tag when it is tapped.
// Fingers find it between its bones "collisionLD" and "collisionRT", and on its label if it has one.
class SpineClick : public Node {
 public:
    static SpineClick* create(const SceneFunctionEnter&);  // null when its skeleton is missing
    explicit SpineClick(SceneFunctionEnter entrance) : entrance(std::move(entrance)) {}

    bool init() override;
    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

 private:
    void addLabel();
    void addClickPanel();

    void play(const std::string& animation, bool loop);
    void stir(float dt);
    void oncomplete();
    void onSpecialEventHappen();
    void onSpecialEventDisappear();

    bool press();  // false while a finger lies on any entrance
    void letGo(bool lifted);
    void onPanelTouch(const Touch&, TouchType);
    bool onTouchBegan2(const Touch&);  // these four: on the label
    void onTouchMoved2(const Touch&);
    void onTouchEnded2() { letGo(true); }
    void onTouchCancelled2() { letGo(false); }

    static inline bool _isDealing = false;  // some entrance is pressed

    const SceneFunctionEnter entrance;
    SkeletonNode* building = nullptr;
    SkeletonNode* label = nullptr;
    Listeners specialEvents;
    std::string playing;
    bool isSpecial = false;
    bool isMeasured = false;
    bool isPressed = false;  // it is this one
    float movedDistance = 0;
    float restedSeconds = 0;
};
