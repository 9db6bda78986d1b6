#include "Classes/Scene/Npc.h"

#include "Classes/Utils/SkeletonResourceManager.h"
#include "core/geometry.h"
#include "core/random.h"

Npc* Npc::create(const SceneLayerEffect& effect, Node* layer) {
    Npc* npc = make<Npc>();
    npc->initData(effect, layer);
    return npc;
}

void Npc::initData(const SceneLayerEffect& from, Node* layer) {
    effect = from;
    figure = createSkeleton(effect.skeletonId);
    if (!figure) return;
    figure->setPosition(effect.x, effect.y);
    figure->setScale(effect.scale * static_cast<float>(effect.orientation == -1 ? -1 : 1), effect.scale);
    figure->timeScale = effect.speed;
    figure->onComplete = [this](int, int) { oncomplete(); };
    const float depth = qd::ConvertFromWorldSpaceToGameSpace({effect.x, effect.y}).y;
    layer->addChild(figure, -static_cast<int>(depth));
    layer->addChild(this);
}

void Npc::onEnter() {
    Node::onEnter();
    if (effect.minInterval == -1 || effect.maxInterval == -1)
        play(effect.animationName, true);
    else
        scheduleUpdate();
}

void Npc::onExit() {
    Node::onExit();
    unscheduleUpdate();
}

void Npc::update(float dt) {
    if (current.empty()) return playUsual();
    if (current != effect.animationName) return;
    waited += dt;
    const int count = static_cast<int>(effect.specialAnimations.size());
    if (waited >= waitTime && count > 0) play(effect.specialAnimations[qd::random_between(0, count - 1)], false);
}

void Npc::oncomplete() {
    if (!current.empty() && current != effect.animationName) playUsual();
}

void Npc::playUsual() {
    waitTime = static_cast<float>(qd::random_between(effect.minInterval, effect.maxInterval));
    waited = 0;
    play(effect.animationName, true);
}

void Npc::play(const std::string& animation, bool loop) {
    current = animation;
    figure->setAnimation(0, animation, loop);
}
