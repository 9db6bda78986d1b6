#include "EventLog.h"

#include <cstdio>

#include "world/avatar/GameAvatar.h"
#include "world/avatar/GameWeapon.h"
#include "world/combat/BattleAttack.h"
#include "world/combat/GameEffect.h"
#include "world/combat/GameSpell.h"
#include "world/events.h"
#include "world/instance/GameInstance.h"
#include "world/monster/GameMonster.h"
#include "world/partner/GamePartner.h"

namespace qd {

namespace {

std::string number(double value) {
    char text[32];
    std::snprintf(text, sizeof text, "%.6g", value);
    return text;
}

std::string name(Id id) {
    const std::string text = GameObject::getStringId(id);
    return text.empty() ? std::to_string(id) : text;
}

// What a line tells of each payload; of an unknown one only that it came.
template <class T>
std::string describe(const T& data) {
    if constexpr (std::is_same_v<T, std::string>)
        return data;
    else if constexpr (std::is_same_v<T, Id>)
        return name(data);
    else if constexpr (std::is_arithmetic_v<T>)
        return number(data);
    else if constexpr (std::is_convertible_v<const T*, const GameObject*>)
        return data.getStringId();
    else
        return "";
}
std::string describe(const BattleAttack& attack) {
    const auto side = [](const GeneralGameObject* fighter) { return fighter ? fighter->getStringId() : "nobody"; };
    return side(attack.getOwner()) + " on " + side(attack.getTarget()) + ", damage " + number(attack.getRealDamage()) +
           (attack.isCritical() ? ", critical" : "") + (attack.isKilled() ? ", killed" : "");
}
std::string describe(const GameAvatar& it) { return it.getStringId() + ", state " + number(it.getAvatarState()); }
std::string describe(const GameMonster& it) { return it.getStringId() + ", state " + number(it.getMonsterState()); }
std::string describe(const GamePartner& it) { return it.getStringId() + ", state " + number(it.getPartnerState()); }
std::string describe(const GameWeapon& it) { return it.getStringId() + ", state " + number(it.getState()); }
std::string describe(const HpChanged& hp) { return name(hp.gId) + " " + number(hp.hpChanged); }
std::string describe(const IdAmount& data) { return name(data.id) + " " + number(data.amount); }
std::string describe(const IdInt& data) { return name(data.id) + " " + number(data.value); }
std::string describe(const IdFlag& data) { return name(data.id) + (data.on ? " on" : " off"); }
std::string describe(const MonsterMade& made) { return name(made.monsterId) + ", event " + number(made.eventId); }
std::string describe(const SectionRef& section) { return number(section.sceneId) + "/" + number(section.sectionId); }
std::string describe(const TriggerRef& trigger) { return number(trigger.triggerId); }
std::string describe(const BulletEnd& end) { return name(end.gId) + " at " + name(end.hitMonsterId); }
std::string describe(const DropAt& drop) { return name(drop.id); }
std::string describe(const Casting& casting) { return name(casting.spellId) + " on " + name(casting.targetId); }
std::string describe(const WeaponStep& step) { return "phase " + number(step.phase) + ", " + number(step.result); }

}  // namespace

template <class Payload>
void EventLog::hear(Ev<Payload> event) {
    listeners.add(
        event.name,
        [this, event](base::Event& heard) {
            std::string text;
            if constexpr (!std::is_same_v<Payload, None> && requires { sizeof(Payload); })
                if (const auto* data = heard.as<Payload>()) text = describe(*data);
            write(event.name, text);
        },
        -1);  // before the rules answer with events of their own
}

EventLog::EventLog(Write write) : write(std::move(write)) {
    const auto all = [this](auto... events) { (hear(events), ...); };
    all(  // everything but what comes in every frame
        ev::onStartFire, ev::onCancelFire, ev::GuideInstanceEnd, ev::enterInstancePartnerInfoEvent,
        ev::beforeDestroyGameInstanceEvent, ev::chaseHandleFinish, ev::AvatarDieOverEvent, ev::PauseTimeEvent,
        ev::ResumeTimeEvent, ev::StopCutScene, ev::onStopCutSceneOver, ev::HideInfoEvent, ev::OnOpenDropBox,
        ev::DefenceSuccessEvent, ev::MGIntegralTimeOverEvent, ev::InstanceTimeOverFailEvent, ev::onLimitKilled,
        ev::onLimitKillFinished, ev::onLimitKillFailed, ev::BulletNumChanged, ev::weaponReloadStart,
        ev::weaponReloadEnd, ev::violentBomb, ev::ButterflyDeath, ev::removeTemporarySpell, ev::DamageIncreasingEvent,
        ev::SunmonMonsterPlayAniEvent, ev::PromotionEliteLogicEvent, ev::StartSceneEndCutScene, ev::BossBattleStart,
        ev::ChaseKillInstanceStart, ev::AddInstanceLeftTime, ev::addBattleProgressEvent, ev::BossChangPhase,
        ev::RacingPoint, ev::RacingMonsterDie, ev::EscapeAllNumEvent, ev::showMonsterAllHpEvent,
        ev::MonsterKillForSetCount, ev::MonsterKillDead, ev::MoreThanParam, ev::MoreThanParamShow, ev::CutSceneOver,
        ev::endWarningEvent, ev::onLimitKillActivate, ev::CollectSpecialDropItem, ev::LimitSunmonMonsterNumEvent,
        ev::SunmonMonsterSeqNumEvent, ev::SunmonMonsterSeqEvent, ev::SunmonMonsterSeqOverEvent,
        ev::CurSunmonMonsterNumEvent, ev::PartnerOrientationChanged, ev::EnterInstance, ev::MonsterEscape,
        ev::BulletDestroy, ev::SpellThrowObjectHit, ev::SpellThrowObjectDestroy, ev::SpellThrowObjectExplosion,
        ev::MonsterControlEffectEnd, ev::RemoveHolo, ev::ChaseProgressPercent, ev::BaseAddHpPercentEvent,
        ev::survivalGameInstanceEndEvent, ev::PlayEffectAudio, ev::ShowInfoEvent, ev::SetAimPosEvent,
        ev::InstanceFinished, ev::onWinHandleEvent, ev::onFailHandleEvent, ev::FleeMonsterCreate, ev::ResultFail,
        ev::MileStoneFinished, ev::ObjectiveFinished, ev::InstanceObjectiveActived, ev::InstanceObjectiveFinished,
        ev::TriggerEnabled, ev::TriggerDisabled, ev::TriggerPaused, ev::TriggerResumed, ev::EnterTrigger,
        ev::ExitTrigger, ev::SectionOnEnter, ev::SectionFinished, ev::AvatarEnterState, ev::AvatarExitState,
        ev::EngineRefreshWeapons, ev::MonsterEnterState, ev::MonsterExitState, ev::MonsterLandDeath,
        ev::MonsterDieBegin, ev::MonsterDie, ev::spawnMonster, ev::PartnerEnterState, ev::PartnerExitState,
        ev::PartnerEnterBattleState, ev::PartnerExitBattleState, ev::PartnerStateSubvert, ev::PartnerGetUp,
        ev::PartnerDeath, ev::PartnerShowReviveCount, ev::OnCancel, ev::OnceFloatMoveEnd, ev::PlayWoundAnimation,
        ev::PlayShootFlyAnimation, ev::PlayFloatingAnimation, ev::PlayFallAnimation, ev::AttackBegin, ev::DefendBegin,
        ev::AttackDamageFixed, ev::DefendDamageFixed, ev::AttackKilled, ev::AttackKill, ev::AttackDamageCommited,
        ev::AttackDamageCommit, ev::DefendEnd, ev::AttackEnd, ev::CriticalAttack, ev::DamageResist, ev::DamageDodge,
        ev::RecoveryHpFixed, ev::RecoveryHpOver, ev::GameEffectActivated, ev::GameEffectChanged, ev::GameEffectFinished,
        ev::GameEffectCancelled, ev::GameEffectDispelled, ev::AvatarEffectStart, ev::AvatarEffectChanged,
        ev::AvatarEffectEnd, ev::SpellRepowerStart, ev::SpellRepowerEnd, ev::GameSpellPause, ev::GameSpellResume,
        ev::addTemporarySpell, ev::WeaponSetState, ev::EngineWeaponChanged, ev::EngineStartFire, ev::EngineStopFire,
        ev::EngineStartAim, ev::WeaponStartFire, ev::WeaponStopFire, ev::WeaponStartAim, ev::WeaponStopAim,
        ev::EngineWeaponFire, ev::WeaponPrepare, ev::MakeBullet, ev::UseSpecifyWeapon, ev::StandAnimation,
        ev::WalkAnimation, ev::StunAnimation, ev::DeadAnimation, ev::AvatarHpChanged, ev::MonsterHpChanged,
        ev::PartnerHpChanged, ev::AvatarShieldChanged, ev::MonsterExternGrooveChanged, ev::EventHpSupplyLogic,
        ev::ShieldReduce, ev::PassiveSkill, ev::TriggerSpell, ev::addPartnerSkillAnger, ev::BulletPause,
        ev::SpellThrowObjectPause, ev::CastingSpell, ev::MonsterCreated, ev::BulletOverEffect, ev::DropItemCreated,
        ev::ShowDropItem, ev::CollectDropItem, ev::HideDropItem, ev::GoldCountChanged, ev::BoxCountChanged,
        ev::GotSomeItem, ev::ImprisonHappened, ev::roseVineHappened, ev::ImprisonOverTimeHappened, ev::AddHolo,
        ev::setExtarSkill, ev::SurvivalInstanceStart, ev::MonsterKillInstanceStart,
        ev::ShowBeforeSunmonMonsterMessgeEvent, ev::CollectInstanceStart, ev::CreateSunmonMonster,
        ev::SunmonMonsterSurvivalCurWaverEvent, ev::StartCutScene, ev::CreateSpine, ev::ShowSpineInWindow,
        ev::HideSpineInWindow);
}

}  // namespace qd
