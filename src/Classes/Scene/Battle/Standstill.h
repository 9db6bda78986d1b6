#pragma once

#include <vector>

#include "engine/engine.h"

class AnimationObject;
class BattleField;
class CutScene;
class Partner;

namespace qd {
struct CutSceneMsg;
}

// What holds a battle up: pause levels, the spotlight of a great move, and cut scenes.
class Standstill {
 public:
    using Node = engine::Node;
    // What stands still on the screen; a higher level also holds what the lower ones hold.
    static constexpr int enemiesPaused = 1;
    static constexpr int bulletsPaused = 2;
    static constexpr int friendsPaused = 3;
    static constexpr int everythingPaused = 5;
    // What stands still of the battle itself.
    static constexpr int instancePaused = 6;  // the server's replies still arrive
    static constexpr int worldPaused = 7;     // they wait, too

    explicit Standstill(BattleField&);
    ~Standstill();

    // --- Pause levels ---
    void setPauseLevel(int);
    int getPauseLevel() const { return pauseLevel; }
    bool isEverythingHeld() const { return pauseLevel >= everythingPaused; }
    void setGameInstancePauseLevel(int);
    void pauseAll(int instanceLevel);
    void resumeAll();
    void standStill();       // who walks, stops; before a pause that leaves the views moving
    void pauseIfFighting();  // with the pause screen: the back key, a hidden window, a lost server
    void onPause(bool withScreen);
    void onResume();
    void addControlObject(Node* node) { controlObjects.push_back(node); }  // the levels reach these; not kept alive
    void removeControlObject(Node* node) { std::erase(controlObjects, node); }
    void releaseActions();  // of a scene that goes while it is paused

    // --- One kind at a time, view and fighter together ---
    void handlerAvaterPauseStatus(bool resume);
    void handlerPartnerPauseStatus(bool resume, Partner* only = nullptr);
    void handlerMonsterPauseStatus(bool resume);
    void handlerThrowObjectPauseStatus(bool resume);
    void handlerControlObjectPauseStatus(bool resume);

    // --- The spotlight: all else stands still under a dark veil until the move ends ---
    bool createKingLayer();
    void handlerKing(AnimationObject*, bool end);
    bool hasKing() const { return !kings.empty(); }
    void raiseKings(bool raised);

    // --- Cut scenes ---
    void startCutScene(const qd::CutSceneMsg&);
    CutScene* cutScene() const { return runningCutScene; }
    bool isCameraFree() const { return !runningCutScene || cutSceneKeepsControl; }
    bool doesEndCutSceneRun() const { return endCutSceneRuns; }
    void removeCutScene();
    void onStartSceneEndCutScene(int cutSceneId);
    void onStopCutScene();
    void onShowConversation();

    // --- Kept for other callers ---
    int64_t getPauseLastTime() const;  // ms since everything was held

 private:
    void holdViews(int level);
    void showKingAni(AnimationObject*);

    BattleField& battle;
    int pauseLevel = 0;
    int64_t pauseStart = 0;
    std::vector<engine::Ref<Node>> pausedTargets;
    std::vector<Node*> controlObjects;
    Node* kingLayer = nullptr;
    std::vector<engine::Ref<AnimationObject>> kings;
    CutScene* runningCutScene = nullptr;
    int cutScenePauseLevel = 0;
    bool cutSceneKeepsControl = false;
    bool endCutSceneRuns = false;
};
