// What an enemy shows of a hit, and the vines that its spells grow.
#include <cmath>

#include "Classes/Object/Avatar/Avatar.h"
#include "Classes/Object/Enemy/Enemy.h"
#include "Classes/Object/Shot/combat_text.h"
#include "Classes/Object/Spell/Ground/LastingObject.h"
#include "Classes/Scene/Battle/BattleField.h"
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Utils/UITools.h"
#include "core/clock.h"
#include "rules/fighting/monster_life.h"
#include "world/combat/BattleAttack.h"
#include "world/fighter/targets.h"

void Enemy::onHpChanged(const qd::HpChanged& change) {
    feedback.hpChanged(change);
    if (isActive() && getGameMonster()->isStandWounded()) standWounded();
}

void Enemy::onAttackDamageCommited(qd::BattleAttack& attack) {
    const Ref<qd::GameMonster> monster = getGameMonster();
    if (!monster) return;
    if (monster->playWounded) woundAnimation();
    hitCombo();
    if (attack.getDamage() > 0) feedback.damageNumber(attack, CombatTextConfig::hit, CombatTextConfig::critical);
    feedback.flashRed();
    const Vec2 hitPoint = feedback.hitPoint(attack);
    showHitSpark(hitPoint);

    const bool isPushed = knockBackAction && !knockBackAction->isDone();
    if (isBreakable && !isPushed) knockBack(qd::knockBackOf(attack, *monster), 0.05f);
    constexpr int woundInterval = 2000;
    if (attack.isCritical() && isBreakable && !attack.isKilled() &&
        qd::GetBattleTime() - lastWoundTime > woundInterval) {
        lastWoundTime = qd::GetBattleTime();
        woundAnimation();
    }
    knockBack(qd::deathThrowOf(attack), 0.2f);
    qd::dieOfHit(*monster, attack);

    feedback.thrownObjectHit(attack, hitPoint);
    feedback.hitEffect(attack);
}

void Enemy::hitCombo() {
    if (Avatar* avatar = BattleField::running ? BattleField::running->views().avatarView() : nullptr)
        avatar->addCombo();
}

void Enemy::showHitSpark(Vec2 at) {
    FrameAnimation* spark = FrameAnimations::get().find("hit");
    if (!spark || hitSpark->hasActions()) return;
    hitSpark->setPosition(at);
    hitSpark->runAction(sequence(appear(), animate(spark), vanish()));
}

void Enemy::knockBack(float distance, float seconds) {
    if (distance == 0) return;
    stopAction(knockBackAction);
    knockBackAction = runAction(sequence(moveBy(seconds, {distance, 0}), call([this, distance] {
                                             qd::GamePosition place = getGamePosition3D();
                                             place.x += distance;
                                             moveTo(place);
                                         })));
}

void Enemy::scrollingJam() {
    const auto* monster = getGameMonster();
    const int race = monster ? monster->getTemplate()->race : 0;
    if (!monster || !getParent() || race == 4 || race == qd::RACE_OBSTACLE || race == qd::RACE_SCENERY) return;
    const auto between = [](float low, float high) { return low + (high - low) * RandomInt(0, 999) / 1000; };
    const auto eitherWay = [](float value) { return RandomInt(0, 1) ? value : -value; };
    for (int drops = RandomInt(1, 2); drops > 0; --drops) {
        const float along = between(0.707f, 0.866025f);
        const float rest = std::sqrt(1 - along * along);
        const float up = eitherWay(between(0.95f * rest, rest));
        const float aside = eitherWay(std::sqrt(std::max(0.f, rest * rest - up * up)));
        const float speed = RandomInt(1500, 2000);
        scrollingCombatJam(between(0.2f, 1.2f), speed, {-getOrientation() * along, up, aside},
                           getBoneGamePosition("attachFront"), this);
    }
}

namespace {

// `look` answers the vine's values by name.
RoseVine* growVine(Node* layer, auto look, qd::Id targetId, qd::Id effectId, qd::GameSpell* spell = nullptr) {
    const qd::GeneralGameObject* target = qd::findFighter(targetId);
    if (!layer || !target) return nullptr;
    auto* vine = RoseVine::create(look("roseResId").getIntValue(), look("duration").getIntValue(),
                                  look("actionShow").getStringValue(), look("actionStand").getStringValue(),
                                  look("actionDeath").getStringValue(), spell);
    vine->addManagedEffectId(effectId);
    layer->addChild(vine);
    vine->setGamePosition(target->getGamePosition());
    vine->playEnter();
    return vine;
}

}  // namespace

void Enemy::onImprisonHappened(const qd::Vine& prison) {
    const auto spell = qd::findObject<qd::GameSpell>(prison.spellId);
    if (!spell || !spell->getOwner() || spell->getOwner()->getId() != monsterId) return;
    growVine(
        getParent(), [&](const char* name) { return spell->getParam(name); }, prison.targetId, prison.effectId, spell);
}

void Enemy::onImprisonOverTimeHappened(const qd::AnyDict& prison) {
    if (qd::Id(prison["casterId"].getLongValue()) != monsterId) return;
    RoseVine* vine = growVine(
        getParent(), [&](const char* name) { return prison[name]; }, prison["targetId"].getLongValue(),
        prison["imprisonEffectId"].getLongValue());
    if (vine && prison["aniPosDown"].getBoolValue()) vine->setLocalZOrder(vine->getLocalZOrder() - 1);
}
