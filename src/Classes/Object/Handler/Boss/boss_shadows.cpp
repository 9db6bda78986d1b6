// A boss that is not where it seems: after-images, flashes, stealth and copies.
#include "Classes/Object/Handler/Boss/boss_handlers.h"
#include "Classes/Object/Spell/Flying/AfterImage.h"
#include "rules/fighting/monster_life.h"
#include "world/avatar/GameAvatar.h"

namespace {

// --- After-images; the cue names their animation ---

void leaveAfterImage(Enemy& boss, const SkeletonEvent& cue, int skeletonId, float fadeSeconds) {
    auto* image = AfterImage::create(skeletonId, boss.getParent(), boss.getCurrentSpell());
    if (cue.s) image->animation = *cue.s;
    image->setGamePosition(boss.getGamePosition3D());
    image->setLocalZOrder(boss.getLocalZOrder() - 1);
    image->setOrientation(boss.getOrientation());
    image->start(127, fadeSeconds);
}

void leaveTrail(Enemy& boss, const SkeletonEvent& cue) { leaveAfterImage(boss, cue, 106017, 1.2f); }

auto leaveImageOf(const char* key) {
    return [key](Enemy& boss, const SkeletonEvent& cue) {
        if (qd::GameSpell* spell = boss.getCurrentSpell()) leaveAfterImage(boss, cue, Cast(spell).whole(key), 0.8f);
    };
}

void strikeAsPhantom(const EnemyCaster& caster) {
    const qd::GeneralGameObject* target = caster.defaultTarget();
    if (!target) return;
    qd::GamePosition beside = target->getGamePosition();
    beside.x -= caster.facing() * caster.findReal("attackDistance").value_or(280);
    auto* phantom = AfterImageAttack::create(caster.whole("resourceId"), &caster.logic, &caster.spell);
    phantom->animation = caster.text("standAnimation");
    phantom->targetId = target->getId();
    phantom->setGamePosition(beside);
    phantom->setOrientation(caster.facing());
    phantom->setLocalZOrder(phantom->getLocalZOrder() - 1);
    caster.castShadow(*phantom);
    phantom->attack();
}

void strikeThrice(const EnemyCaster& caster) {
    const qd::GeneralGameObject* target = caster.target();
    if (!target || std::exchange(caster.view.isSkillLooping, true)) return;
    const Action done = call([id = caster.self.getId()] { keepCasting(id, false); });
    auto* phantom = AfterImageThreeAttack::create(caster.whole("resourceId"), &caster.logic, &caster.spell, done);
    phantom->targetId = target->getId();
    phantom->setGamePosition(target->getGamePosition());
    phantom->setOrientation(caster.facing());
    caster.castShadow(*phantom);
    phantom->attack();
}

// --- From place to place, once with each round of a flash ---

// "count" says how often; it is there for as long as the flash is.
void blinkAway(const Caster& caster, SpellObject& flash) {
    const int blinks = caster.recall("count").getIntValue() + 1;
    const bool isCutShort =
        caster.view.getAnimationGroupState(AnimationObject::mainTrack)->spellId != caster.spell.getId();
    if (isCutShort) caster.forget({"count"});
    if (caster.recall("count").isNull() || blinks > caster.count("flashCount")) return flash.destroy();
    caster.remember("count", blinks);
    const qd::GamePosition place = caster.randomFreePlace();
    qd::moveTo(caster.self, {place.x, caster.position().y, place.z});
    if (const auto* hero = heroOnField()) caster.self.setOrientation(place.x > hero->getGamePosition().x ? -1 : 1);
    flash.setPosition(caster.view.getPosition());
    flash.setVisible(false);
    flash.timeScale = 0;
    flash.after(caster.seconds("flashInterval"), [&flash] {
        flash.setVisible(true);
        flash.timeScale = 1;
    });
}

int flashAbout(const Caster& caster) {
    if (caster.recall("count").isNull()) {
        if (!caster.flash(blinkAway)) return ANIMATION_NEXT;
        caster.remember("count", 0);
    }
    if (caster.recall("count").getIntValue() < caster.count("flashCount")) return ANIMATION_AGAIN;
    caster.forget({"count"});
    return ANIMATION_NEXT;
}

// --- Copies ---

void withdraw(Enemy& boss, int reason) {
    if (reason == GROUP_DONE && boss.getGameMonster()) qd::hideBehindCopies(*boss.getGameMonster());
}

int sneakUp(const EnemyCaster& caster) {
    if (!caster.self.getVariable("backstabDead").getBoolValue() && stepBehindVictim(caster)) return ANIMATION_NEXT;
    caster.enemy.stand();
    return ANIMATION_STOP;
}

// Also when its spell has gone, as with the boss that has cast it.
void dissolveCopy(Enemy& copy, int, qd::GameSpell* spell) {
    qd::GameMonster* monster = copy.getGameMonster();
    if (!monster) return;
    const auto caster = EnemyCaster::of(copy, spell);
    copy.setVisible(false);
    const qd::GameMonster* boss = qd::endBackstab(*monster);
    if (Enemy* shown = boss && caster ? caster->field.views().getEnemy(boss->getId()) : nullptr)
        shown->setAnimation(1, caster->text("showAnimation"), false);
}

}  // namespace

void registerBossShadows(BossTable& boss) {
    boss.event("EnemyAnimationEvent_afterImageWalkEvent", leaveTrail);
    boss.animation("EnemyAnimation_afterImageWalkLoop", playAgain);
    boss.group("EnemyAnimationGroup_afterImageWalk", doNothing);

    boss.event("EnemyAnimationEvent_afterImageAttackAfterImage", leaveImageOf("afterImageResourceId"));
    boss.event("EnemyAnimationEvent_afterImageAttackStart", withSpell(strikeAsPhantom));
    boss.animation("EnemyAnimation_afterImageAttackCast", goOn);
    boss.group("EnemyAnimationGroup_afterImageAttack", standWhenDone<Enemy>);

    boss.event("EnemyAnimationEvent_threeAttackCastAfterImage", leaveTrail);
    boss.event("EnemyAnimationEvent_threeAttackCastStart", withSpell(strikeThrice));
    boss.animation("EnemyAnimation_threeAttackCast", goOn);
    boss.group("EnemyAnimationGroup_speedUpAndThreeAttack", standWhenDone<Enemy>);

    boss.event("EnemyAnimationEvent_transformStart", leaveImageOf("resourceId"));
    boss.animation("EnemyAnimation_flashLoop", withSpell(flashAbout));

    boss.animation("EnemyAnimation_onStealth", withSpell(enterStealth));
    boss.animation("EnemyAnimation_onStealthStingStand", withSpell(waitInStealth));
    boss.event("EnemyAnimationEvent_onStealthStingAttackEvent", doNothing);
    boss.group("EnemyAnimationGroup_onStealthStingAttackGroup", tidyAndStand(leaveStealth));

    boss.animation("EnemyAnimation_vanish", withSpell(actWithoutTarget));
    boss.group("EnemyAnimationGroup_multipleSelf", withdraw);
    boss.animation("EnemyAnimation_backstabStart", withSpell(sneakUp));
    boss.event("EnemyAnimationEvent_onBackstabAttack", withSpell(backstab));
    boss.group("EnemyAnimationGroup_backstab", dissolveCopy);

    boss.animation("EnemyAnimation_butterfly", withSpell(actWithoutTarget));
    boss.group("EnemyAnimationGroup_butterfly", doNothing);
}
