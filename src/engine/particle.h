#pragma once

#include <vector>

#include "base/clock.h"
#include "engine/node.h"

namespace engine {

// Sends out small pictures that fly, change and fade, as its file says. An unreadable file gives an empty emitter.
struct ParticleSystem : Node {
    static ParticleSystem* create(Str file);

    // Particles already sent out move with the parent; at first they stay where they are in the world.
    void setFollowingParent(bool);
    bool isFollowingParent() const;
    void setBlend(Blend);

    void update(float dt) override;
    void draw(Batch&) override;

  private:
    // A value and how far it may spread to either side.
    struct Spread {
        float value = 0;
        float var = 0;
    };
    struct Plan {
        int max = 0;
        Spread rate, life, speed, angle, gravityX, gravityY, size, endSize, spreadX, spreadY;
        Color4f color, endColor, colorVar, endColorVar;
    };
    struct Particle {
        Vec2 at, speed, gravity;
        float age = 0, life = 0, size = 0, endSize = 0;
        Color4f color, endColor;
    };
    bool read(Str file);
    float pick(const Spread&);
    void emit();

    Plan plan;
    std::vector<Particle> particles;
    float due = 0;
    bool followingParent = false;
    Blend blend = Blend::normal;
    Ref<Texture> texture;
    Random random;
};

}  // namespace engine
