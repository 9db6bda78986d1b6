#pragma once

#include <string>
#include <vector>

#include "engine/engine.h"

// Keeps a wandering number of short effects, such as splashes of rain, popping up on the ground: large in front, small
// behind. A property list says what, where and how many.
class GroundEnvironEffect : public engine::Node {
 public:
    // Null for a file that lacks a key. The effects become children of the layer.
    static GroundEnvironEffect* create(const std::string& configFile, engine::Node* layer);
    GroundEnvironEffect();
    bool initWithConfigFile(const std::string& configFile, engine::Node* layer);
    bool initWithDictionary(const engine::ValueMap& config);
    bool initWithTotalNumber(int poolSize);

    // New effects follow the camera; those on show stay where they are.
    void moveGroundParticle(engine::Vec2 fieldBefore, engine::Vec2 fieldNow);
    void update(float dt) override;

 private:
    enum EffectType { skeleton, frames };
    struct sGroundEffect {
        engine::Weak<engine::Node> node;  // null: the slot is empty
        bool finished = false;
    };

    float number(const char* key) const { return config[key].asFloat(); }
    float spread(const char* key, const char* spreadKey) const;
    void drawTargetCount();
    void addEffects();
    engine::Node* createEffect();
    void resumeEffect(size_t slot);
    void cleanEffects();

    engine::Weak<engine::Node> layer;
    engine::Value config;
    int effectType = skeleton;
    engine::Ref<engine::FrameAnimation> animation;
    std::vector<sGroundEffect> pool;
    int activeCount = 0;
    int targetCount = 0;
    engine::Vec2 offset;
};
