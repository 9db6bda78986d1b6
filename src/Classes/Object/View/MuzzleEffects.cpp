#include "Classes/Object/View/MuzzleEffects.h"

#include <cmath>

#include "Classes/Object/Shot/ParabolicAction.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Template/SpellTemplate.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/SkeletonResourceManager.h"

namespace {

constexpr int fireWordSkeleton = 110005;
constexpr size_t fireWordCount = 4;

// Decoration never draws from the battle's own numbers.
float anyBetween(float from, float to) {
    static Random decoration;
    return from + (to - from) * decoration.unit();
}

}  // namespace

MuzzleEffects::~MuzzleEffects() {
    for (const auto& word : fireWords) word->removeFromParent();
}

void MuzzleEffects::initFireWords() {
    Node* layer = BattleField::running ? BattleField::running->landscape().logicLayer() : nullptr;
    if (!layer) return;
    while (fireWords.size() < fireWordCount) {
        SkeletonNode* word = createSkeleton(fireWordSkeleton);
        if (!word) return;
        word->setVisible(false);
        word->onComplete = [word](int, int) { word->setVisible(false); };
        fireWords.push_back(word);
    }
    for (const auto& word : fireWords) {
        if (word->getParent()) continue;
        layer->addChild(word);
        word->scheduleUpdate();
    }
}

SkeletonNode* MuzzleEffects::getFireWords(size_t index) {
    initFireWords();
    return index < fireWords.size() ? fireWords[index].get() : nullptr;
}

void MuzzleEffects::showFireWords(const std::string& animation, const std::string& bone) {
    SkeletonNode* word = animation.empty() ? nullptr : getFireWords(fireWordIndex);
    if (!word || !word->getSkeleton().def->findAnimation(animation)) return;
    const Vec2 astray(anyBetween(-50, 50), anyBetween(0, 20));
    word->setPosition(view.getBonePosition(bone) + astray);
    word->setVisible(true);
    word->setAnimation(0, animation, false);
    word->setRotation(std::copysign(anyBetween(0, 30), astray.x));
    word->setScale(anyBetween(0.9f, 1.9f));
    fireWordIndex = (fireWordIndex + 1) % fireWordCount;
}

qd::GamePosition MuzzleEffects::randomShellDirection() {
    const float angle = qd::degreesToRadians(anyBetween(45, 75));
    const float rest = std::sin(angle);
    const float up = anyBetween(0.95f, 1) * rest;
    return {std::cos(angle), up, -std::sqrt(std::max(0.f, rest * rest - up * up))};
}

float MuzzleEffects::randomShellSpeed() { return std::round(anyBetween(900, 1100)); }

void MuzzleEffects::ejectShell(const std::string& picture, const std::string& sound, float speed,
                               qd::GamePosition direction) {
    if (picture.empty() || !view.getParent() || !view.hasBone("attachCartridgeOut")) return;
    if (view.getOrientation() == 1) direction.x = -direction.x;
    parabolicAction3(picture, sound, speed, direction, view.getBoneGamePosition("attachCartridgeOut"), &view);
}

void MuzzleEffects::showBulletEffect(const qd::SpellThrowObjectTemplate& thrown) {
    showFireWords(thrown.fireWord);
    if (!thrown.shotAudioEffect.empty()) OptionManager::playEffect(thrown.shotAudioEffect.c_str());
    ejectShell(thrown.bulletShell, thrown.ejectAudioEffect, thrown.shellSpeed, randomShellDirection());
}
