#include "Classes/UI/MainScene/Growth/ContentTipsUI.h"
#include "Classes/UI/MainScene/Growth/register_growth.h"
#include "Classes/UI/MainScene/Hero/AvatarDetailUI.h"
#include "Classes/UI/MainScene/Hero/AvatarPanelUI.h"
#include "Classes/UI/MainScene/Hero/AvatarUpgradeUI.h"
#include "Classes/UI/MainScene/Hero/GeneMainUI.h"
#include "Classes/UI/MainScene/Hero/SpellPanel.h"
#include "Classes/UI/MainScene/Hero/TeamMember.h"
#include "Classes/UI/MainScene/Hero/events.h"
#include "Classes/UI/MainScene/Router.h"

void registerHeroScreens() {
    registerGrowthWidgets();
    registerScreen<AvatarDetailUI>("AvatarDetailUI", "csd/avatar/AvatarDetail.csb");
    registerScreen<AvatarPanelUI>("AvatarPanelUI", "csd/avatar/AvatarPanel_new.csb");
    registerScreen<AvatarUpgradeUI>("AvatarUpgradeUI", "csd/avatar/AvatarUpgrade.csb");
    registerScreen<GeneEquipUI>("GeneEquipUI", "csd/gene/GeneEquip.csb");
    registerScreen<GeneMainUI>("GeneMainUI", "csd/avatar/AvatarGene.csb");
    registerScreen<SpellDesc>("SpellDesc", "csd/spell/SpellDesc.csb");
    registerScreen<SpellItem>("SpellItem", "csd/spell/SpellItem.csb");
    registerScreen<SpellPanel>("SpellPanel", "csd/spell/SpellPanel.csb");
}

void routeHero(Router on) {
    on(MsgName::enterContentTipsUI).atOnce().open<ContentTipsUI>([](ContentTipsUI& page, ContentTips& tips) {
        page.setTitle(tips.title);
        page.setContent(tips.body);
    });
    on(MsgName::enterAvatarWeaponPage).open(&AvatarPanelUI::setGameObject);
    on(ev::ShowEquipDetailPropPanel).open<AvatarUpgradeUI>([](AvatarUpgradeUI& panel, EquipSlot& slot) {
        if (!TeamMember::of(slot.owner)) return false;
        panel.setGameObject(slot.owner, slot.position);
        return true;
    });
}
