#pragma once

#include <deque>

#include "Classes/Template/CutSceneTemplate.h"
#include "engine/engine.h"

class BossShow;
class CutSceneBlackFrame;
class TalkConversation;

// Plays a script of timed steps over a battle or a screen. Its owner adds it, calls update() each frame, and removes it
// on "StopCutScene". A tap closes a conversation that waits; a finger held down plays the rest three times as fast.
class CutScene : public engine::Node {
 public:
    using Str = engine::Str;

    static CutScene* create(const std::vector<qd::CutSceneStep>&, int durationMs, bool swallowTouches,
                            int touchPriority);
    CutScene(const std::vector<qd::CutSceneStep>&, int durationMs, bool swallowTouches, int touchPriority);
    ~CutScene() override;

    // --- For its owner ---
    void setControlState(bool playerKeepsControl);  // without control, black bars frame it
    void update(float seconds) override;
    void autoHideConversation(float seconds = 1);  // after that, as if it had been tapped
    void destroy() {}
    void removeFromParentAndCleanup(bool cleanup) override;  // when the bars have slid away
    void onExit() override;

    // --- For its steps ---
    void hold() { held = true; }  // the script's clock only
    void waitForTap() { held = waitingForTap = true; }
    void goOn() { held = waitingForTap = false; }
    void showConversation(Str name, Str words, Str picture, int direction);
    void hideConversation();
    void showBossShow(int id);
    void hideBossShow();

 private:
    void showBlackFrame();
    bool onTouchBegan();
    void onTouchEnded();
    void setPlaySpeed(float);

    std::deque<engine::Value> steps;  // still to run, in order
    const int durationMs;
    int elapsedMs = 0;
    bool held = false;
    bool waitingForTap = false;
    bool controlState = true;
    bool touching = false;
    engine::Ref<engine::TouchListener> touchListener;
    TalkConversation* conversation = nullptr;
    CutSceneBlackFrame* blackFrame = nullptr;
    BossShow* bossShow = nullptr;
};
