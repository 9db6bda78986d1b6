// What loses a stage, what wins it, and the goals shown on the way.
#include "Classes/Template/InstanceTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "rules/modes/condition_rules.h"
#include "rules/registration.h"
#include "world/events.h"
#include "world/monster/GameMonster.h"

namespace qd {

namespace {

void describe(InstanceCondition& condition, const std::string& textKey) {
    static_cast<GameInstanceFail&>(condition).failDesc = getUIString(textKey);
}

bool isMonster(const InstanceCondition& condition, const GameMonster& monster) {
    return int(monster.getTmplId()) == condition.param("monsterTmplId", 0);
}

bool isSection(const InstanceCondition& condition, const SectionRef& section) {
    const AnyValue &scene = condition.getTemplateParams("sceneId"), &number = condition.getTemplateParams("sectionId");
    return !scene.isNull() && !number.isNull() && section.sceneId == uint32_t(scene.getIntValue()) &&
           section.sectionId == uint16_t(number.getIntValue());
}

const std::vector<ConditionRule> fails = {
    {"AvatarDeathInstanceFailLogic",
     {on(ev::AvatarDieOverEvent, [](InstanceCondition&) { return Verdict::met; })},
     [](InstanceCondition& c) { describe(c, "STR_AVATAR_DEATH"); }},

    {"TimeOverInstanceFailLogic",
     {on(ev::InstanceTimeOverFailEvent,
         [](InstanceCondition& c) {
             const std::string& reason = c.getOwnerInstance()->timeOverReason;
             if (!reason.empty()) describe(c, reason);
             return Verdict::met;
         })},
     [](InstanceCondition& c) { describe(c, "STR_TIME_OVER"); }},

    {"DefenceFailByMissInstanceFailLogic",
     {on(ev::MonsterEscape,
         [](InstanceCondition& c) { return met(countUp(c, "curMonsterEscapeNum") >= c.param("escapeNum", 0)); })},
     [](InstanceCondition& c) {
         emit(c, ev::EscapeAllNumEvent, c.param("escapeNum", 0));
         c.setVariable("curMonsterEscapeNum", 0);
     }},

    {"MonsterDeathInstanceFailLogic",
     {on(ev::MonsterDie, [](InstanceCondition& c, GameMonster& monster) { return met(isMonster(c, monster)); })},
     [](InstanceCondition& c) {
         if (c.getTemplateParams("isShowHp").getBoolValue())
             emit(c, ev::showMonsterAllHpEvent, c.param("monsterTmplId", 0));
     },
     [](InstanceCondition&) { DebugLog("MonsterDeathInstanceFailLogic-unwatchTarget: MonsterDie"); }},

    {"RacingFailLogic",
     {on(ev::RacingPoint, [](InstanceCondition& c, int& points) { return met(points <= c.param("point", 0)); })}},

    {"SurvivalFailInstanceFailLogic",
     {on(ev::survivalGameInstanceEndEvent, [](InstanceCondition&, bool& won) { return met(!won); })}},
};

// A defence is held when all its waves are out and nobody of them is left.
Verdict countSequences(InstanceCondition& c, int& sequences) {
    if (c.getVariable("SunmonMonsterSeqNum").isNull()) c.setVariable("SunmonMonsterSeqNum", sequences);
    return Verdict::open;
}

Verdict endSequence(InstanceCondition& c) {
    const AnyValue& all = c.getVariable("SunmonMonsterSeqNum");
    if (all.isNull()) return Verdict::open;
    const int needed = all.getIntValue();
    if (countUp(c, "curSummonSeqNum") >= needed) c.setVariable("LastMonsterSeq", true);
    return Verdict::open;
}

Verdict countSummoned(InstanceCondition& c, int& alive) {
    if (!c.getVariable("LastMonsterSeq").getBoolValue() || alive != 0) return Verdict::open;
    emit(c, ev::DefenceSuccessEvent);
    return Verdict::met;
}

const std::vector<ConditionRule> milestones = {
    {"SectionFinishInstanceMileStoneLogic",
     {on(ev::SectionFinished, [](InstanceCondition& c, SectionRef& section) { return met(isSection(c, section)); }),
      on(ev::CutSceneOver, [](InstanceCondition&, int& over) { return met(over != 0); })}},

    {"SectionOnEnterInstanceMileStoneLogic",
     {on(ev::SectionOnEnter, [](InstanceCondition& c, SectionRef& section) { return met(isSection(c, section)); })}},

    {"DefenceSuccessByNoMissInstanceMileStoneLogic",
     {on(ev::SunmonMonsterSeqNumEvent, countSequences), on(ev::SunmonMonsterSeqOverEvent, endSequence),
      on(ev::CurSunmonMonsterNumEvent, countSummoned)},
     [](InstanceCondition& c) { c.setVariable("LastMonsterSeq", false); }},

    {"MGIntegralSuccessInstanceMileStoneLogic",
     {on(ev::MGIntegralTimeOverEvent,
         [](InstanceCondition& c) {
             emit(c, ev::DefenceSuccessEvent);
             return Verdict::met;
         })}},

    {"MoreThanParamMileStoneLogic",
     {on(ev::MoreThanParam,
         [](InstanceCondition& c, int& value) {
             DebugLog("curParam == %d", value);
             return met(value >= c.param("param", 0));
         })},
     [](InstanceCondition& c) { emit(*c.getOwnerInstance(), ev::MoreThanParamShow, c.param("param", 0)); }},

    {"RacingSectionFinishMileStoneLogic",
     {on(ev::RacingPoint, [](InstanceCondition& c, int& points) { return met(points >= c.param("point", 0)); })}},

    {"SurvivalFinishInstanceMileStoneLogic",
     {on(ev::survivalGameInstanceEndEvent, [](InstanceCondition&, bool& won) { return met(won); })}},

    {"MonsterKillFinishLogic",
     {on(ev::MonsterKillDead, [](InstanceCondition& c, int& kills) { return met(kills >= c.param("killCount", 0)); })},
     [](InstanceCondition& c) { emit(*c.getOwnerInstance(), ev::MonsterKillForSetCount, c.param("killCount", 0)); }},
};

int firstParam(const InstanceCondition& condition) {
    return static_cast<const GameInstanceObjective&>(condition).getObjectiveTemplate()->param1;
}

// One objective at a time waits for a trigger: when it is over, nobody waits any more.
void stopWaitingForTriggers(InstanceCondition& c) {
    GameInstance* instance = c.getOwnerInstance();
    instance->forEachGameInstanceObjective(
        [instance](GameInstanceObjective* objective) { objective->unwatchTarget(instance, ev::EnterTrigger); });
}

const std::vector<ConditionRule> objectives = {
    {"KillMonsterInstanceObjectiveLogic",
     {on(ev::MonsterDie,
         [](InstanceCondition& c, GameMonster& monster) { return met(int(monster.getTmplId()) == firstParam(c)); })},
     nullptr,
     [](InstanceCondition&) { DebugLog("KillMonsterInstanceObjectiveLogic-unwatchTarget: MonsterDie"); }},

    {"EnterTriggerInstanceObjectiveLogic",
     {on(ev::EnterTrigger,
         [](InstanceCondition& c, TriggerRef& entered) { return met(entered.triggerId == uint16_t(firstParam(c))); })},
     nullptr,
     stopWaitingForTriggers},
};

}  // namespace

void registerConditionLogics() {
    registerConditions<InstanceFailLogic>(fails);
    registerConditions<InstanceMileStoneLogic>(milestones);
    registerConditions<InstanceObjectiveLogic>(objectives);
}

}  // namespace qd
