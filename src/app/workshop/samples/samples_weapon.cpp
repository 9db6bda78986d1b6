/*
 * Shows the weapon bench, the library, the card for a raised weapon and the small weapon boxes.
 * The hero and the partner come from the shared sample fighters, whose weapons are passed on by
 * id. A sample that changes such a weapon has to put it back, or later samples would show the
 * change.
 */
#include "Classes/UI/MainScene/Weapon/WeaponItemUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponLibraryUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponRankSuccess.h"
#include "Classes/UI/MainScene/Weapon/WeaponUI.h"
#include "app/workshop/samples/sample_fighters.h"

namespace {

void showBenchFor(PartnerWeaponOperationType work) {
    showUnderBar<WeaponUI>([work](WeaponUI& bench) {
        // The weapon is set before the kind of work is chosen. The hero must have a private
        // weapon, since the pointer is used unchecked.
        bench.refreshWeaponInfo(sampleHero().getPrivateWeapon()->getId());
        bench.setOprationType(work);
    });
}

void showRaisedWeapon(WeaponRankSuccess::Mode mode) {
    showUnderBar<WeaponRankSuccess>([mode](WeaponRankSuccess& result) {
        qd::GameWeapon& weapon = *sampleHero().getPrivateWeapon();
        // Rank, level and star are kept so that the hero's weapon can be restored at the end. In
        // between it is raised to rank 2, level 10 and three stars, and the card is filled from it
        // by id. The mode is set ahead of the data. Anything the card reads from the weapon later
        // finds the old values again.
        const qd::WeaponInfo was{weapon.getRank(), weapon.getLevel(), weapon.getStar()};
        weapon.initWithWeaponInfo({2, 10, 3});
        result.mode = mode;
        result.setAvatarWeaponData(weapon.getId());
        weapon.initWithWeaponInfo(was);
    });
}

}  // namespace

Samples weaponSamples() {
    return {
        {"WeaponUI", [] { showBenchFor(PartnerWeaponOperationType::rank); }},
        {"WeaponUI.level", [] { showBenchFor(PartnerWeaponOperationType::level); }},
        {"WeaponUI.star", [] { showBenchFor(PartnerWeaponOperationType::star); }},
        {"PartnerWeaponUI",
         [] { showUnderBar<PartnerWeaponUI>([](auto& bench) { bench.showWeapon(samplePartner().getId()); }); }},
        {"WeaponRankSuccess", [] { showRaisedWeapon(WeaponRankSuccess::rankUp); }},
        {"WeaponRankSuccess.star", [] { showRaisedWeapon(WeaponRankSuccess::starUp); }},
        {"WeaponLibraryUI", [] { showUnderBar<WeaponLibraryUI>([](auto& armoury) { armoury.refreshData(0); }); }},
        {"WeaponItem0", [] { place<WeaponItem0>([](auto& card) { card.refreshData(1, 0); }); }},
        {"WeaponItemUI", [] { place<WeaponItemUI>([](auto& box) { box.setPartnerWeapon(samplePartner().getId()); }); }},
    };
}
