#pragma once

namespace qd {

// What all that grows answers when it is asked whether it can: fighters, weapons, spells, clothes, talismans.
enum UpgradeCheck {
    UPGRADE_POSSIBLE = 0,
    UPGRADE_GOLD_SHORT = 1,
    UPGRADE_ITEMS_SHORT = 2,
    UPGRADE_RANK_AT_MAXIMUM = 3,
    UPGRADE_LEVEL_AT_MAXIMUM = 4,
    UPGRADE_NOT_OPEN = 5,
    UPGRADE_STAR_AT_MAXIMUM = 6,
    UPGRADE_QUALITY_AT_MAXIMUM = 7,
    UPGRADE_QUALITY_BEHIND = 8,
    UPGRADE_NO_RECORD = 9,
    UPGRADE_COMPOSABLE = 10,  // the missing items can be made
    UPGRADE_WEAPON_STAR_AT_MAXIMUM = 12,
    UPGRADE_SLOTS_OPEN = 13,
    UPGRADE_NEVER = 14,
};

}  // namespace qd
