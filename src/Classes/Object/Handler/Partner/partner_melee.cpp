// The moves that carry a partner over the field, or hit all round it.
#include <algorithm>

#include "Classes/Object/Handler/Partner/partner_moves.h"
#include "Classes/Object/Spell/Control/ClawDartManager.h"
#include "Classes/Object/Spell/Control/HugeBladeCyclotronManager.h"
#include "Classes/Template/MonsterTemplate.h"
#include "rules/effects/effect_rules.h"
#include "world/combat/GameEffect.h"
#include "world/monster/GameMonster.h"

namespace {

// --- The jump ---

constexpr Caster::PlaceNames landingPoint{"x", "y", "z"};

void markLanding(Partner& partner) {
    const auto caster = Caster::of(partner, partner.getCurrentSpell());
    if (!caster || !caster->target() || !caster->target()->isCanAttacked()) return partner.stand();
    partner.setCollisionState(false);
    caster->rememberPlace(landingPoint, caster->target()->getGamePosition());
}

void leaveTheGround(const Caster& caster) { caster.view.setVisible(false); }

void comeDown(const Caster& caster) {
    caster.view.setVisible(true);
    if (caster.recall("x").isNull()) return;
    const qd::GamePosition place = caster.recallPlace(landingPoint);
    partnerOf(caster).setGamePosition({place.x, 0, place.z});
}

void land(const Caster& caster) {
    if (auto* target = caster.target()) caster.spell.actOn(target);
    const double ratio = caster.number("ratio");
    for (const auto& enemy : caster.enemiesAround(caster.number("range")))
        if (enemy->takesEffects()) Cast(&caster.spell).putEffect(caster.whole("effectId"), *enemy, {{"ratio", ratio}});
}

void endJump(const Caster& caster) {
    caster.forgetPlace(landingPoint);
    caster.view.setCollisionState(true);
    caster.view.setVisible(true);
}

// --- All round ---

void eliminate(const Caster& caster) {
    constexpr Caster::PlaceNames centre{"partnerX", "partnerY", "partnerZ"};
    caster.rememberPlace(centre, caster.position());
    caster.spell.actOn(&caster.self);
    caster.forgetPlace(centre);
}

// A guard that is broken leaves it standing too, unless whatever broke it has other plans.
void endGuard(Partner& partner, int reason, qd::GameSpell* spell) {
    if (const auto caster = Caster::of(partner, spell)) dropGuard(*caster);
    if (reason == GROUP_DONE || partner.getPartnerState() == qd::PARTNERSTATE_ATTACK) partner.stand();
}

void burstWithRage(const Caster& caster) {
    for (const auto& enemy : caster.enemies()) castStrikingBuff(caster, "effectInfoTmplId", *enemy);
    flashScreen(caster);
}

// --- Steered ---

void startCyclotron(const Caster& caster) {
    runManager<HugeBladeCyclotronPartnerManager>(caster);
    caster.remember("duration", static_cast<double>(caster.seconds("time")));
}

void stopSteering(const Caster& caster) {
    caster.forget({"duration"});
    caster.stopControlManagers();
}

int spinOn(const Caster& caster) {
    if (caster.countDown() >= 0) return ANIMATION_AGAIN;
    stopSteering(caster);
    return ANIMATION_NEXT;
}

// --- The backstab: at a boss, else an elite, else anybody ---

void chooseVictim(const Caster& caster) {
    const auto might = [](const qd::GeneralGameObject* enemy) {
        const int type = enemy->getMonsterType();
        return type <= qd::MONSTER_BOSS ? type : 0;
    };
    const qd::Fighters enemies = caster.enemies();
    const auto victim = std::ranges::max_element(enemies, {}, might);
    if (victim == enemies.end() || might(*victim) == 0) return;
    if (const auto* stun = caster.castEffect("stunEffectId", **victim)) (*victim)->setVariable("stunId", stun->getId());
    caster.self.setVariable("backstabTargetId", (*victim)->getId());
}

int slipBehindVictim(const Caster& caster) {
    if (stepBehindVictim(caster)) return ANIMATION_NEXT;
    partnerOf(caster).stand();
    return ANIMATION_STOP;
}

void releaseVictim(const Caster& caster) {
    qd::GeneralGameObject* victim = backstabVictim(caster);
    caster.self.removeVariable("backstabTargetId");
    if (!victim) return;
    cancelEffect(victim->getVariable("stunId").getLongValue());
    victim->removeVariable("stunId");
}

// It is out of the fight for as long as its copies are in it.
void hideBehindCopies(Partner& partner, int reason, qd::GameSpell* spell) {
    const auto caster = reason == GROUP_DONE ? Caster::of(partner, spell) : std::nullopt;
    if (!caster) return;
    const auto countsDown = [&](const auto& effect) { return effect->getVariable("partnerList").size() > 0; };
    if (std::ranges::none_of(caster->self.getGameEffectList(), countsDown)) return partner.stand();
    leaveBattle(caster->self);
}

}  // namespace

void registerPartnerMelee(PartnerHandlers& partner) {
    partner.event("PartnerAnimationEvent_onJumpStart", markLanding);
    partner.animation("PartnerAnimation_jumpStart", withSpell(leaveTheGround));
    partner.animation("PartnerAnimation_jumpLoop", withSpell(comeDown));
    partner.animation("PartnerAnimation_jumpEnd", goOn);
    partner.event("PartnerAnimationEvent_onJumpAttack", withSpell(land));
    partner.group("PartnerAnimationGroup_jump", tidyAndStand(endJump));

    partner.event("PartnerAnimationEvent_onEliminate", withSpell(eliminate));
    partner.event("PartnerAnimationEvent_onAttackAngryAttack", withSpell(burstWithRage));
    partner.event("PartnerAnimationEvent_onAttackMult", withSpell(cutEarth));
    partner.animation("PartnerAnimation_frenzyStart", withSpell(startFrenzy));
    partner.animation("PartnerAnimation_frenzyLoop", withSpell(loopForDuration));
    partner.group("PartnerAnimationGroup_frenzy", tidyAndStand(endFrenzy));

    partner.animation("PartnerAnimation_defenseStart", withSpell(startGuardCountdown));
    partner.start("PartnerAnimationStart_defenseLoop", withSpell(raiseGuard));
    partner.animation("PartnerAnimation_defenseLoop", withSpell(holdGuard));
    partner.event("PartnerAnimationEvent_onDefenseAttack", withSpell(strikeAround));
    partner.group("PartnerAnimationGroup_guardBossDefense", endGuard);

    partner.animation("PartnerAnimation_cyclotronStart", withSpell(startCyclotron));
    partner.animation("PartnerAnimation_cyclotronLoop", withSpell(spinOn));
    partner.group("PartnerAnimationGroup_hugeBladeCyclotron", tidyAndStand(stopSteering));
    partner.animation("PartnerAnimation_clawStart", withSpell(runManager<PartnerClawDartManager>));
    partner.animation("PartnerAnimation_clawLoop", loopWhileBusy);
    partner.event("PartnerAnimationEvent_onShredThePreyAttack", &Partner::commitAttack);
    partner.group("PartnerAnimationGroup_clawDart", tidyAndStand(stopSteering));

    partner.start("PartnerAnimationStart_backstabStart", withSpell(chooseVictim));
    partner.animation("PartnerAnimation_backstabStart", withSpell(slipBehindVictim));
    partner.event("PartnerAnimationEvent_onBackstabAttack", withSpell(backstab));
    partner.group("PartnerAnimationGroup_backstab", tidyAndStand(releaseVictim));
    partner.animation("PartnerAnimation_onStealth", withSpell(enterStealth));
    partner.animation("PartnerAnimation_onStealthStingStand", withSpell(waitInStealth));
    partner.group("PartnerAnimationGroup_onStealthStingAttackGroup", tidyAndStand(leaveStealth));
    partner.animation("PartnerAnimation_vanish", withSpell(actWithoutTarget));
    partner.group("PartnerAnimationGroup_multipleSelf", hideBehindCopies);
}
