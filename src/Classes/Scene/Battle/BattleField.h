#pragma once

#include "Classes/Scene/Battle/BattleEnd.h"
#include "Classes/Scene/Battle/FieldViews.h"
#include "Classes/Scene/Battle/Landscape.h"
#include "Classes/Scene/Battle/PlayerHands.h"
#include "Classes/Scene/Battle/Standstill.h"
#include "Classes/Scene/NextScene.h"

class BattleUILayer;

namespace qd {
class GameAvatar;
class GameInstance;
class GameScene;
}  // namespace qd

// The battle that is shown, in five parts. Views, spell objects, the HUD and the parts themselves name the one that
// they ask: BattleField::running->hands().enableControl(false).
class BattleField {
 public:
    using Node = engine::Node;
    enum class SceneState { waiting, entering, entered, fighting };
    static constexpr int hudZ = 10000;
    static inline BattleField* running = nullptr;  // null outside a battle

    BattleField(const BattleField&) = delete;

    Landscape& landscape() { return land; }
    FieldViews& views() { return fieldViews; }
    PlayerHands& hands() { return playerHands; }
    Standstill& standstill() { return pauses; }
    BattleEnd& ending() { return battleEnd; }

    Node* sceneNode() { return &node; }  // as large as the window; for what covers it
    const ::StageInfo& getStageinfo() const { return *start.stage; }
    SceneState getSceneState() const { return state; }
    bool isFighting() const { return state == SceneState::fighting; }
    void cutEntryShort(SceneState next) { state = next; }

    // Null once the run is gone.
    qd::GameInstance* getGameInstance() const;
    qd::GameScene* getCurrentGameScene() const;
    qd::GameAvatar* getGameAvatar() const;

    BattleUILayer* getUILayer() { return hud; }
    void hideUILayer();
    void showUILayer();

    const BattleStart start;

 protected:
    BattleField(const BattleStart&, Node& scene);
    ~BattleField();

    SceneState state = SceneState::waiting;
    BattleUILayer* hud = nullptr;

 private:
    Node& node;
    Landscape land{*this};
    FieldViews fieldViews{*this};
    Standstill pauses{*this};
    PlayerHands playerHands{*this};
    BattleEnd battleEnd{*this};
};
