// What a stage's stars are given for: when it is decided, and how far it is meanwhile. "monsterTmplId" narrows a rule
// that counts to one kind of creature or thing.
#include <algorithm>

#include "Classes/Template/MonsterTemplate.h"
#include "Classes/Template/StageTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "Classes/Template/WeaponTemplate.h"
#include "account/GameAccount.h"
#include "base/text.h"
#include "core/GameObjectManager.h"
#include "core/clock.h"
#include "rules/modes/condition_rules.h"
#include "rules/registration.h"
#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameWeapon.h"
#include "world/battle_view.h"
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

Verdict checkTime(InstanceCondition& c) { return isTimeUp(c) ? Verdict::lost : Verdict::open; }

int comboOf(const InstanceCondition& c) {
    const int64_t sinceLast = foughtTime(c) - c.getVariable("oldTime").getLongValue();
    return sinceLast < c.param("doubleHitInterval", 0) ? c.getVariable("maxDoubleHitCount").getIntValue() : 0;
}

Verdict countCombo(InstanceCondition& c, BattleAttack& attack) {
    if (!isAvatarsHit(c, attack)) return Verdict::open;
    c.setVariable("maxDoubleHitCount", comboOf(c) + 1);
    c.setVariable("oldTime", (long long)foughtTime(c));
    return met(comboOf(c) >= c.param("maxDoubleHit", 0));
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

bool hasPartner(const AnyValue& tmplId, const Crew& crew) {
    return std::ranges::any_of(crew.partners,
                               [&](const auto* partner) { return int(partner->getTmplId()) == tmplId.getIntValue(); });
}

bool hasWeapon(const AnyValue& kind, const Crew& crew) {
    return std::ranges::any_of(crew.hero->getGameWeaponList(), [&](const auto& weapon) {
        const auto* type = getTemplate<WeaponTypeTemplate>(weapon->getTemplate()->weaponType);
        return type && type->enTypeName == kind.getStringValue();
    });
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

// "spellTmplId" narrows it to one move. A cast is one wound, with all that it does later. A part of another move, such
// as a landing or a handful of thrown coals, is one each time.
Verdict countWound(InstanceCondition& c, BattleAttack& attack) {
    const auto* blow = dynamic_cast<const SpellAttack*>(&attack);
    const GameSpell* move = blow ? blow->getSpell() : nullptr;
    const int wanted = c.param("spellTmplId", 0);
    if (attack.getTarget() != avatarOf(c) || attack.getDamage() <= 0 || !isWanted(c, attack.getOwner()) ||
        (wanted != 0 && (!move || int(move->getTmplId()) != wanted)))
        return Verdict::open;
    if (move) {
        const std::string pain = "painBy" + std::to_string(move->getId());
        const AnyValue last = c.getVariable(pain);
        const int64_t hurtsFor = move->isPublic() ? move->getCoolDown() : move->getCoolDownTime();
        c.setVariable(pain, (long long)GetBattleTime());
        if (!last.isNull() && last.getLongValue() >= GetBattleTime() - hurtsFor) return Verdict::open;
    }
    return countUp(c, "count") >= c.param("wounds", 0) ? Verdict::lost : Verdict::open;
}

void startCount(InstanceCondition& c) { c.setVariable("count", 0); }

// --- How far it is ---

using Figures = std::function<std::string(const InstanceCondition&)>;

std::string percent(float part) { return base::format("%d%%", {int(100 * part)}); }

Figures counted(const char* variable, const char* wanted) {
    return [=](const InstanceCondition& c) {
        return base::format("%d/%d", {c.getVariable(variable).getIntValue(), c.param(wanted, 0)});
    };
}

std::string seconds(const InstanceCondition& c) {
    return base::format(getUIString("UI_PAUSE_SECONDS"), {int(foughtTime(c) / 1000), c.param("costTime", 0)});
}

std::string health(const InstanceCondition& c) {
    const GameAvatar* avatar = avatarOf(c);
    return avatar ? percent(avatar->getHpPercent()) : "";
}

std::string guardedHealth(const InstanceCondition& c) {
    const GameMonster* monster = guarded(c);
    return monster ? percent(monster->getHpPercent()) : "";
}

std::string points(const InstanceCondition& c) {
    auto* view = BattleView::running();
    return view ? base::format("%d/%d", {view->getRacingPoint(), c.param("starPoint", 0)}) : "";
}

// --- All of them ---

struct StarRule : ConditionRule {
    Figures figures = nullptr;
    // For what the crew decides: the parameter that says whom it asks for, and whether a crew has it.
    const char* wanted = nullptr;
    bool (*isAboard)(const AnyValue& wanted, const Crew&) = nullptr;
};

class StarLogic : public ListeningLogic<InstanceStarEvaluationLogic> {
 public:
    explicit StarLogic(const StarRule& rule) : ListeningLogic(rule), rule(rule) {}

    std::string figures(const InstanceCondition& star) const override { return rule.figures ? rule.figures(star) : ""; }
    std::optional<bool> comesWith(const StarEvaluationTemplate& star, const Crew& crew) const override {
        if (!rule.isAboard) return std::nullopt;
        return rule.isAboard(paramOf(star.params, rule.wanted), crew);
    }

 private:
    const StarRule& rule;
};

Verdict judgeCrew(InstanceCondition& c) {
    const GameAvatar* hero = avatarOf(c);
    const Crew crew{hero, hero->getOwner()->getSelectedPartners()};
    const StarEvaluationTemplate& star = *static_cast<GameInstanceStarEvaluation&>(c).getStarEvaluationTemplate();
    return decided(*getStrategy<InstanceStarEvaluationLogic>(star.logicType)->comesWith(star, crew));
}

const std::vector<StarRule> stars = {
    {{"FinishTimeInstanceStarEvaluationLogic",
      {on(ev::getCurrentScreenRect, checkTime),  // each frame
       on(ev::InstanceDecided, [](InstanceCondition& c) { return decided(!isTimeUp(c)); })}},
     seconds},

    {{"MaxDoubleHitInstanceStarEvaluationLogic", {on(ev::AttackDamageCommit, countCombo)}},
     [](const InstanceCondition& c) { return base::format("%d/%d", {comboOf(c), c.param("maxDoubleHit", 0)}); }},

    {{"DoubleHitCountInstanceStarEvaluationLogic",
      {on(ev::AttackDamageCommit,
          [](InstanceCondition& c, BattleAttack& attack) {
              return met(isAvatarsHit(c, attack) && countUp(c, "curDoubleHitCount") >= c.param("doubleHitCount", 0));
          })},
      [](InstanceCondition& c) { c.setVariable("curDoubleHitCount", 0); }},
     counted("curDoubleHitCount", "doubleHitCount")},

    {{"MonsterDieStarLogic", {on(ev::MonsterDie, countDeath)}, startCount}, counted("count", "killCount")},
    {{"VictimsInstanceStarEvaluationLogic", {on(ev::AttackKill, countVictim)}, startCount},
     counted("count", "killCount")},
    {{"WoundsInstanceStarEvaluationLogic",
      {on(ev::AttackDamageCommited, countWound),
       on(ev::InstanceDecided, [](InstanceCondition&) { return Verdict::met; })},
      startCount},
     counted("count", "wounds")},
    {{"LamppostInstanceStarEvaluationLogic",
      {on(ev::CaughtOnLamppost, [](InstanceCondition&, GameMonster&) { return Verdict::met; })}}},
    {{"FinishBloodInstanceStarEvaluationLogic", {on(ev::InstanceDecided, compareBlood)}}, health},
    {{"MonsterBloodInstanceStarEvaluationLogic",
      {on(ev::AttackDamageCommited,
          [](InstanceCondition& c, BattleAttack& attack) {
              const bool isIts = attack.getTarget() == guarded(c);  // which may not have come yet
              return isIts && compareMonsterBlood(c) == Verdict::lost ? Verdict::lost : Verdict::open;
          }),
       on(ev::InstanceDecided, compareMonsterBlood)}},
     guardedHealth},
    {{"RacingStarLogic",
      {on(ev::RacingPoint,
          [](InstanceCondition& c, int& points) { return decided(points > c.param("starPoint", 0)); })}},
     points},
    {{"UseSpecifyPartnerInstanceStarEvaluationLogic", {on(ev::enterInstancePartnerInfoEvent, judgeCrew)}},
     nullptr,
     "partnerTmplId",
     hasPartner},
    {{"UseSpecifyWeaponInstanceStarEvaluationLogic", {on(ev::UseSpecifyWeapon, judgeCrew)}},
     nullptr,
     "enTypeName",
     hasWeapon},
};

}  // namespace

void registerStarEvaluations() {
    for (const StarRule& star : stars)
        Strategies<InstanceStarEvaluationLogic>::getInstance().addTemplate(star.name,
                                                                           std::make_unique<StarLogic>(star));
}

}  // namespace qd
