// What the battle's scene, its views, spell objects and HUD tell each other. Raise them with raise(), hear them
// with listen(). The simulation's own events stand in world/events.h.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "Classes/UI/events.h"
#include "Classes/Utils/listening.h"
#include "engine/action.h"
#include "net/events.h"
#include "world/events.h"

class Enemy;
class Weapon;

struct EnemyCreated {
    int instanceTmplId = 0;
    int monsterTmplId = 0;
};

struct SwitchMapMsg {
    int mapId = 0;
    int curtainId = 0;  // a skeleton
    std::string animation;
};

struct ToSky {
    qd::Id id = 0;
    engine::Action action;
};

struct ToGround {
    qd::Id id = 0;
    float height = 0;
};

struct ComboMsg {
    int combo = 0;
    int level = 0;
    float percent = 0;  // of the way to the next level, 0 … 1
    float reduceDelay = 0;
};

struct SkillAngerMsg {
    int index = 0;  // 1 or 2 of the current group
    int anger = 0;
};

// Effects that a section sends down on the field.
struct SectionAttackMsg {
    int attack = 0;
    float radius = 0;
    bool hasWarning = false;
    float delay = 0;  // seconds
    int warningTag = 0;
    int warningLayerTag = 0;
    int skeletonId = 0;
    bool loops = false;
    int loopsBeforeRemoval = 1;
    float heal = 0;
    std::string warningAnimation;
    std::string animation;
    bool allAtAvatar = false;
    int count = 0;
    std::map<int, engine::Vec2> points;  // by the effect's index
    bool pointsRelative = false;         // to the avatar
};

namespace ev {

// Pauses, the way out and the way in again.
inline constexpr Ev<None> TimePause{"TimePause"};
inline constexpr Ev<None> Relive{"Relive"};
inline constexpr Ev<LeaveRequest> Replay{"Replay"};  // like "ExitInstance" of net/events.h
inline constexpr Ev<None> EventBattleLost{"EventBattleLost"};
inline constexpr Ev<std::vector<qd::GameInstanceFail*>> FailStrEvent{"FailStrEvent"};
inline constexpr Ev<int> InstanceOnEnter{"InstanceOnEnter"};                    // the instance's template id
inline constexpr Ev<qd::GameInstance> enteringEnd{"SceneState::ENTERING end"};  // twice
inline constexpr Ev<None> SocketDisConnectPassiveHandlerEvent{"SocketDisConnectPassiveHandlerEvent"};

// The field.
inline constexpr Ev<bool> BattleFieldControlable{"BattleFieldControlable"};
inline constexpr Ev<EnemyCreated> enemyCreated{"enemyCreated"};
inline constexpr Ev<SwitchMapMsg> onSwitchMap{"onSwitchMap"};
inline constexpr Ev<qd::GamePosition> ChangeBattleFieldScene{"ChangeBattleFieldScene"};
inline constexpr Ev<float> onChangePlaySpeed{"onChangePlaySpeed"};
inline constexpr Ev<engine::Rect> OpenAddDynamicArrow{"OpenAddDynamicArrow"};  // on the ground
inline constexpr Ev<SectionAttackMsg> onSectionAttack{"onSectionAttack"};
inline constexpr Ev<None> showConversation{"showConversation"};
inline constexpr Ev<None> hideConversation{"hideConversation"};

// Fighters and what they cast.
inline constexpr Ev<None> AvatarDie{"AvatarDie"};
inline constexpr Ev<Enemy> EnemyDie{"EnemyDie"};
inline constexpr Ev<Enemy> BossEmerge{"BossEmerge"};
inline constexpr Ev<ToSky> toSkyEvent{"toSkyEvent"};
inline constexpr Ev<ToGround> toGroundEvent{"toGroundEvent"};
inline constexpr Ev<qd::Id> floatSky{"floatSky"};
inline constexpr Ev<qd::Id> getupEvent{"getupEvent"};
inline constexpr Ev<qd::Id> standEvent{"standEvent"};
inline constexpr Ev<qd::Id> ObjectControlManagerStop{"ObjectControlManagerStop"};
inline constexpr Ev<qd::Id> groundAttackWarningStop{"groundAttackWarningStop"};
inline constexpr Ev<qd::GeneralGameObject> ChannelObjectEnd{"ChannelObjectEnd"};
inline constexpr Ev<Weapon> WeaponChanged{"WeaponChanged"};
inline constexpr Ev<None> WeaponPrepareEnd{"WeaponPrepareEnd"};
inline constexpr Ev<None> TempWeaponOver{"TempWeaponOver"};
inline constexpr Ev<int64_t> UpdateTempWeaponTime{"UpdateTempWeaponTime"};

// From the HUD.
inline constexpr Ev<engine::Vec2> UpdateVelocity{"UpdateVelocity"};  // the stick's
inline constexpr Ev<bool> SetAutoFight{"SetAutoFight"};
inline constexpr Ev<None> SetAvatarUnderHandle{"SetAvatarUnderHandle"};
inline constexpr Ev<None> SwitchPartnerGroup{"SwitchPartnerGroup"};

// To the HUD.
inline constexpr Ev<ComboMsg> onUpdateCombo{"onUpdateCombo"};
inline constexpr Ev<int> onUpdateBombCount{"onUpdateBombCount"};
inline constexpr Ev<None> onDeathAlert{"onDeathAlert"};
inline constexpr Ev<None> showUseLampButton{"showUseLampButton"};
inline constexpr Ev<None> hideUseLampButton{"hideUseLampButton"};
inline constexpr Ev<None> ChangeFireButtonIcon{"ChangeFireButtonIcon"};
inline constexpr Ev<None> showGunWeaponButtonIcon{"showGunWeaponButtonIcon"};
inline constexpr Ev<bool> onWeaponClickEnableEvent{"onWeaponClickEnableEvent"};
inline constexpr Ev<qd::GameSpell> OnAvatarSkill{"OnAvatarSkill"};
inline constexpr Ev<qd::GameSpell> onPartenerSkill{"onPartenerSkill"};
inline constexpr Ev<qd::GameSpell> CanCastAntherSpell{"CanCastAntherSpell"};
inline constexpr Ev<int> onStartAvatarTemporarySkillCD{"onStartAvatarTemporarySkillCD"};  // ms
inline constexpr Ev<SkillAngerMsg> setPartnerSkillAnger{"setPartnerSkillAnger"};

}  // namespace ev
