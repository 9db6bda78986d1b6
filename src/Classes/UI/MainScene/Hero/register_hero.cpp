#include "Classes/UI/MainScene/Growth/ContentTipsUI.h"
#include "Classes/UI/MainScene/Growth/register_growth.h"
#include "Classes/UI/MainScene/Hero/events.h"
#include "Classes/UI/MainScene/Route.h"
#include "Classes/UI/player.h"
#include "account/events.h"

void registerHeroScreens() { registerGrowthWidgets(); }

void routeHero(Router on) {
    on(MsgName::enterContentTipsUI).atOnce().open<ContentTipsUI>([](ContentTipsUI& page, ContentTips& tips) {
        page.setTitle(tips.title);
        page.setContent(tips.body);
    });
    on(MsgName::enterAvatarWeaponPage).open("AvatarPanelUI");
    on(ev::ShowEquipDetailPropPanel).open("AvatarUpgradeUI");
    on(qd::ev::AvatarClothesUnlock).run([](qd::IdInt& place) { net().avatarClothesUnlock(place.id, place.value); });
    on(qd::ev::PartnerEquipUnlock).run([](qd::IdInt& place) { net().partnerEquipUnlock(place.id, place.value); });
    on(MsgName::enterAvatarChooseUI).atOnce().open("AvatarChooseUI");
}
