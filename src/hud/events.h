// What the HUD's widgets tell each other. What they hear from the scene stands in its battle_events.h.
#pragma once

#include <vector>

#include "Classes/Scene/Battle/battle_events.h"

class PartnerBattleGroupUI;

struct GunStreak {
    int kills = 0;
    int tier = 0;  // 0 … 2
};

namespace ev {

inline constexpr Ev<None> onCancelDeathAlert{"onCancelDeathAlert"};
inline constexpr Ev<qd::GameAvatar> AvatarMpChanged{"AvatarMpChanged"};
inline constexpr Ev<PartnerBattleGroupUI> PartnerGroupCoolDownEnd{"PartnerGroupCoolDownEnd"};

// The fixed gun and its heat.
inline constexpr Ev<bool> MachineGunAttackEvent{"MachineGunAttackEvent"};  // true: it fires by itself
inline constexpr Ev<None> MachineGunStopAttackEvent{"MachineGunStopAttackEvent"};
inline constexpr Ev<qd::GamePosition> MachineGunMoveEvent{"MachineGunMoveEvent"};
inline constexpr Ev<None> AddOverloadProgressEvent{"AddOverloadProgressEvent"};
inline constexpr Ev<None> ResetGunCoolingTimeEvent{"ResetGunCoolingTimeEvent"};
inline constexpr Ev<None> ToWeaponMaxtemperatureEvent{"ToWeaponMaxtemperatureEvent"};
inline constexpr Ev<None> ToWeaponCanAttacktemperatureEvent{"ToWeaponCanAttacktemperatureEvent"};

// Its spells, by their index.
inline constexpr Ev<None> InitGunInstanceSpellEvent{"InitGunInstanceSpellEvent"};
inline constexpr Ev<bool> GunCanCastSpell{"GunCanCastSpell"};
inline constexpr Ev<int> gunKillCanUseEvent{"gunKillCanUseEvent"};
inline constexpr Ev<int> gunKillCanNoUseEvent{"gunKillCanNoUseEvent"};
inline constexpr Ev<int> onDeliverGunInstacneSpellEvent{"onDeliverGunInstacneSpellEvent"};

// Its score.
inline constexpr Ev<int> GunStageSetScoreEvent{"GunStageSetScoreEvent"};
inline constexpr Ev<int> GunStageSetExternScoreUIEvent{"GunStageSetExternScoreUIEvent"};
inline constexpr Ev<GunStreak> GunStageSetSkillNumEvent{"GunStageSetSkillNumEvent"};
inline constexpr Ev<std::vector<int>> updateCombinationArray{"updateCombinationArray"};
inline constexpr Ev<int> updateCombinationIndex{"updateCombinationIndex"};
inline constexpr Ev<int> updateCombinationExternScore{"updateCombinationExternScore"};
inline constexpr Ev<int> addCombinationExternScoreEvent{"addCombinationExternScoreEvent"};

}  // namespace ev
