/*
 * Runs an emitter through three stages: create reads a property list into the plan, update ages
 * and moves the particles and sends out new ones, and draw blends size and colour by age.
 * Particles are stored in the space that getSpace gives, the world's or the parent's. emit
 * converts from the node into that space and draw from there to the world, so both must agree on
 * it.
 */
#include "engine/drawing/particle.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/files.h"
#include "base/log.h"

namespace engine {
namespace {

constexpr int most = 10000;

// "RRGGBB" or "RRGGBBAA".
Color4f readColor(const Value& text, Color4f fallback) {
    const std::string digits = text.asText();
    if (digits.size() < 6 || digits.find_first_not_of("0123456789abcdefABCDEF") != std::string::npos) return fallback;
    // Turns two hex digits into 0 to 1, such as "80" into 128 / 255. Where the digits end early,
    // as for alpha in "RRGGBB", the channel is 1.
    const auto channel = [&digits](size_t at) {
        return at + 2 <= digits.size() ? static_cast<float>(std::stoi(digits.substr(at, 2), nullptr, 16)) / 255 : 1;
    };
    return {channel(0), channel(2), channel(4), channel(6)};
}

float between(float from, float to, float share) { return from + (to - from) * share; }

Color4 premultiplied(const Color4f& color, const Color4f& end, float share, Color4 node) {
    // Random spreads can push a channel outside 0 to 1, and a float out of range must not be cast
    // to uint8_t.
    const float alpha = std::clamp(between(color.a, end.a, share), 0.0f, 1.0f);
    const auto channel = [alpha, share](float from, float to, uint8_t shown) {
        return static_cast<uint8_t>(std::clamp(between(from, to, share), 0.0f, 1.0f) * alpha * shown);
    };
    return {channel(color.r, end.r, node.r), channel(color.g, end.g, node.g), channel(color.b, end.b, node.b),
            static_cast<uint8_t>(alpha * node.a)};
}

}  // namespace

ParticleSystem* ParticleSystem::create(Str file) {
    auto* const system = make<ParticleSystem>();
    if (!system->read(file) && !Files::get().exists(file)) logError("%s: no such particles", file.c_str());
    // Scheduled even if nothing was read. The plan's max is then 0, so nothing is emitted and draw
    // returns before it touches the null picture.
    system->scheduleUpdate();
    return system;
}

bool ParticleSystem::read(Str file) {
    const Value data = Files::get().readPropertyList(file);
    if (data.asMap().empty()) return false;
    const auto number = [&data](const char* key, float fallback = 0) {
        return data[key].isNull() ? fallback : data[key].asFloat();
    };
    // Reads a pair of keys, such as "speed" and "speedVar"; a missing spread is 0.
    const auto spread = [&number](const std::string& key, float fallback = 0) {
        return Spread{number(key.c_str(), fallback), number((key + "Var").c_str())};
    };
    plan.max = std::clamp(static_cast<int>(number("max", 100)), 0, most);
    plan.rate = spread("rate", 10);
    plan.life = spread("life", 1);
    plan.speed = spread("speed");
    plan.angle = spread("angle", 90);
    plan.gravityX = spread("gravityX");
    plan.gravityY = spread("gravityY");
    plan.size = spread("size", 16);
    // Falls back to the size read just before, so that particles without an endSize keep about
    // their size. The end colour follows the colour in the same way, and both depend on this order
    // of reading.
    plan.endSize = spread("endSize", plan.size.value);
    plan.spreadX = number("spreadX");
    plan.spreadY = number("spreadY");
    plan.color = readColor(data["color"], {});
    plan.endColor = readColor(data["endColor"], plan.color);
    plan.colorVar = readColor(data["colorVar"], {0, 0, 0, 0});
    plan.endColorVar = readColor(data["endColorVar"], {0, 0, 0, 0});
    picture = SpriteFrames::get().picture(data["picture"].asText());
    return true;
}

void ParticleSystem::setFollowingParent(bool flag) {
    // Stored places belong to the old space and would jump if read in the new one.
    if (followingParent != flag) particles.clear();
    followingParent = flag;
}

void ParticleSystem::setBlend(Blend newBlend) { blend = newBlend; }

int ParticleSystem::getParticleCount() const { return static_cast<int>(particles.size()); }

float ParticleSystem::pick(const Spread& spread) { return spread.value + spread.var * random.both(); }

Color4f ParticleSystem::pick(const Color4f& color, const Color4f& var) {
    return {color.r + var.r * random.both(), color.g + var.g * random.both(), color.b + var.b * random.both(),
            color.a + var.a * random.both()};
}

// From the space that particles live in to the world.
Transform ParticleSystem::getSpace() const {
    return followingParent && getParent() ? getParent()->getWorldTransform() : Transform();
}

void ParticleSystem::emit() {
    // From the node through the world into the particles' space. When following the parent, this
    // comes down to the node's own placement in it.
    const Transform home = getSpace().inverse() * getWorldTransform();
    const float angle = pick(plan.angle) * std::numbers::pi_v<float> / 180;
    const float speed = pick(plan.speed);
    // Leaves out the shift: speed and gravity are directions, to be turned and scaled but not
    // moved.
    const Transform turn{home.a, home.b, home.c, home.d};
    Particle particle;
    particle.at = home.apply({plan.spreadX * random.both(), plan.spreadY * random.both()});
    particle.speed = turn.apply(Vec2(std::cos(angle), std::sin(angle)) * speed);
    particle.gravity = turn.apply({pick(plan.gravityX), pick(plan.gravityY)});
    particle.life = pick(plan.life);
    // The length of the node's x axis serves as the scale, since a particle has one size for both
    // directions.
    const float scale = Vec2(home.a, home.b).length();
    particle.size = std::max(0.0f, pick(plan.size)) * scale;
    particle.endSize = std::max(0.0f, pick(plan.endSize)) * scale;
    particle.color = pick(plan.color, plan.colorVar);
    particle.endColor = pick(plan.endColor, plan.endColorVar);
    // A random life of 0 or less is dropped, which also keeps draw from dividing by zero.
    if (particle.life > 0) particles.push_back(particle);
}

void ParticleSystem::update(float dt) {
    for (Particle& particle : particles) {
        particle.age += dt;
        particle.speed = particle.speed + particle.gravity * dt;
        particle.at = particle.at + particle.speed * dt;
    }
    // Expired particles go before new ones are sent out, so their places are free in the same
    // update, and draw sees shares below 1.
    std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });

    // Fractions carry over: a rate of 10 with steps of 0.05 s adds 0.5, so one particle leaves
    // every second update. The cap at max bounds the loop after a long pause.
    due = std::min(due + std::max(0.0f, pick(plan.rate)) * dt, static_cast<float>(plan.max));
    // What is due is used up even when there is no room, so no burst follows once places become
    // free.
    for (; due >= 1; --due) {
        if (static_cast<int>(particles.size()) < plan.max) emit();
    }
}

void ParticleSystem::draw(Batch& batch) {
    if (particles.empty()) return;
    const Transform space = getSpace();
    const Color4 shown = getShownColor();
    const Vec2 uv[4] = {picture->uvAt(0, 1), picture->uvAt(0, 0), picture->uvAt(1, 0), picture->uvAt(1, 1)};
    const Vec2 corners[4] = {{-0.5f, -0.5f}, {-0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, -0.5f}};
    for (const Particle& particle : particles) {
        const float share = particle.age / particle.life;
        const float size = between(particle.size, particle.endSize, share);
        const Color4 color = premultiplied(particle.color, particle.endColor, share, shown);
        Vertex points[4];
        // The corners are added before the transform, so the squares turn and stretch with the
        // parent when they follow it, and otherwise stay upright.
        for (size_t i = 0; i < 4; ++i) points[i] = {space.apply(particle.at + corners[i] * size), uv[i], color};
        batch.addQuad(picture->texture, points, blend, getProgram());
    }
}

}  // namespace engine
