// A partner's states, plain blows and combos.
#include "Classes/Object/Handler/Partner/partner_moves.h"
#include "Classes/Object/Handler/register_handlers.h"
#include "Classes/Object/Handler/spotlight.h"
#include "core/random.h"
#include "world/GameWorld.h"
#include "world/combat/GameAction.h"

constexpr int timedPartTag = 888;  // of the action that keeps a move busy

void beBusyWith(const Caster& caster, std::vector<Action> steps) {
    caster.view.isSkillLooping = true;
    steps.push_back(caster.later(clearBusy));
    caster.view.runAction(sequence(steps))->setTag(timedPartTag);
}

void stopBeingBusy(const Caster& caster) {
    caster.view.stopActionByTag(timedPartTag);
    partnerOf(caster).setGamePosition(caster.position());  // a dash moves only the view until it is there
    clearBusy(caster);
}

qd::Ref<qd::GeneralGameObject> randomEnemy(const Caster& caster) {
    const qd::Fighters enemies = caster.enemies();
    if (enemies.empty()) return nullptr;
    return enemies[qd::random_between(0, static_cast<int>(enemies.size()) - 1)];
}

void castStrikingBuff(const Caster& caster, const char* key, qd::GeneralGameObject& on) {
    applyWithStep(qd::newBuff(caster.whole(key), &caster.self), caster.spell, on);
}

namespace {

// --- States ---

auto followedBy(const char* group) {
    return [group](Partner& partner, int reason) {
        if (reason == GROUP_DONE) partner.play(group);
    };
}

void recoverFromWound(Partner& partner, int reason) {
    const qd::PartnerState state = partner.getPartnerState();
    if (reason != GROUP_DONE || state == qd::PARTNERSTATE_DEATH || state == qd::PARTNERSTATE_EXTERNALCONTROL) return;
    if (state == qd::PARTNERSTATE_STUN) return void(partner.play("stun"));
    partner.stand();
}

// --- Blows ---

void strikeTarget(const Caster& caster) {
    if (auto* target = caster.target()) caster.spell.actOn(target);
}

void strikeDefaultTarget(const Caster& caster) {
    if (auto* target = caster.defaultTarget()) caster.spell.actOn(target);
}

void strikeTargetOrStand(Partner& partner) {
    const auto caster = Caster::of(partner, partner.getCurrentSpell());
    caster && caster->target() ? strikeTarget(*caster) : partner.stand();
}

void whirl(const Caster& caster) { caster.spell.actOn(caster.target()); }

void actOnItself(const Caster& caster) {
    const qd::Id stepId = qd::GameWorld::getInstance()->newId(qd::ObjectKind::Action);
    caster.spell.actOn(&caster.self, qd::GameAction::create(stepId, &caster.spell));
}

// --- Combos; the spell counts their steps ---

void endBatter(Partner& partner, int reason, qd::GameSpell* spell) {
    if (reason != GROUP_DONE) return;
    const auto caster = Caster::of(partner, spell);
    if (!caster || !endCombo(*caster)) return partner.stand();
    partner.getGamePartner()->updateNextSpellWithTmplId(caster->whole("nextSepll"));
    qd::GameSpell* next = partner.getCurrentSpell();
    if (next == spell || !caster->target() || !next->castTo(caster->target())) partner.stand();
}

// After two plain blows the heavy one is next.
void endHeadButt(Partner& partner, int reason, qd::GameSpell* spell) {
    if (reason != GROUP_DONE) return;
    const auto caster = Caster::of(partner, spell);
    if (caster && caster->recall("step").getIntValue() == 1) {
        partner.getGamePartner()->updateNextSpellWithTmplId(caster->whole("nextSepll"));
        caster->forget({"step"});
    } else if (caster) {
        countStep(*caster);
    }
    partner.stand();
}

void endLastBlow(Partner& partner, int reason) {
    if (reason != GROUP_DONE || !partner.getGamePartner()) return;
    partner.getGamePartner()->setNextSpell(nullptr);
    partner.stand();
}

void startThreeBlows(const Caster& caster) { caster.remember("curCount", 1); }
void endThreeBlows(const Caster& caster) { caster.forget({"curCount"}); }

}  // namespace

void registerPartnerHandlers() {
    PartnerHandlers partner;
    partner.group("PartnerAnimationGroup_stand", followedBy("stand"));
    partner.group("PartnerAnimationGroup_run", followedBy("run"));
    partner.group("PartnerAnimationGroup_stun", followedBy("stun"));
    partner.group("PartnerAnimationGroup_subvert", followedBy("death"));
    partner.group("PartnerAnimationGroup_standWound", recoverFromWound);
    for (const char* name :
         {"PartnerAnimationGroup_getup", "PartnerAnimationGroup_attack", "PartnerAnimationGroup_eliminate",
          "PartnerAnimationGroup_taunt", "PartnerAnimationGroup_storm", "PartnerAnimationGroup_cast",
          "PartnerAnimationGroup_fireSupport", "PartnerAnimationGroup_skillEnd",
          "PartnerAnimationEvent_whirlwindAttack"})
        partner.group(name, standWhenDone<Partner>);

    partner.event("PartnerAnimationEvent_onAttack", withSpell(strikeTarget));
    partner.event("PartnerAnimationEvent_onStorm", withSpell(actWithoutTarget));
    partner.event("PartnerAnimationEvent_onWhirlwindAttack", withSpell(whirl));
    partner.start("PartnerAnimationEvent_onCastStart", withSpell(actOnItself));
    partner.event("PartnerAnimationEvent_onKing", withSpell(takeSpotlight));
    partner.start("PartnerAnimationStar_onKing", withSpell(takeSpotlight));

    partner.event("PartnerAnimationEvent_onBatter", strikeTargetOrStand);
    partner.animation("PartnerAnimationEvent_attack1", withSpell(countStep));
    partner.animation("PartnerAnimationEvent_attack2", withSpell(countStep));
    partner.animation("PartnerAnimationEvent_attack3", goOn);
    partner.group("PartnerAnimationGroup_batter", endBatter);
    partner.group("PartnerAnimationGroup_attackByHead", endHeadButt);
    partner.group("PartnerAnimationGroup_attack3", endLastBlow);
    partner.group("PartnerAnimationGroup_attackHeavey", endLastBlow);
    partner.start("PartnerAnimationStart_threeAttackStart", withSpell(startThreeBlows));
    partner.event("PartnerAnimationEvent_onThreeAttack", withSpell(strikeDefaultTarget));
    partner.group("PartnerAnimationGroup_threeAttackEnd", tidyAndStand(endThreeBlows));

    registerPartnerShots(partner);
    registerPartnerMelee(partner);
    registerRabbitMoves(partner);
    registerPartnerElements(partner);
}

// What every partner does; the moves of its spells come from the table of handlers.
void Partner::initAnimationHandlers() {
    for (const std::string group :
         {"stand", "run", "attack3", "attackHeavey", "subvert", "getup", "stun", "standWound"})
        installGroupHandler(group, "PartnerAnimationGroup_" + group);
    installGroupHandler("attack", "PartnerAnimationGroup_batter");
    installEventHandler("onAttack", "PartnerAnimationEvent_onAttack");
    installEventHandler("onKing", "PartnerAnimationEvent_onKing");
    installHandlerTemplates(partnerId, getGamePartner()->getTmplId());
}
