#pragma once

#include "engine/node.h"

// Knows the cut-scene that a screen plays, so that its steps find it.
class CutSceneManager {
 public:
    static CutSceneManager* getInstance() {
        static auto* only = new CutSceneManager;
        return only;
    }

    void setCutScene(engine::Node* player) { playing = player; }  // null: it is over
    engine::Node* getCutScene() const { return playing; }

 private:
    engine::Weak<engine::Node> playing;
};
