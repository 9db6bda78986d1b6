#include "Classes/Object/Ambient/EnvironParticle.h"

using namespace engine;

void EnvironParticle::addParticle(const std::string& file) {
    ParticleSystem* system = ParticleSystem::create(file);
    if (!system) return;
    system->setFollowingParent(true);
    system->setBlend(Blend::additive);
    addChild(system);
    particles.try_emplace(file, system);
}

void EnvironParticle::removeParticle(const std::string& file) {
    if (const auto entry = particles.extract(file)) entry.mapped()->removeFromParent();
}

void EnvironParticle::moveEnvironParticle(Vec2, Vec2 fieldNow) {
    for (const auto& [file, system] : particles) system->setX(Director::get().getWindowSize().width / 2 - fieldNow.x);
}
