#pragma once

#include "engine/engine.h"

using namespace engine;

// Stands in for a scene that nobody has built yet: its name, and a way back.
class ComingLaterScene : public Scene {
 public:
    static Scene* create(Str sceneName, Fn<> goBack);

    void update(float dt) override;

 private:
    Ref<Node> panel;
    Fn<> goBack;
};
