// What a stage's stars are given for. "monsterTmplId" narrows a rule that counts to one kind of creature or thing.
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameAccount.h"
#include "core/GameObjectManager.h"
#include "core/clock.h"
#include "rules/modes/condition_rules.h"
#include "rules/registration.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameAction.h"
#include "world/combat/GameEffect.h"
#include "world/combat/GameSpell.h"
#include "world/events.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

bool isWanted(const InstanceCondition& condition, const GeneralGameObject* one) {
    const auto* monster = dynamic_cast<const GameMonster*>(one);
    const int wanted = condition.param("monsterTmplId", 0);
    return monster && (wanted == 0 || int(monster->getTmplId()) == wanted);
}

GameAvatar* avatarOf(const InstanceCondition& condition) { return condition.getOwnerInstance()->getAvatar(); }

bool isAvatarsHit(const InstanceCondition& condition, const BattleAttack& attack) {
    return attack.getOwner() == avatarOf(condition);
}

void startClock(InstanceCondition& c, int64_t from) {
    c.setVariable("oldTime", (long long)from);
    c.setVariable("timeLength", 0LL);
}

Verdict pauseClock(InstanceCondition& c) {
    c.setVariable("timeLength", (long long)playedTime(c));
    return Verdict::open;
}

Verdict resumeClock(InstanceCondition& c) {
    startClock(c, GetBattleTime() - playedTime(c));
    return Verdict::open;
}

int64_t timeLimit(const InstanceCondition& c) { return int64_t(c.param("costTime", 0)) * 1000; }

Verdict compareTime(InstanceCondition& c) { return decided(playedTime(c) < timeLimit(c)); }

Verdict countCombo(InstanceCondition& c, BattleAttack& attack) {
    if (!isAvatarsHit(c, attack)) return Verdict::open;
    const bool goesOn = playedTime(c) < c.param("doubleHitInterval", 0);
    if (!goesOn) c.setVariable("maxDoubleHitCount", 0);
    c.setVariable("oldTime", (long long)GetBattleTime());
    return met(countUp(c, "maxDoubleHitCount") >= c.param("maxDoubleHit", 0));
}

Verdict compareBlood(InstanceCondition& c) {
    const GameAvatar* avatar = avatarOf(c);
    if (!avatar || avatar->getMaxHp() <= 0) return Verdict::open;
    return decided(avatar->getHp() / avatar->getMaxHp() > c.param("remainingBlood", 0.0f));
}

// Of several alike, the one furthest left.
const GameMonster* guarded(const InstanceCondition& c) {
    const GameMonster* found = nullptr;
    for (const auto& object : GameObjectManager::getInstance()->getGameObjectsByType(ObjectKind::Monster)) {
        const auto* monster = dynamic_cast<GameMonster*>(object.get());
        if (!monster || int(monster->getTmplId()) != c.param("monsterTmplId", 0)) continue;
        if (!found || monster->getGamePosition().x < found->getGamePosition().x) found = monster;
    }
    return found;
}

Verdict compareMonsterBlood(InstanceCondition& c) {
    const GameMonster* monster = guarded(c);
    return decided(monster && monster->getHpPercent() > c.param("remainingBlood", 0.0f));
}

Verdict findPartner(InstanceCondition& c) {
    const GameAccount* account = avatarOf(c)->getOwner();
    for (int slot = 1; account && slot <= 4; ++slot)
        if (const auto* partner = account->getSelectedPartner(slot))
            if (int(partner->getTmplId()) == c.param("partnerTmplId", 0)) return Verdict::met;
    return Verdict::lost;
}

Verdict findWeapon(InstanceCondition& c, std::vector<GameWeapon*>& weapons) {
    const std::string& wanted = c.getTemplateParams("enTypeName").getStringValue();
    for (const GameWeapon* weapon : weapons)
        if (const auto* type = getTemplate<WeaponTypeTemplate>(weapon->getTemplate()->weaponType))
            if (type->enTypeName == wanted) return Verdict::met;
    return Verdict::lost;
}

Verdict countDeath(InstanceCondition& c, GameMonster& dead) {
    return met(isWanted(c, &dead) && countUp(c, "count") >= c.param("killCount", 0));
}

// Felled by something that she has turned against them.
Verdict countVictim(InstanceCondition& c, BattleAttack& attack) {
    const auto* victim = dynamic_cast<const GameMonster*>(attack.getTarget());
    const bool counts = victim && victim->getTemplate()->race < RACE_OBSTACLE && isWanted(c, attack.getOwner());
    return met(counts && countUp(c, "count") >= c.param("killCount", 0));
}

// What a blow leaves behind hurts on, but was one blow.
bool isAftermath(const BattleAttack& attack) {
    const auto* blow = dynamic_cast<const ActionAttack*>(&attack);
    return blow &&
           !attack.getTarget()
                ->getGameEffectList([&](const GameEffect* effect) {
                    return effect->getVariable("actionId").getLongValue() == int64_t(blow->getAction()->getId());
                })
                .empty();
}

// "spellTmplId" narrows it to one move.
Verdict countWound(InstanceCondition& c, BattleAttack& attack) {
    const auto* cast = dynamic_cast<const SpellAttack*>(&attack);
    const int wanted = c.param("spellTmplId", 0),
              move = cast && cast->getSpell() ? int(cast->getSpell()->getTmplId()) : 0;
    const bool hurts = attack.getTarget() == avatarOf(c) && attack.getDamage() > 0 && !isAftermath(attack) &&
                       isWanted(c, attack.getOwner()) && (wanted == 0 || move == wanted);
    return hurts && countUp(c, "count") > c.param("wounds", 0) ? Verdict::lost : Verdict::open;
}

Verdict endWounds(InstanceCondition&) { return Verdict::met; }

void startCount(InstanceCondition& c) { c.setVariable("count", 0); }

// An end scene comes before "InstanceFinished", and the server hears of the win before the scene.
const std::vector<ConditionRule> stars = {
    {"FinishTimeInstanceStarEvaluationLogic",
     {on(ev::PauseTimeEvent,
         [](InstanceCondition& c) {
             pauseClock(c);
             return playedTime(c) > timeLimit(c) ? Verdict::lost : Verdict::open;
         }),
      on(ev::ResumeTimeEvent, resumeClock), on(ev::StartSceneEndCutScene, compareTime),
      on(ev::InstanceFinished, compareTime)},
     [](InstanceCondition& c) { startClock(c, GetBattleTime()); }},

    {"MaxDoubleHitInstanceStarEvaluationLogic",
     {on(ev::AttackDamageCommit, countCombo), on(ev::PauseTimeEvent, pauseClock), on(ev::ResumeTimeEvent, resumeClock)},
     [](InstanceCondition& c) {
         c.setVariable("maxDoubleHitCount", 0);
         startClock(c, 0);
     }},

    {"DoubleHitCountInstanceStarEvaluationLogic",
     {on(ev::AttackDamageCommit,
         [](InstanceCondition& c, BattleAttack& attack) {
             return met(isAvatarsHit(c, attack) && countUp(c, "curDoubleHitCount") >= c.param("doubleHitCount", 0));
         })},
     [](InstanceCondition& c) { c.setVariable("curDoubleHitCount", 0); }},

    {"MonsterDieStarLogic", {on(ev::MonsterDie, countDeath)}, startCount},
    {"VictimsInstanceStarEvaluationLogic", {on(ev::AttackKill, countVictim)}, startCount},
    {"WoundsInstanceStarEvaluationLogic",
     {on(ev::AttackDamageCommited, countWound), on(ev::StartSceneEndCutScene, endWounds),
      on(ev::InstanceFinished, endWounds)},
     startCount},
    {"LamppostInstanceStarEvaluationLogic",
     {on(ev::CaughtOnLamppost, [](InstanceCondition&, GameMonster&) { return Verdict::met; })}},
    {"FinishBloodInstanceStarEvaluationLogic",
     {on(ev::StartSceneEndCutScene, compareBlood), on(ev::InstanceFinished, compareBlood)}},
    {"MonsterBloodInstanceStarEvaluationLogic",
     {on(ev::MonsterDie,
         [](InstanceCondition& c, GameMonster& dead) { return &dead == guarded(c) ? Verdict::lost : Verdict::open; }),
      on(ev::StartSceneEndCutScene, compareMonsterBlood), on(ev::InstanceFinished, compareMonsterBlood)}},
    {"RacingStarLogic",
     {on(ev::RacingPoint,
         [](InstanceCondition& c, int& points) { return decided(points > c.param("starPoint", 0)); })}},
    {"UseSpecifyPartnerInstanceStarEvaluationLogic", {on(ev::enterInstancePartnerInfoEvent, findPartner)}},
    {"UseSpecifyWeaponInstanceStarEvaluationLogic", {on(ev::UseSpecifyWeapon, findWeapon)}},
};

}  // namespace

// "oldTime" is when the clock began, "timeLength" what it shows while it stands still.
int64_t playedTime(const InstanceCondition& c) {
    const int64_t atPause = c.getVariable("timeLength").getLongValue();
    return atPause ? atPause : GetBattleTime() - c.getVariable("oldTime").getLongValue();
}

void registerStarEvaluations() { registerConditions<InstanceStarEvaluationLogic>(stars); }

}  // namespace qd
