// Creatures that throw themselves at their target: in a dash, in a leap, or to burst beside it.
#include "Classes/Object/Handler/Enemy/EnemyCaster.h"
#include "Classes/Object/Spell/Control/BlewManager.h"
#include "Classes/Scene/Battle/battle_events.h"
#include "Classes/Utils/UITools.h"
#include "world/combat/BattleAttack.h"
#include "world/fighter/targets.h"

namespace {

// The monster stays where it was until the view has arrived.
void carryTo(const EnemyCaster& caster, const qd::GeneralGameObject& target, float seconds) {
    Enemy& enemy = caster.enemy;
    const qd::GamePosition goal{target.getGamePosition().x, 0, target.getGamePosition().z};
    enemy.face(goal.x);
    enemy.isControlledMove = true;
    const Action arrive = call([&enemy, goal] {
        enemy.isControlledMove = false;
        enemy.moveTo(goal);
    });
    enemy.runAction(sequence(moveTo(seconds, ConvertFromGameSpaceToWorldSpace(goal)), arrive));
}

// --- The dash ---

void dash(const EnemyCaster& caster) {
    constexpr float speed = 2000;
    if (const auto* target = caster.defaultTarget())
        carryTo(caster, *target, qd::groundDistance(target->getGamePosition(), caster.position()) / speed);
}

// As far as the spell says, but not into the next section.
float pushOf(const EnemyCaster& caster, float x) {
    const float push = caster.number("knockBackDistance") * caster.facing();
    if (caster.facing() == -1) {
        const qd::GameSection* before = caster.scene.getPreGameSectionByX(x, true);
        return before && x + push <= before->getRight() ? before->getRight() + 1 - x : push;
    }
    const qd::GameSection* next = caster.scene.getNextGameSectionByX(x, true);
    return next && x + push >= next->getLeft() ? next->getLeft() - 1 - x : push;
}

// The charge's own blow, whatever else its caster has begun by then.
void ram(const Caster& charge, qd::GeneralGameObject& target) {
    if (charge.spell.canCastTo(&target)) charge.spell.actOn(&target);
}

int ramAtDashEnd(const EnemyCaster& caster) {
    if (caster.enemy.isControlledMove) return ANIMATION_AGAIN;
    qd::GeneralGameObject* target = caster.defaultTarget();
    if (!target) return ANIMATION_NEXT;
    AnimationObject* pushed = caster.field.views().getAnimationObjectById(target->getId());
    if (!pushed || !target->getFlag("movable")) {
        ram(caster, *target);
        return ANIMATION_NEXT;
    }
    const float push = pushOf(caster, target->getGamePosition().x);
    const Action land = caster.later([push, id = target->getId()](const Caster& charge) {
        auto* target = qd::findFighter(id);
        if (!target) return;
        target->moveBy({push, 0});
        ram(charge, *target);
    });
    pushed->runAction(sequence(moveBy(0.1f, {push, 0}), land));
    return ANIMATION_NEXT;
}

void endDash(Enemy& enemy, int reason) {
    if (reason != GROUP_DONE) return;
    enemy.setCollisionState(true);
    enemy.stand();
}

// --- The leap ---

constexpr Caster::PlaceNames leapGoal{"avatarX", "avatarY", "avatarZ"};

std::string leapMarkOf(const Enemy& enemy) { return "leap" + std::to_string(enemy.getMonsterId()); }

void leap(const EnemyCaster& caster) {
    const auto orElse = [&](const char* key, float otherwise) {
        return caster.has(key) && caster.number(key) > 0 ? caster.number(key) : otherwise;
    };
    caster.enemy.takeOff();
    const qd::GeneralGameObject* target = caster.defaultTarget();
    if (!target) return;
    caster.remember("castRange", orElse("castRange", 200));
    caster.rememberPlace(leapGoal, target->getGamePosition());
    carryTo(caster, *target, orElse("castTime", 0.7f));
    if (!caster.has("warningIcon")) return;
    caster.markLanding(caster.whole("warningIcon"), target->getGamePosition(), 0.5f, orElse("castRange", 200))
        ->setName(leapMarkOf(caster.enemy));
}

void landLeap(const Caster& caster) {
    caster.spell.actOn(nullptr);
    caster.forget({"castRange"});
    caster.forgetPlace(leapGoal);
}

int removeLeapMark(Enemy& enemy) {
    if (Node* mark = enemy.getParent() ? enemy.getParent()->getChildByName(leapMarkOf(enemy)) : nullptr)
        mark->removeFromParent();
    return ANIMATION_NEXT;
}

void endLeap(Enemy& enemy, int reason) {
    removeLeapMark(enemy);
    enemy.setCollisionState(true);
    standWhenDone(enemy, reason);
}

// --- Bursting ---

void runToBurst(const EnemyCaster& caster) {
    if (!caster.target()) return caster.enemy.stand();
    if (std::exchange(caster.enemy.isControlledMove, true)) return;
    auto* run = BlewManager::create(&caster.spell, &caster.enemy);
    caster.logic.addChild(run);
    run->run();
}

void endRunToBurst(Enemy& enemy, int reason) {
    if (reason == GROUP_DONE) {
        enemy.setDeathType(0);
        return enemy.die(0);
    }
    raise(ev::ObjectControlManagerStop, enemy.getMonsterId());
    enemy.isControlledMove = false;
}

// It spares nobody, or only its enemies.
void burstWhenKilled(const EnemyCaster& caster) {
    const auto step = qd::briefStep(caster.spell);
    const float radius = caster.number("radius");
    const auto whom = caster.has("sparesEnemies") ? qd::TARGET_ALLY : qd::TARGET_ENEMY | qd::TARGET_ALLY;
    for (const auto& other : caster.scene.getBattleObjectListWithType(&caster.self, whom))
        if (other != &caster.self && other->isCanAttacked() &&
            qd::groundDistance(other->getGamePosition(), caster.position()) <= radius)
            caster.spell.actOn(other, step);
    playOnce(&caster.under, caster.whole("blewAnimationID"), caster.text("animation"),
             ConvertFromGameSpaceToWorldSpace(caster.position()));
    caster.enemy.setVisible(false);
    caster.enemy.removeShadow();
}

constexpr Caster::PlaceNames blastCentre{"posX", "posY", "posZ"};

void lightOwnFuse(const EnemyCaster& caster) {
    constexpr float fuse = 0.87f;  // until the animation's cue
    caster.rememberPlace(blastCentre, caster.position());
    if (caster.has("radius")) caster.markBurst(caster.position(), caster.number("radius"), fuse);
    caster.enemy.removeShadow();
    caster.enemy.dieInMove();
}

void blowUp(const Caster& caster) {
    Cast(qd::briefStep(caster.spell))
        .strike(caster.enemiesAround(caster.recallPlace(blastCentre), caster.number("radius")),
                [](qd::BattleAttack& attack) { attack.setDamagePropertyType(qd::ATTACK_EXPLOSION); });
}

}  // namespace

void registerEnemyCharges(HandlerTable<Enemy>& enemy) {
    enemy.event("EnemyAnimationEvent_onChargeStart", &Enemy::takeOff);
    enemy.animation("EnemyAnimation_charge", withSpell(dash));
    enemy.animation("EnemyAnimation_chargeLoop", withSpell(ramAtDashEnd));
    enemy.group("EnemyAnimationGroup_charge", endDash);

    enemy.event("EnemyAnimationEvent_onSumoStart", withSpell(leap));
    enemy.event("EnemyAnimationEvent_onSumoAttack", withSpell(landLeap));
    enemy.animation("EnemyAnimation_sumoEnd", removeLeapMark);
    enemy.group("EnemyAnimationGroup_sumo", endLeap);

    enemy.start("EnemyAnimationStart_onBeforeBlew", withSpell(runToBurst));
    enemy.animation("EnemyAnimation_onBlewWalk", loopWhile(&Enemy::isControlledMove));
    enemy.group("EnemyAnimationGroup_onBlew", endRunToBurst);

    enemy.event("EnemyAnimationEvent_onkillBlewEvent", withSpell(burstWhenKilled));
    enemy.group("EnemyAnimationGroup_onkillBlew", doNothing);

    enemy.start("EnemyAnimationStart_initiativeSelfExplosionStart", withSpell(lightOwnFuse));
    enemy.event("EnemyAnimationEvent_onInitiativeSelfExplosionAttack", withSpell(blowUp));
    enemy.group("EnemyAnimationGroup_initiativeSelfExplosion", doNothing);
}
