#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/MainScene/Weapon/WeaponItemUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponLibraryUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponRankSuccess.h"
#include "Classes/UI/MainScene/Weapon/WeaponUI.h"
#include "Classes/UI/MainScene/Weapon/events.h"

void registerWeaponScreens() {
    registerScreen<PartnerWeaponUI>("PartnerWeaponUI", "csd/avatar/PartnerWeaponUpgrade.csb");
    registerScreen<UpdatePanel>("UpdatePanel", "csd/editorcommon/UpdatePanel.csb");
    registerScreen<WeaponEffect>("WeaponEffect", "csd/weapon/WeaponEffect.csb");
    registerScreen<WeaponItem0>("WeaponItem0", "csd/weapon/WeaponItem0.csb");
    registerScreen<WeaponItemUI>("WeaponItemUI", "csd/avatar/AvatarWeapon.csb");
    registerScreen<WeaponLibraryUI>("WeaponLibraryUI", "csd/weapon/WeaponLibraryUI.csb");
    registerScreen<WeaponRankSuccess>("WeaponRankSuccess", "csd/partner/WeaponRankSuccess.csb");
    registerScreen<WeaponUI>("WeaponUI", "csd/avatar/AvatarWeaponUpgrade.csb");
}

void routeWeapon(Router on) {
    on(MsgName::enterWeaponInfoPage).open<WeaponUI>([](WeaponUI& bench, HeroesWeapon& shown) {
        bench.heroId = shown.hero;
        bench.refreshWeaponInfo(shown.weapon);
        bench.openWhereWorkWaits();
    });
    on(ev::partnerWeaponOperation).open(&PartnerWeaponUI::showWeapon);
    on(ev::EventEquipEntrancePage).run([](uint64_t* hero) {
        openScreen<WeaponLibraryUI>([heroId = hero ? *hero : 0](WeaponLibraryUI& armoury) {
            armoury.refreshData(heroId);
            armoury.show();
        });
    });
}
