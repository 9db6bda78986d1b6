// What a stage's stars are given for. "monsterTmplId" narrows a rule that counts to one kind of creature or thing.
#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameAccount.h"
#include "core/GameObjectManager.h"
#include "rules/modes/condition_rules.h"
#include "rules/registration.h"
#include "world/avatar/GameAvatar.h"
#include "world/combat/BattleAttack.h"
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

int64_t foughtTime(const InstanceCondition& c) { return int64_t(c.getOwnerInstance()->getPassTime()); }

bool isTimeUp(const InstanceCondition& c) { return foughtTime(c) >= int64_t(c.param("costTime", 0)) * 1000; }

Verdict countCombo(InstanceCondition& c, BattleAttack& attack) {
    if (!isAvatarsHit(c, attack)) return Verdict::open;
    const int64_t sinceLast = foughtTime(c) - c.getVariable("oldTime").getLongValue();
    if (sinceLast >= c.param("doubleHitInterval", 0)) c.setVariable("maxDoubleHitCount", 0);
    c.setVariable("oldTime", (long long)foughtTime(c));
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

// "spellTmplId" narrows it to one move.
Verdict countWound(InstanceCondition& c, BattleAttack& attack) {
    const auto* cast = dynamic_cast<const SpellAttack*>(&attack);
    const int wanted = c.param("spellTmplId", 0),
              move = cast && cast->getSpell() ? int(cast->getSpell()->getTmplId()) : 0;
    const bool hurts = attack.getTarget() == avatarOf(c) && attack.getDamage() > 0 && isWanted(c, attack.getOwner()) &&
                       (wanted == 0 || move == wanted);
    return hurts && countUp(c, "count") > c.param("wounds", 0) ? Verdict::lost : Verdict::open;
}

void startCount(InstanceCondition& c) { c.setVariable("count", 0); }

const std::vector<ConditionRule> stars = {
    {"FinishTimeInstanceStarEvaluationLogic",
     {on(ev::PauseTimeEvent, [](InstanceCondition& c) { return isTimeUp(c) ? Verdict::lost : Verdict::open; }),
      on(ev::InstanceDecided, [](InstanceCondition& c) { return decided(!isTimeUp(c)); })}},

    {"MaxDoubleHitInstanceStarEvaluationLogic",
     {on(ev::AttackDamageCommit, countCombo)},
     [](InstanceCondition& c) { c.setVariable("maxDoubleHitCount", 0); }},

    {"DoubleHitCountInstanceStarEvaluationLogic",
     {on(ev::AttackDamageCommit,
         [](InstanceCondition& c, BattleAttack& attack) {
             return met(isAvatarsHit(c, attack) && countUp(c, "curDoubleHitCount") >= c.param("doubleHitCount", 0));
         })},
     [](InstanceCondition& c) { c.setVariable("curDoubleHitCount", 0); }},

    {"MonsterDieStarLogic", {on(ev::MonsterDie, countDeath)}, startCount},
    {"VictimsInstanceStarEvaluationLogic", {on(ev::AttackKill, countVictim)}, startCount},
    {"WoundsInstanceStarEvaluationLogic",
     {on(ev::AttackDamageCommited, countWound),
      on(ev::InstanceDecided, [](InstanceCondition&) { return Verdict::met; })},
     startCount},
    {"LamppostInstanceStarEvaluationLogic",
     {on(ev::CaughtOnLamppost, [](InstanceCondition&, GameMonster&) { return Verdict::met; })}},
    {"FinishBloodInstanceStarEvaluationLogic", {on(ev::InstanceDecided, compareBlood)}},
    {"MonsterBloodInstanceStarEvaluationLogic",
     {on(ev::MonsterDie,
         [](InstanceCondition& c, GameMonster& dead) { return &dead == guarded(c) ? Verdict::lost : Verdict::open; }),
      on(ev::InstanceDecided, compareMonsterBlood)}},
    {"RacingStarLogic",
     {on(ev::RacingPoint,
         [](InstanceCondition& c, int& points) { return decided(points > c.param("starPoint", 0)); })}},
    {"UseSpecifyPartnerInstanceStarEvaluationLogic", {on(ev::enterInstancePartnerInfoEvent, findPartner)}},
    {"UseSpecifyWeaponInstanceStarEvaluationLogic", {on(ev::UseSpecifyWeapon, findWeapon)}},
};

}  // namespace

void registerStarEvaluations() { registerConditions<InstanceStarEvaluationLogic>(stars); }

}  // namespace qd
