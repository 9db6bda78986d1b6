// What the player's account and its growing fighters, weapons and spells announce.
#pragma once

#include <string>

#include "core/attribute_map.h"
#include "core/event.h"
#include "world/events.h"

namespace qd::ev {

inline constexpr Ev<None> EventAccountFinanceChanged{"EventAccountFinanceChanged"};
inline constexpr Ev<None> EventAccountGoldChanged{"EventAccountGoldChanged"};
inline constexpr Ev<None> EventAccountMoneyChanged{"EventAccountMoneyChanged"};
inline constexpr Ev<None> AccountLevelUpgrade{"AccountLevelUpgrade"};

inline constexpr Ev<std::string> ShowSysMsg{"ShowSysMsg"};  // a line of text for the player

inline constexpr Ev<AttributeChanges> AttrChange{"AttrChange"};
inline constexpr Ev<GeneralGameObject> PowerChange{"PowerChange"};
inline constexpr Ev<GameSpell> SpellUpLevel{"SpellUpLevel"};

inline constexpr Ev<GameWeapon> WeaponRankChanged{"WeaponRankChanged"};
inline constexpr Ev<GameWeapon> WeaponLevelChanged{"WeaponLevelChanged"};
inline constexpr Ev<GameWeapon> WeaponStarChanged{"WeaponStarChanged"};

inline constexpr Ev<None> ExpAdd{"ExpAdd"};
inline constexpr Ev<GameAvatar> GameAvatarUpgradeLevel{"GameAvatarUpgradeLevel"};
inline constexpr Ev<GameAvatar> AvatarUpStar{"AvatarUpStar"};

inline constexpr Ev<None> PartnerAddExp{"PartnerAddExp"};
inline constexpr Ev<GamePartner> PartnerUpgradeLevel{"PartnerUpgradeLevel"};
inline constexpr Ev<IdInt> PartnerUpgradeStar{"PartnerUpgradeStar"};

}  // namespace qd::ev
