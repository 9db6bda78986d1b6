// What the benches of heroes' and of partners' weapons work out alike.
#pragma once

#include "Classes/UI/MainScene/Weapon/UpdatePanel.h"
#include "Classes/UI/looks.h"
#include "account/terms/prices.h"

// Each kind of weapon has its own answer for materials that can be made.
inline UpdatePanel::Reach reachAfter(int answer, int composable) {
    if (answer == composable) return UpdatePanel::composable;
    return answer == 0 ? UpdatePanel::possible : UpdatePanel::outOfReach;
}

// The first work that can be done at once, or else on the level.
PartnerWeaponOperationType workThatWaits(auto reachOf) {
    using Work = PartnerWeaponOperationType;
    for (const Work work : {Work::level, Work::rank, Work::star})
        if (reachOf(work) == UpdatePanel::possible) return work;
    return Work::level;
}

// Of the next grade.
qd::Price priceOf(const auto& weapon, PartnerWeaponOperationType work) {
    const auto& row = *weapon.getTemplate();
    if (work == PartnerWeaponOperationType::level) return qd::weaponLevelPrice(row, weapon.getLevel());
    return work == PartnerWeaponOperationType::rank ? qd::weaponRankPrice(row, weapon.getRank())
                                                    : qd::weaponStarPrice(row, weapon.getStar());
}
