#pragma once

#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Scene/Battle/BattleFieldView.h"
#include "Classes/Scene/Battle/Field/DynamicArrows.h"
#include "Classes/Scene/Battle/Field/FieldEffects.h"
#include "Classes/Scene/Battle/Field/IncrementalInitializer.h"

// The scene of one battle. The simulation decides; the scene sets the parts up, one step a frame, lets the avatar walk
// in, moves them each frame, and tells them what it hears.
class BattleFieldScene final : public Layer, public BattleField {
 public:
    using Node = engine::Node;
    static constexpr int tag = 1;  // in the running scene

    static Scene* createScene(const BattleStart&);
    static BattleFieldScene* getRuningInstance() { return static_cast<BattleFieldScene*>(running); }

    explicit BattleFieldScene(const BattleStart&);
    ~BattleFieldScene() override;
    bool init() override;
    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

 private:
    // The steps of the set-up.
    bool commonInit();
    bool createController();
    bool enterInstance();

    // Each frame.
    void followState(float dt);
    void enterSceneEvent();
    void endEntering(SceneState next);

    // Who answers what is heard: battle_listeners.cpp.
    void addCustomEventListeners();
    void listenToPauses();
    void listenToField();
    void listenToEnd();
    void onVoiceSetChanged();

    IncrementalInitializer initializer;
    bool waitingBegun = false;
    engine::Fn<> onceInside;  // a cut scene that waits until she has come in
    Weak<Node> curtain;       // until field, HUD and mode are ready
    Listeners listeners;
    FieldEffects effects{*this};
    DynamicArrows arrows{*this};
    BattleFieldView shown{*this, effects};
};
