#include "Classes/Object/Shot/combat_text.h"

#include <algorithm>
#include <cmath>

#include "Classes/Object/Shot/Cache.h"
#include "Classes/Object/View/BaseGameObject.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/UI/ResourceName.h"
#include "Classes/Utils/OptionManager.h"
#include "Classes/Utils/UITools.h"

using namespace engine;
using qd::GamePosition;

namespace {

constexpr float combatTextSeconds = 0.9f;
constexpr int combatTextOrder = 1000;
constexpr int criticalTextOrder = 2000;
constexpr int behindAllFighters = -100000;

Ref<Sprite> pooledSprite(Cache<Sprite>& pool, const char* picture) {
    const Ref<Sprite> sprite = pool.take();
    return sprite ? sprite : Ref<Sprite>(Sprite::create(picture));
}

}  // namespace

const CombatTextConfig CombatTextConfig::hit{"fonts/sctYellow.fnt", 28, 50, 24, combatTextOrder};
const CombatTextConfig CombatTextConfig::critical{"fonts/sctOrange.fnt", 30, 100, 28, criticalTextOrder};
const CombatTextConfig CombatTextConfig::damage{"fonts/sctRed.fnt", 28, 50, 24, combatTextOrder + 1};
const CombatTextConfig CombatTextConfig::beenCritical{"fonts/sctPurple.fnt", 30, 100, 28, criticalTextOrder + 1};
const CombatTextConfig CombatTextConfig::heal{"fonts/sctGreen.fnt", 28, 50, 24, combatTextOrder + 2};

void scrollingCombatText(const std::string& text, const GamePosition& at, Node* parent, const CombatTextConfig* style) {
    if (!parent) return;
    const CombatTextConfig& look = style ? *style : CombatTextConfig::hit;
    BitmapText* label = BitmapText::create(text, look.font);
    if (look.isCritical()) OptionManager::playSound("CRITICAL_HIT");
    label->setScale(0);
    parent->addChild(label, look.order);
    label->runAction(sequence(CombatTextAction::create(at, style), removeSelf()));
}

void scrollingCombatText(const GamePosition& at, Node* picture, Node* parent) {
    if (!picture || !parent) return;
    picture->setPosition(ConvertFromGameSpaceToWorldSpace(at));
    parent->addChild(picture, combatTextOrder);
    picture->runAction(sequence(CombatTextUpAction::create(at), removeSelf()));
}

CombatTextAction* CombatTextAction::create(const GamePosition& start, const CombatTextConfig* style) {
    return make<CombatTextAction>(start, style);
}

CombatTextAction::CombatTextAction(const GamePosition& start, const CombatTextConfig* style)
    : start(start), style(style) {
    initWithDuration(combatTextSeconds);
    const auto eitherWay = [](float share) { return (RandomInt(0, 1) ? 300 : -300) * std::sqrt(std::max(0.f, share)); };
    const float alongX = RandomFloat(0, 0.99875f);
    drift.x = eitherWay(alongX);
    drift.y = eitherWay(0.9975f - alongX);
}

void CombatTextAction::startWithTarget(Node* node) {
    IntervalAction::startWithTarget(node);
    node->setPosition(ConvertFromGameSpaceToWorldSpace(start));
}

void CombatTextAction::update(float t) {
    constexpr float grown = 0.05f / combatTextSeconds;
    constexpr float held = 3 * grown;
    constexpr float shrunk = 1.f / 3;
    constexpr float rested = 7.f / 18;
    constexpr float settled = 2.f / 3;
    const float peak = style ? style->peakSize / style->baseSize : 4.6f;
    const float least = style ? style->finalSize / style->baseSize : 1.6f;
    const float last = style ? 1 : 2;

    Node* label = getTarget();
    if (t < grown) {
        label->setScale(peak * t / grown);
    } else if (t < held) {
        label->setScale(peak);
        if (style && style->isCritical()) return;
    } else if (t < shrunk) {
        label->setScale(std::lerp(peak, least, (t - grown) / (shrunk - grown)));
    } else if (t >= settled) {
        label->setOpacity(static_cast<uint8_t>(255 - 128 * t));
    } else if (t >= rested) {
        label->setScale(std::lerp(least, last, (t - rested) / (settled - rested)));
    }
    const GamePosition now{start.x + drift.x * t, start.y + 15 * t - 150 * t * t, start.z + drift.y * t};
    label->setPosition(ConvertFromGameSpaceToWorldSpace(now));
}

CombatTextUpAction* CombatTextUpAction::create(const GamePosition& start) {
    auto* action = make<CombatTextUpAction>();
    action->start = start;
    action->initWithDuration(combatTextSeconds);
    return action;
}

void CombatTextUpAction::update(float t) {
    getTarget()->setPosition(ConvertFromGameSpaceToWorldSpace(GamePosition{start.x, start.y + 100 * t, start.z}));
}

SpurtingBloodAction* SpurtingBloodAction::create(float speedScale, const GamePosition& velocity,
                                                 const GamePosition& start, int) {
    return make<SpurtingBloodAction>(speedScale, velocity, GamePosition{start.x, std::max(start.y, 50.f), start.z},
                                     false);
}

SpurtingBloodAction* SpurtingBloodAction::create(const GamePosition& velocity, const GamePosition& start,
                                                 int orientation) {
    return create(1, velocity, start, orientation);
}

void SpurtingBloodAction::startWithTarget(Node* node) {
    ParabolicAction::startWithTarget(node);
    node->setAnchorPoint({1, 1});
    update(0);
}

// It turns where it could be sheared: what flies off our creatures is hard.
void SpurtingBloodAction::update(float t) {
    const GamePosition speed = speedAt(t);
    getTarget()->setPosition(ConvertFromGameSpaceToWorldSpace(positionAt(t)));
    getTarget()->setRotation(std::abs(speed.x) > 0.0001f ? -qd::radiansToDegrees(std::atan(speed.y / speed.x)) : 0);
}

void scrollingCombatJam(float scale, float speedScale, const GamePosition& velocity, const GamePosition& start,
                        Node* fighterView) {
    auto* fighter = dynamic_cast<BaseGameObject*>(fighterView);
    if (!fighter || !fighterView->getParent()) return;
    const Ref<Sprite> drop = pooledSprite(cacheBloodInAir, ResourceName::pictureBloodInAir);
    drop->setScale(fighter->getOrientation() == -1 ? scale : -scale, scale);
    drop->setPosition(ConvertFromGameSpaceToWorldSpace(start));
    fighterView->getParent()->addChild(drop, behindAllFighters);
    const auto land = [landed = drop.get()] {
        jamscrollingEnd(landed);
        cacheBloodInAir.setElement(landed);
    };
    drop->runAction(
        sequence(SpurtingBloodAction::create(speedScale, velocity, start, fighter->getOrientation()), call(land)));
}

void jamscrollingEnd(Node* airDrop) {
    if (!BattleField::running) return;
    const Ref<Sprite> stain = pooledSprite(cacheBloodOnfloor, ResourceName::pictureBloodOnFloor);
    stain->setScale(airDrop->getScaleX() / 2, airDrop->getScaleY() / 2);
    stain->setPosition(airDrop->getPosition());
    stain->setAnchorPoint({1, 1});
    BattleField::running->landscape().underLogicLayer()->addChild(stain, behindAllFighters);
    stain->runAction(sequence(delay(0.618f), call([dried = stain.get()] { cacheBloodOnfloor.setElement(dried); })));
}
