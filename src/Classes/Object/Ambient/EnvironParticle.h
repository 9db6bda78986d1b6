#pragma once

#include <string>
#include <unordered_map>

#include "engine/engine.h"

// The weather of a stage: particle systems whose emitters stay in the middle of the window while the field scrolls.
class EnvironParticle : public engine::Node {
 public:
    static EnvironParticle* create() { return engine::make<EnvironParticle>(); }

    void addParticle(const std::string& file);
    void moveEnvironParticle(engine::Vec2 fieldBefore, engine::Vec2 fieldNow);

    // --- Kept for other callers ---
    void removeParticle(const std::string& file);

 private:
    std::unordered_map<std::string, engine::Ref<engine::ParticleSystem>> particles;
};
