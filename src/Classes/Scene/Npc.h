#pragma once

#include <string>

#include "Classes/Scene/SceneConfig.h"
#include "engine/engine.h"

using namespace engine;

// Somebody in the town. Plays one animation, and now and then another.
class Npc : public Node {
 public:
    // Adds itself and its figure to the layer.
    static Npc* create(const SceneLayerEffect&, Node* layer);

    void onEnter() override;
    void onExit() override;
    void update(float dt) override;

 private:
    void initData(const SceneLayerEffect&, Node* layer);
    void play(const std::string& animation, bool loop);
    void playUsual();
    void oncomplete();

    SceneLayerEffect effect;
    SkeletonNode* figure = nullptr;
    std::string current;
    float waitTime = 0;
    float waited = 0;
};
