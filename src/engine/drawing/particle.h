#pragma once

#include <vector>

#include "base/clock.h"
#include "engine/node.h"

namespace engine {

// Sends out small pictures that fly, change and fade, as its file says. An unreadable file gives an empty emitter.
// The file is a property list: max, rate (a second), life (seconds), speed, angle (0 right, 90 up), gravityX, gravityY,
// size, endSize, spreadX and spreadY (points to either side), color and endColor ("RRGGBBAA"), picture. A value may
// have a spread, such as speedVar.
struct ParticleSystem : Node {
    static ParticleSystem* create(Str file);

    // What was sent out moves with the parent; at first it stays where it is in the world.
    void setFollowingParent(bool);
    void setBlend(Blend);
    int getParticleCount() const;

    void update(float dt) override;
    void draw(Batch&) override;

 private:
    struct Spread {
        float value = 0;
        float var = 0;  // to either side
    };
    struct Plan {
        int max = 0;
        Spread rate, life, speed, angle, gravityX, gravityY, size, endSize;
        float spreadX = 0;
        float spreadY = 0;
        Color4f color, endColor, colorVar, endColorVar;
    };
    struct Particle {
        Vec2 at, speed, gravity;
        float age = 0;
        float life = 0;
        float size = 0;
        float endSize = 0;
        Color4f color, endColor;
    };

    bool read(Str file);
    float pick(const Spread&);
    Color4f pick(const Color4f& color, const Color4f& var);
    Transform getSpace() const;
    void emit();

    Plan plan;
    std::vector<Particle> particles;
    float due = 0;
    bool followingParent = false;
    Blend blend = Blend::normal;
    Ref<SpriteFrame> picture;
    Random random;
};

}  // namespace engine
