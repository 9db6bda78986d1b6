#include "Classes/Object/Ambient/GroundEnvironEffect.h"

#include <algorithm>
#include <cmath>

#include "Classes/Utils/SkeletonResourceManager.h"
#include "Classes/Utils/UITools.h"

using namespace engine;

namespace {

constexpr int mostGroundEffects = 500;

bool hasGroundKeys(const Value& config, std::initializer_list<const char*> keys) {
    for (const char* key : keys) {
        if (!config[key].isNull()) continue;
        logError("ground effect: \"%s\" is missing", key);
        return false;
    }
    return true;
}

}  // namespace

GroundEnvironEffect* GroundEnvironEffect::create(const std::string& configFile, Node* layer) {
    auto* effect = make<GroundEnvironEffect>();
    return effect->initWithConfigFile(configFile, layer) ? effect : nullptr;
}

GroundEnvironEffect::GroundEnvironEffect() { scheduleUpdate(); }

bool GroundEnvironEffect::initWithConfigFile(const std::string& configFile, Node* parent) {
    layer = parent;
    return initWithDictionary(Files::get().readPropertyList(configFile).asMap());
}

bool GroundEnvironEffect::initWithDictionary(const ValueMap& map) {
    config = map;
    if (!hasGroundKeys(config, {"effectType", "effectsNumber", "effectsNumberVar", "intervalTime", "intervalTimeVar",
                                "scaleBase", "scaleVar", "scaleAdjustFactorMax", "scaleAdjustFactorMin",
                                "produceAreaPosX", "produceAreaPosY", "produceAreaWidth", "produceAreaHeight"}))
        return false;
    effectType = config["effectType"].asInt();
    if (effectType == skeleton && !hasGroundKeys(config, {"animationName", "tmpId"})) return false;
    if (effectType == frames) {
        if (!hasGroundKeys(config, {"delayPerUnit", "pngPrex", "frameNumber"})) return false;
        const std::string pattern = config["pngPrex"].asText() + "%02d.png";
        const int count = std::min(config["frameNumber"].asInt(), 99);
        animation = FrameAnimation::create(pattern.c_str(), 1, count, number("delayPerUnit"), true);
    }
    const float most = number("effectsNumber") + std::abs(number("effectsNumberVar"));
    return initWithTotalNumber(static_cast<int>(std::clamp<float>(most, 0, mostGroundEffects)));
}

bool GroundEnvironEffect::initWithTotalNumber(int poolSize) {
    cleanEffects();
    pool.resize(std::max(poolSize, 0));
    drawTargetCount();
    activeCount = 0;
    return true;
}

float GroundEnvironEffect::spread(const char* key, const char* spreadKey) const {
    return number(key) + number(spreadKey) * RandomFloat(-1, 1);
}

void GroundEnvironEffect::drawTargetCount() {
    targetCount =
        static_cast<int>(std::clamp<float>(spread("effectsNumber", "effectsNumberVar"), 1, mostGroundEffects));
}

void GroundEnvironEffect::update(float) {
    if (activeCount < targetCount) {
        addEffects();
    } else if (activeCount == targetCount) {
        drawTargetCount();
    }
}

void GroundEnvironEffect::addEffects() {
    for (size_t slot = 0; slot < pool.size() && activeCount < targetCount; ++slot) {
        if (!pool[slot].node) pool[slot] = {createEffect(), true};
        if (!pool[slot].node || !pool[slot].finished) continue;
        resumeEffect(slot);
        ++activeCount;
    }
}

Node* GroundEnvironEffect::createEffect() {
    if (!layer) return nullptr;
    Node* node = nullptr;
    if (effectType == frames) {
        node = Sprite::create(config["pngPrex"].asText() + "01.png");
    } else if (effectType == skeleton) {
        const int id = config["tmpId"].asInt();
        node = createSkeleton(id);
        if (!node) logOnce("ground effect " + std::to_string(id), "spine tmpId %d not found", id);
    } else {
        logOnce("ground effect type", "_effectType not match");
    }
    if (!node) return nullptr;
    node->setVisible(false);
    layer->addChild(node);
    return node;
}

void GroundEnvironEffect::resumeEffect(size_t slot) {
    pool[slot].finished = false;
    Node* node = pool[slot].node;
    const float wait = std::max(0.f, spread("intervalTime", "intervalTimeVar"));
    const float x = number("produceAreaPosX") + RandomFloat(0, 1) * number("produceAreaWidth");
    const float behind = RandomFloat(0, 1);
    const float y = number("produceAreaPosY") + behind * number("produceAreaHeight");
    node->setPosition(Vec2(x, y) + offset);
    node->setLocalZOrder(static_cast<int>(-node->getY() / groundFactor));
    node->setScale(spread("scaleBase", "scaleVar") *
                   std::lerp(number("scaleAdjustFactorMax"), number("scaleAdjustFactorMin"), behind));

    const auto finish = [self = Weak(this), slot, node] {
        node->setVisible(false);
        if (!self || slot >= self->pool.size() || std::exchange(self->pool[slot].finished, true)) return;
        --self->activeCount;
    };
    if (auto* figure = dynamic_cast<SkeletonNode*>(node)) {
        figure->onEnd = [finish](int) { finish(); };
        const auto play = [figure, name = config["animationName"].asText()] { figure->setAnimation(0, name, false); };
        node->runAction(sequence(vanish(), delay(wait), appear(), call(play)));
    } else {
        node->runAction(sequence(vanish(), delay(wait), appear(), animate(animation), call(finish)));
    }
}

void GroundEnvironEffect::moveGroundParticle(Vec2, Vec2 fieldNow) { offset.x = -fieldNow.x; }

void GroundEnvironEffect::cleanEffects() {
    for (const sGroundEffect& effect : pool)
        if (effect.node) effect.node->removeFromParent();
    pool.clear();
}
