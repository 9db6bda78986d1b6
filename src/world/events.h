// The events of the battle simulation. Each name has one payload type; everything
// in a payload lives only while the event is delivered, so a listener copies what it keeps.
#pragma once

#include <string>
#include <vector>

#include "core/event.h"
#include "world/payloads.h"
#include "world/types.h"

namespace qd {

// These types are used below just as pointers or as the argument of Ev, so declaring them is
// enough and this header stays light. A listener that reads their members has to include the
// header that defines them.
class AnyDict;
class BattleAttack;
class GameAvatar;
class GameDropItem;
class GameEffect;
class GameInstance;
class GameInstanceFail;
class GameInstanceMileStone;
class GameInstanceObjective;
class GameInstanceStarEvaluation;
class GameMonster;
class GamePartner;
class GameSpell;
class GameTrigger;
class GameWeapon;
class GeneralGameObject;
struct CollectInstanceData;
struct CreateSpineMsg;
struct CutSceneMsg;
struct HideSpineInWindowMsg;
struct ShowSpineInWindowMsg;
namespace bt {
// The namespace is opened inside qd, so the full name is qd::bt::BeTreeAction. Declaring it
// outside would create a different class.
class BeTreeAction;
}

// Shared by the avatar, monster and partner events. The struct doesn't say which kind gId belongs
// to, so one handler used for several of these events has to learn it from the event. showEffect
// is off unless the sender sets it.
struct HpChanged {
    Id gId = 0;
    float hpChanged = 0;
    bool showEffect = false;
};

// Both fields have the same type, so a sender that fills them by position has to give the spell
// first and the target second; the compiler would accept them swapped.
struct Casting {
    Id spellId = 0, targetId = 0;
};

// Here sectionId is a full Id, while SectionRef keeps it in 16 bits. Code that hands a section
// from one payload to the other has to make sure that the value fits.
struct MonsterMade {
    Id monsterId = 0, sectionId = 0;
    uint16_t eventId = 0;
};

// sectionId holds 0 to 65535. A larger number assigned to it wraps, so 65537 would arrive as 1 and
// point a listener at another section.
struct SectionRef {
    uint32_t sceneId = 0;
    uint16_t sectionId = 0;
};

// Names the trigger by number together with the avatar that entered or left it, whereas
// TriggerEnabled and its three neighbours pass the GameTrigger itself.
struct TriggerRef {
    Id avatarId = 0;
    uint16_t triggerId = 0;
};

// One shape for eight fire and aim events, so the event name tells which step was taken. The
// weapon is a plain pointer that starts as null and is not owned by the payload.
struct WeaponStep {
    GameWeapon* weapon = nullptr;
    int phase = 0, result = 0;
};

// Each name needs its own star; without the second one, to would be a GameWeapon by value, which
// can't compile with the class merely declared. Both start as null, so a sender that fills in one
// side leaves the other null.
struct WeaponChange {
    GameWeapon *from = nullptr, *to = nullptr;
};

// Like WeaponStep without the phase. Being a type of its own, it can't be passed by mistake where
// a WeaponStep is expected.
struct Shot {
    GameWeapon* weapon = nullptr;
    int result = 0;
};

// The position has its own type, but the movement is given for x and z alone. A listener that
// needs the change in height has to compare two positions.
struct BulletMove {
    Id id = 0;
    GamePosition at;
    float dx = 0, dz = 0;
};

// hitMonsterId stays 0 unless the sender names a monster, so a listener should check it before
// looking one up. The end point comes as three floats, not as the GamePosition that BulletMove
// uses.
struct BulletEnd {
    Id gId = 0, hitMonsterId = 0;
    float posX = 0, posY = 0, posZ = 0;
};

// The same idea as BulletMove, with an angle added and other names for the movement, so a handler
// for one can't simply be reused for the other.
struct ThrowMove {
    Id id = 0;
    GamePosition at;
    float moveX = 0, moveZ = 0, angle = 0;
};

// Serves six drop events. It has no field for an amount, so listeners to GoldCountChanged and
// BoxCountChanged have to get the number from somewhere else.
struct DropAt {
    Id id = 0;
    GamePosition at;
    Id itemId = 0;
};

// The position is held by value and may be copied out, but the drop is a borrowed pointer. What is
// needed from the item has to be read during delivery.
struct DropGot {
    GameDropItem* drop = nullptr;
    GamePosition at;
};

// Four ids of one type stand in a row, so filling them by position depends entirely on this order.
// A sender that has one effect can leave secondEffectId at 0.
struct Vine {
    Id spellId = 0, targetId = 0, effectId = 0, secondEffectId = 0;
};

// Three object ids come first, then two template ids of a fixed 32-bit type. The object ids name
// particular objects and must not be used for a template lookup, nor the other way round.
struct Holo {
    Id receiverId = 0, hostId = 0, effectId = 0;
    uint32_t effectTmplId = 0, infoTmplId = 0;
};

// spellTmplId is signed here, while findGameSpell takes an unsigned 32-bit id. A negative value
// would be converted on the way: -1 becomes 4294967295 and would be looked up as that number.
struct ExtraSkill {
    Id partnerId = 0, targetId = 0;
    int spellTmplId = 0;
};

// The text is held by value, so a copy of the struct is complete and can be kept after the event,
// unlike the payloads that carry pointers.
struct InstanceStartTips {
    int time = 0;
    std::string tips;
};

// The vector belongs to the sender, and copying this struct copies just the pointer. A listener
// that keeps the ids copies the vector itself, after checking for null, which is the default and
// not the same as an empty list.
struct Summoned {
    Id effectId = 0;
    const std::vector<Id>* monsters = nullptr;
};

// The two numbers travel separately and nothing here adds them up, so how they combine is left to
// the listener.
struct WaveNumber {
    int base = 0, wave = 0;
};

namespace ev {

// Events with None are bare signals. A listener learns that something happened and has to read the
// details from the state of the world. The text in each constant is a separate literal, so
// renaming an event means changing both.
inline constexpr Ev<None> onStartFire{"onStartFire"};
inline constexpr Ev<None> onCancelFire{"onCancelFire"};
inline constexpr Ev<None> GuideInstanceEnd{"GuideInstanceEnd"};
inline constexpr Ev<None> LocalHeartbeat{"LocalHeartbeat"};
inline constexpr Ev<None> enterInstancePartnerInfoEvent{"enterInstancePartnerInfoEvent"};
inline constexpr Ev<None> beforeDestroyGameInstanceEvent{"beforeDestroyGameInstanceEvent"};
inline constexpr Ev<None> chaseHandleFinish{"chaseHandleFinish"};
inline constexpr Ev<None> AvatarDieOverEvent{"AvatarDieOverEvent"};
inline constexpr Ev<None> HasSlept{"HasSlept"};  // the computer, with the game
inline constexpr Ev<None> PauseTimeEvent{"PauseTimeEvent"};
inline constexpr Ev<None> ResumeTimeEvent{"ResumeTimeEvent"};
inline constexpr Ev<None> StopCutScene{"StopCutScene"};
inline constexpr Ev<None> onStopCutSceneOver{"onStopCutSceneOver"};
inline constexpr Ev<None> HideInfoEvent{"HideInfoEvent"};
inline constexpr Ev<None> ClockStopped{"ClockStopped"};
inline constexpr Ev<None> OnOpenDropBox{"OnOpenDropBox"};
inline constexpr Ev<None> DefenceSuccessEvent{"DefenceSuccessEvent"};
inline constexpr Ev<None> MGIntegralTimeOverEvent{"MGIntegralTimeOverEvent"};
inline constexpr Ev<None> InstanceTimeOverFailEvent{"InstanceTimeOverFailEvent"};
inline constexpr Ev<None> onLimitKilled{"onLimitKilled"};
inline constexpr Ev<None> onLimitKillFinished{"onLimitKillFinished"};
inline constexpr Ev<None> onLimitKillFailed{"onLimitKillFailed"};
inline constexpr Ev<None> BulletNumChanged{"BulletNumChanged"};
inline constexpr Ev<None> weaponReloadStart{"weaponReloadStart"};
inline constexpr Ev<None> weaponReloadEnd{"weaponReloadEnd"};
inline constexpr Ev<None> violentBomb{"violentBomb"};
inline constexpr Ev<None> ButterflyDeath{"ButterflyDeath"};
// Carries no spell, although addTemporarySpell does. A listener that has to undo the adding must
// remember which spell it was given.
inline constexpr Ev<None> removeTemporarySpell{"removeTemporarySpell"};
inline constexpr Ev<None> DamageIncreasingEvent{"DamageIncreasingEvent"};
inline constexpr Ev<None> SunmonMonsterPlayAniEvent{"SunmonMonsterPlayAniEvent"};
inline constexpr Ev<None> PromotionEliteLogicEvent{"PromotionEliteLogicEvent"};

// The events from here to PartnerOrientationChanged carry a bare int. The type doesn't tell a
// count from a phase or an id, so sender and listener have to agree on the meaning for each name,
// and the compiler can't catch a mix-up.
inline constexpr Ev<int> StartSceneEndCutScene{"StartSceneEndCutScene"};
inline constexpr Ev<int> BossBattleStart{"BossBattleStart"};
inline constexpr Ev<int> ChaseKillInstanceStart{"ChaseKillInstanceStart"};
inline constexpr Ev<int> AddInstanceLeftTime{"AddInstanceLeftTime"};
inline constexpr Ev<int> addBattleProgressEvent{"addBattleProgressEvent"};
inline constexpr Ev<int> BossChangPhase{"BossChangPhase"};
inline constexpr Ev<int> RacingPoint{"RacingPoint"};
inline constexpr Ev<int> RacingMonsterDie{"RacingMonsterDie"};
inline constexpr Ev<int> EscapeAllNumEvent{"EscapeAllNumEvent"};
inline constexpr Ev<int> showMonsterAllHpEvent{"showMonsterAllHpEvent"};
inline constexpr Ev<int> MonsterKillForSetCount{"MonsterKillForSetCount"};
inline constexpr Ev<int> MonsterKillDead{"MonsterKillDead"};
// This name and the next differ by a suffix and carry the same type, so subscribing to the wrong
// one compiles without complaint.
inline constexpr Ev<int> MoreThanParam{"MoreThanParam"};
inline constexpr Ev<int> MoreThanParamShow{"MoreThanParamShow"};
inline constexpr Ev<int> CutSceneOver{"CutSceneOver"};
inline constexpr Ev<int> endWarningEvent{"endWarningEvent"};
inline constexpr Ev<int> onLimitKillActivate{"onLimitKillActivate"};
inline constexpr Ev<int> CollectSpecialDropItem{"CollectSpecialDropItem"};
inline constexpr Ev<int> LimitSunmonMonsterNumEvent{"LimitSunmonMonsterNumEvent"};
inline constexpr Ev<int> SunmonMonsterSeqNumEvent{"SunmonMonsterSeqNumEvent"};
inline constexpr Ev<int> SunmonMonsterSeqEvent{"SunmonMonsterSeqEvent"};
inline constexpr Ev<int> SunmonMonsterSeqOverEvent{"SunmonMonsterSeqOverEvent"};
inline constexpr Ev<int> CurSunmonMonsterNumEvent{"CurSunmonMonsterNumEvent"};
inline constexpr Ev<int> PartnerOrientationChanged{"PartnerOrientationChanged"};

// These events pass an id, not an object. It can be copied and kept freely, but the listener has
// to look the object up itself and be ready to find nothing.
inline constexpr Ev<Id> EnterInstance{"EnterInstance"};
inline constexpr Ev<Id> MonsterEscape{"MonsterEscape"};
inline constexpr Ev<Id> BulletDestroy{"BulletDestroy"};
inline constexpr Ev<Id> SpellThrowObjectHit{"SpellThrowObjectHit"};
inline constexpr Ev<Id> SpellThrowObjectDestroy{"SpellThrowObjectDestroy"};
inline constexpr Ev<Id> SpellThrowObjectExplosion{"SpellThrowObjectExplosion"};
inline constexpr Ev<Id> MonsterControlEffectEnd{"MonsterControlEffectEnd"};
// Takes a single id, where AddHolo brings a whole Holo with three of them. Sender and listener
// must agree on which of the three is meant.
inline constexpr Ev<Id> RemoveHolo{"RemoveHolo"};

// The payload is a plain float with no range in its type, so a listener that fills a bar from it
// should not take for granted whether the scale ends at 1 or 100.
inline constexpr Ev<float> ChaseProgressPercent{"ChaseProgressPercent"};
inline constexpr Ev<float> weaponReloading{"weaponReloading"};
inline constexpr Ev<float> BaseAddHpPercentEvent{"BaseAddHpPercentEvent"};

inline constexpr Ev<bool> survivalGameInstanceEndEvent{"survivalGameInstanceEndEvent"};

inline constexpr Ev<std::string> PlayEffectAudio{"PlayEffectAudio"};
inline constexpr Ev<std::string> ShowInfoEvent{"ShowInfoEvent"};

inline constexpr Ev<Point2D> SetAimPosEvent{"SetAimPosEvent"};

// The instance is merely declared in this header, so a listener needs its full class to ask it
// anything. It is the sender's object, and a pointer to it must not be kept beyond the delivery.
inline constexpr Ev<GameInstance> InstanceDecided{"InstanceDecided"};  // an end scene may lie before the next
inline constexpr Ev<GameInstance> InstanceFinished{"InstanceFinished"};
inline constexpr Ev<GameInstance> getCurrentScreenRect{"getCurrentScreenRect"};
inline constexpr Ev<GameInstance> onWinHandleEvent{"onWinHandleEvent"};
inline constexpr Ev<GameInstance> onFailHandleEvent{"onFailHandleEvent"};
inline constexpr Ev<GameInstance> FleeMonsterCreate{"FleeMonsterCreate"};

inline constexpr Ev<GameInstanceFail> ResultFail{"ResultFail"};

inline constexpr Ev<GameInstanceMileStone> MileStoneFinished{"MileStoneFinished"};

inline constexpr Ev<GameInstanceObjective> ObjectiveFinished{"ObjectiveFinished"};
inline constexpr Ev<GameInstanceObjective> InstanceObjectiveActived{"InstanceObjectiveActived"};
inline constexpr Ev<GameInstanceObjective> InstanceObjectiveFinished{"InstanceObjectiveFinished"};

inline constexpr Ev<GameInstanceStarEvaluation> StarDecided{"StarDecided"};  // earned, or lost for this run

// The four events that pass the trigger itself. EnterTrigger and ExitTrigger below send numbers
// instead, so the two groups can't share a handler.
inline constexpr Ev<GameTrigger> TriggerEnabled{"TriggerEnabled"};
inline constexpr Ev<GameTrigger> TriggerDisabled{"TriggerDisabled"};
inline constexpr Ev<GameTrigger> TriggerPaused{"TriggerPaused"};
inline constexpr Ev<GameTrigger> TriggerResumed{"TriggerResumed"};

inline constexpr Ev<TriggerRef> EnterTrigger{"EnterTrigger"};
inline constexpr Ev<TriggerRef> ExitTrigger{"ExitTrigger"};

inline constexpr Ev<SectionRef> SectionOnEnter{"SectionOnEnter"};
inline constexpr Ev<SectionRef> SectionFinished{"SectionFinished"};

// The avatar comes along, but not the state that it enters or leaves. A listener that needs it has
// to ask the avatar while the event is delivered.
inline constexpr Ev<GameAvatar> AvatarEnterState{"AvatarEnterState"};
inline constexpr Ev<GameAvatar> AvatarExitState{"AvatarExitState"};
inline constexpr Ev<GameAvatar> EngineRefreshWeapons{"EngineRefreshWeapons"};
inline constexpr Ev<GameAvatar> UpdateAvatarForPartnerFollowPosition{"UpdateAvatarForPartnerFollowPosition"};

// Monsters have their own pair of state events, apart from those of avatars and partners. Code
// that follows every fighter has to subscribe to all three pairs.
inline constexpr Ev<GameMonster> MonsterEnterState{"MonsterEnterState"};
inline constexpr Ev<GameMonster> MonsterExitState{"MonsterExitState"};
inline constexpr Ev<GameMonster> MonsterLandDeath{"MonsterLandDeath"};
// The beginning of a death and the death are separate events with the same payload. A listener
// that counts kills should use one of them, or the same monster may be counted twice.
inline constexpr Ev<GameMonster> MonsterDieBegin{"MonsterDieBegin"};
inline constexpr Ev<GameMonster> MonsterDie{"MonsterDie"};
inline constexpr Ev<GameMonster> MonsterFled{"MonsterFled"};
inline constexpr Ev<GameMonster> CaughtOnLamppost{"CaughtOnLamppost"};
inline constexpr Ev<GameMonster> spawnMonster{"spawnMonster"};

inline constexpr Ev<GamePartner> PartnerEnterState{"PartnerEnterState"};
inline constexpr Ev<GamePartner> PartnerExitState{"PartnerExitState"};
// Distinct from PartnerEnterState above it: the containers sort partners by battle state, so code
// that caches the attack or assist list has more reason to follow this pair.
inline constexpr Ev<GamePartner> PartnerEnterBattleState{"PartnerEnterBattleState"};
inline constexpr Ev<GamePartner> PartnerExitBattleState{"PartnerExitBattleState"};
inline constexpr Ev<GamePartner> PartnerStateSubvert{"PartnerStateSubvert"};
inline constexpr Ev<GamePartner> PartnerGetUp{"PartnerGetUp"};
inline constexpr Ev<GamePartner> PartnerDeath{"PartnerDeath"};
inline constexpr Ev<GamePartner> PartnerShowReviveCount{"PartnerShowReviveCount"};

// The payload is the general class, so one handler can serve different kinds of object. Anything
// particular to one kind has to be found out by the handler.
inline constexpr Ev<GeneralGameObject> OnCancel{"OnCancel"};
inline constexpr Ev<GeneralGameObject> OnceFloatMoveEnd{"OnceFloatMoveEnd"};
inline constexpr Ev<GeneralGameObject> PlayWoundAnimation{"PlayWoundAnimation"};
inline constexpr Ev<GeneralGameObject> PlayShootFlyAnimation{"PlayShootFlyAnimation"};
inline constexpr Ev<GeneralGameObject> PlayFloatingAnimation{"PlayFloatingAnimation"};
inline constexpr Ev<GeneralGameObject> PlayFallAnimation{"PlayFallAnimation"};

// The attack is passed as one object to the events from here to RecoveryHpOver, for the attacking
// and the defending side alike. A handler for several of them needs the event to know how far the
// attack has come.
inline constexpr Ev<BattleAttack> AttackBegin{"AttackBegin"};
inline constexpr Ev<BattleAttack> DefendBegin{"DefendBegin"};
inline constexpr Ev<BattleAttack> AttackDamageFixed{"AttackDamageFixed"};
inline constexpr Ev<BattleAttack> DefendDamageFixed{"DefendDamageFixed"};
// AttackKilled and AttackKill are two different events, as are AttackDamageCommited and
// AttackDamageCommit below. They share a payload type, so choosing the wrong one of a pair
// compiles and simply listens to something else.
inline constexpr Ev<BattleAttack> AttackKilled{"AttackKilled"};
inline constexpr Ev<BattleAttack> AttackKill{"AttackKill"};
inline constexpr Ev<BattleAttack> AttackDamageCommited{"AttackDamageCommited"};
inline constexpr Ev<BattleAttack> AttackDamageCommit{"AttackDamageCommit"};
inline constexpr Ev<BattleAttack> DefendEnd{"DefendEnd"};
inline constexpr Ev<BattleAttack> AttackEnd{"AttackEnd"};
inline constexpr Ev<BattleAttack> CriticalAttack{"CriticalAttack"};
inline constexpr Ev<BattleAttack> DamageResist{"DamageResist"};
inline constexpr Ev<BattleAttack> DamageDodge{"DamageDodge"};
inline constexpr Ev<BattleAttack> RecoveryHpFixed{"RecoveryHpFixed"};
inline constexpr Ev<BattleAttack> RecoveryHpOver{"RecoveryHpOver"};

// Two groups of names carry a GameEffect: five that begin with GameEffect and three that begin
// with AvatarEffect. Subscribing to one group doesn't bring the events of the other.
inline constexpr Ev<GameEffect> GameEffectActivated{"GameEffectActivated"};
inline constexpr Ev<GameEffect> GameEffectChanged{"GameEffectChanged"};
inline constexpr Ev<GameEffect> GameEffectFinished{"GameEffectFinished"};
inline constexpr Ev<GameEffect> GameEffectCancelled{"GameEffectCancelled"};
inline constexpr Ev<GameEffect> GameEffectDispelled{"GameEffectDispelled"};
inline constexpr Ev<GameEffect> AvatarEffectStart{"AvatarEffectStart"};
inline constexpr Ev<GameEffect> AvatarEffectChanged{"AvatarEffectChanged"};
inline constexpr Ev<GameEffect> AvatarEffectEnd{"AvatarEffectEnd"};

inline constexpr Ev<GameSpell> SpellRepowerStart{"SpellRepowerStart"};
inline constexpr Ev<GameSpell> SpellRepowerEnd{"SpellRepowerEnd"};
inline constexpr Ev<GameSpell> GameSpellPause{"GameSpellPause"};
inline constexpr Ev<GameSpell> GameSpellResume{"GameSpellResume"};
// The payload is the spell itself, borrowed for the delivery. A listener that wants to find it
// again later can keep its id.
inline constexpr Ev<GameSpell> addTemporarySpell{"addTemporarySpell"};

inline constexpr Ev<GameWeapon> WeaponSetState{"WeaponSetState"};
inline constexpr Ev<GameWeapon> EngineWeaponChanged{"EngineWeaponChanged"};

inline constexpr Ev<WeaponStep> EngineStartFire{"EngineStartFire"};
inline constexpr Ev<WeaponStep> EngineStopFire{"EngineStopFire"};
inline constexpr Ev<WeaponStep> EngineStartAim{"EngineStartAim"};
inline constexpr Ev<WeaponStep> WeaponStartFire{"WeaponStartFire"};
inline constexpr Ev<WeaponStep> WeaponStopFire{"WeaponStopFire"};
inline constexpr Ev<WeaponStep> WeaponStartAim{"WeaponStartAim"};
inline constexpr Ev<WeaponStep> WeaponStopAim{"WeaponStopAim"};
inline constexpr Ev<WeaponStep> EngineWeaponFire{"EngineWeaponFire"};

inline constexpr Ev<WeaponChange> WeaponPrepare{"WeaponPrepare"};

inline constexpr Ev<Shot> MakeBullet{"MakeBullet"};

// Copying the vector copies the pointers and not the weapons, so even a copied list must not be
// relied on after the delivery.
inline constexpr Ev<std::vector<GameWeapon*>> UseSpecifyWeapon{"UseSpecifyWeapon"};

// The four animation events pass the behaviour tree action, not the fighter, so a listener has to
// get from the action to the figure it should animate.
inline constexpr Ev<bt::BeTreeAction> StandAnimation{"StandAnimation"};
inline constexpr Ev<bt::BeTreeAction> WalkAnimation{"WalkAnimation"};
inline constexpr Ev<bt::BeTreeAction> StunAnimation{"StunAnimation"};
inline constexpr Ev<bt::BeTreeAction> DeadAnimation{"DeadAnimation"};

inline constexpr Ev<HpChanged> AvatarHpChanged{"AvatarHpChanged"};
inline constexpr Ev<HpChanged> MonsterHpChanged{"MonsterHpChanged"};
inline constexpr Ev<HpChanged> PartnerHpChanged{"PartnerHpChanged"};

// An id with an amount, and the event name alone says what the amount measures. Shield and hp
// supply share this type, so their handlers must not be exchanged.
inline constexpr Ev<IdAmount> AvatarShieldChanged{"AvatarShieldChanged"};
inline constexpr Ev<IdAmount> MonsterExternGrooveChanged{"MonsterExternGrooveChanged"};
inline constexpr Ev<IdAmount> EventHpSupplyLogic{"EventHpSupplyLogic"};
inline constexpr Ev<IdAmount> ShieldReduce{"ShieldReduce"};

inline constexpr Ev<IdInt> UpdateOrientation{"UpdateOrientation"};
inline constexpr Ev<IdInt> PassiveSkill{"PassiveSkill"};
inline constexpr Ev<IdInt> TriggerSpell{"TriggerSpell"};
inline constexpr Ev<IdInt> addPartnerSkillAnger{"addPartnerSkillAnger"};

// One event covers both directions, with the flag telling them apart, whereas spells use the two
// events GameSpellPause and GameSpellResume.
inline constexpr Ev<IdFlag> BulletPause{"BulletPause"};
inline constexpr Ev<IdFlag> SpellThrowObjectPause{"SpellThrowObjectPause"};

inline constexpr Ev<IdPosition> UpdateGeneralGameObjectPosition{"UpdateGeneralGameObjectPosition"};

inline constexpr Ev<Casting> CastingSpell{"CastingSpell"};

inline constexpr Ev<MonsterMade> MonsterCreated{"MonsterCreated"};

inline constexpr Ev<BulletMove> BulletPosChanged{"BulletPosChanged"};

inline constexpr Ev<BulletEnd> BulletOverEffect{"BulletOverEffect"};

inline constexpr Ev<ThrowMove> SpellThrowObjectPosChanged{"SpellThrowObjectPosChanged"};

inline constexpr Ev<DropAt> DropItemCreated{"DropItemCreated"};
inline constexpr Ev<DropAt> ShowDropItem{"ShowDropItem"};
inline constexpr Ev<DropAt> CollectDropItem{"CollectDropItem"};
inline constexpr Ev<DropAt> HideDropItem{"HideDropItem"};
inline constexpr Ev<DropAt> GoldCountChanged{"GoldCountChanged"};
inline constexpr Ev<DropAt> BoxCountChanged{"BoxCountChanged"};

inline constexpr Ev<DropGot> GotSomeItem{"GotSomeItem"};

inline constexpr Ev<Vine> ImprisonHappened{"ImprisonHappened"};
inline constexpr Ev<Vine> roseVineHappened{"roseVineHappened"};

// Unlike ImprisonHappened, this one carries an AnyDict and not a Vine, so its contents aren't
// checked by the compiler as named fields would be.
inline constexpr Ev<AnyDict> ImprisonOverTimeHappened{"ImprisonOverTimeHappened"};

inline constexpr Ev<Holo> AddHolo{"AddHolo"};

inline constexpr Ev<ExtraSkill> setExtarSkill{"setExtarSkill"};

inline constexpr Ev<InstanceStartTips> SurvivalInstanceStart{"SurvivalInstanceStart"};
inline constexpr Ev<InstanceStartTips> MonsterKillInstanceStart{"MonsterKillInstanceStart"};
// Borrows the payload of the start events for its time and text, so a field added there reaches
// this message too.
inline constexpr Ev<InstanceStartTips> ShowBeforeSunmonMonsterMessgeEvent{"ShowBeforeSunmonMonsterMessgeEvent"};

inline constexpr Ev<CollectInstanceData> CollectInstanceStart{"CollectInstanceStart"};

// The list inside the payload is a pointer and may be null, so a listener checks it before walking
// the ids.
inline constexpr Ev<Summoned> CreateSunmonMonster{"CreateSunmonMonster"};

inline constexpr Ev<WaveNumber> SunmonMonsterSurvivalCurWaverEvent{"SunmonMonsterSurvivalCurWaverEvent"};

inline constexpr Ev<CutSceneMsg> StartCutScene{"StartCutScene"};

inline constexpr Ev<CreateSpineMsg> CreateSpine{"CreateSpine"};

inline constexpr Ev<ShowSpineInWindowMsg> ShowSpineInWindow{"ShowSpineInWindow"};

inline constexpr Ev<HideSpineInWindowMsg> HideSpineInWindow{"HideSpineInWindow"};

}  // namespace ev
}  // namespace qd
