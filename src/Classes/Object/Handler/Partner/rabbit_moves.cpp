// A stunning rap, a sweep, a throw drawn by lot, the carrot run and the flying bombs.
#include <numeric>

#include "Classes/Object/Handler/Partner/partner_moves.h"
#include "Classes/Object/Spell/Control/LuoBoBombPartnerManager.h"
#include "Classes/Utils/UITools.h"
#include "core/random.h"
#include "world/combat/GameSpellThrowObject.h"

namespace {

void rapAndStun(const Caster& caster) {
    const qd::Ref<qd::GeneralGameObject> target = caster.target();
    if (!target) return;
    caster.spell.actOn(target);
    caster.castEffect("stunEffectId", *target);
}

void sweep(const Caster& caster) { caster.actOn(caster.enemiesAround(caster.spell.getCastRangeX())); }

void endSweep(const Caster& caster) {
    caster.forget({"damageCount"});
    clearBusy(caster);
}

// --- By lot: animations 1 to 4 of the group are the four throws, 5 is the end of each ---

void drawThrow(const Caster& caster) {
    std::vector<int> sums;
    for (int i = 1; i <= 4; ++i) {
        const std::string key = "throwObjectIdPower" + std::to_string(i);
        if (caster.has(key.c_str())) sums.push_back(std::max(0, static_cast<int>(caster.number(key.c_str()))));
    }
    std::partial_sum(sums.begin(), sums.end(), sums.begin());
    const int lot = sums.empty() ? 0 : qd::random_between(0, sums.back());
    const int drawn = 1 + static_cast<int>(std::ranges::lower_bound(sums, lot) - sums.begin());
    caster.remember("randAniOffset", drawn);
    caster.view.nextAnimationIndex = drawn;
}

int skipOtherThrows(Partner& partner) {
    partner.nextAnimationIndex = 5;
    return ANIMATION_NEXT;
}

void throwAt(const Caster& caster, qd::GameSpellThrowObject& object, const qd::GamePosition& place) {
    object.targetPosition = place;
    object.initParam(caster.ground("attachGunpoint"), caster.facing(), 0);
    caster.release(object);
}

void throwDrawn(const Caster& caster) {
    const std::string key = "throwObjectId" + std::to_string(caster.recall("randAniOffset").getIntValue());
    const auto object = caster.target() ? caster.newThrowObject(key.c_str()) : nullptr;
    if (object) throwAt(caster, *object, caster.target()->getGamePosition());
}

// --- The carrot run ---

void dashToTarget(const Caster& caster) {
    constexpr float longest = 5;  // seconds
    if (caster.view.isSkillLooping || !caster.target()) return;
    const qd::GamePosition goal{caster.target()->getGamePosition().x, 0, caster.target()->getGamePosition().z};
    const float seconds = std::min(longest, qd::groundDistance(caster.position(), goal) / caster.positive("runSpeed"));
    beBusyWith(caster, {moveTo(seconds, ConvertFromGameSpaceToWorldSpace(goal)),
                        caster.later([goal](const Caster& there) { partnerOf(there).setGamePosition(goal); })});
}

// --- The flying bombs ---

void sendFlyBomb(const Caster& caster) {
    const auto bomb = caster.newThrowObject("throwObjectTrackId");
    if (!bomb) return;
    const auto enemy = randomEnemy(caster);
    bomb->setTarget(enemy);
    throwAt(caster, *bomb, enemy ? enemy->getGamePosition() : caster.randomFreePlace());
}

void sendFlyBombs(const Caster& caster) {
    std::vector<Action> steps;
    for (int i = 0; i < caster.count("sendCount"); ++i)
        steps.insert(steps.end(), {caster.later(sendFlyBomb), delay(caster.seconds("sendInterval"))});
    beBusyWith(caster, steps);
}

}  // namespace

void registerRabbitMoves(PartnerHandlers& partner) {
    partner.event("PartnerAnimationEvent_onRabbitAttackEvent", withSpell(rapAndStun));
    partner.event("PartnerAnimationEvent_onRabbitThreeAttackEvent", withSpell(sweep));
    partner.group("PartnerAnimationGroup_onRabbitThreeAttack", tidyAndStand(endSweep));

    partner.animation("PartnerAnimation_onRabbitRandAttackStand", withSpell(drawThrow));
    for (const char* name : {"PartnerAnimation_onRabbitSkill2", "PartnerAnimation_onRabbitSkill3",
                             "PartnerAnimation_onRabbitSkill4", "PartnerAnimation_onRabbitSkill5"})
        partner.animation(name, skipOtherThrows);
    partner.event("PartnerAnimationEvent_onRabbitRandAttackEvent", withSpell(throwDrawn));
    partner.group("PartnerAnimationEvent_onRabbitRandAttack", standWhenDone<Partner>);

    partner.start("PartnerAnimationstart_onRabbitLuobeiRunStart", withSpell(dashToTarget));
    partner.animation("PartnerAnimation_onRabbitLuobeiRun", loopWhileBusy);
    partner.animation("PartnerAnimation_onRabbitLuobeiPull", withSpell(runManager<LuoBoBombPartnerManager>));
    partner.group("PartnerAnimationEvent_onRabbitLuobeiAttack", tidyAndStand(stopBeingBusy));

    partner.animation("PartnerAnimation_onRabbitFlyBombStart", withSpell(sendFlyBombs));
    partner.animation("PartnerAnimation_onRabbitFlyBombLoop", loopWhileBusy);
    partner.event("PartnerAnimationEvent_onRabbitFlyBombAttackEvent", doNothing);
    partner.group("PartnerAnimationEvent_onRabbitFlyBombAttack", tidyAndStand(stopBeingBusy));
}
