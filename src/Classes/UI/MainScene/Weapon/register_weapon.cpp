#include "Classes/UI/MainScene/Route.h"
#include "Classes/UI/MainScene/Weapon/events.h"

void registerWeaponScreens() {}

void routeWeapon(Router on) {
    on(MsgName::enterWeaponInfoPage).open("WeaponUI");
    on(ev::EventEquipEntrancePage).open("WeaponLibraryUI");
    on(ev::partnerWeaponOperation).open("PartnerWeaponUI");
}
