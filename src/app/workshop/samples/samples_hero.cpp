#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Growth/ContentTipsUI.h"
#include "Classes/UI/MainScene/Hero/AvatarDetailUI.h"
#include "Classes/UI/MainScene/Hero/AvatarPanelUI.h"
#include "Classes/UI/MainScene/Hero/AvatarUpgradeUI.h"
#include "Classes/UI/MainScene/Hero/GeneMainUI.h"
#include "Classes/UI/MainScene/Hero/SpellPanel.h"
#include "Classes/UI/MainScene/Hero/events.h"
#include "Classes/Utils/UITools.h"
#include "account/GameGene.h"
#include "account/GamePartnerEquip.h"
#include "app/workshop/samples/sample_fighters.h"

namespace {

void showGuardroom(uint64_t id, qd::Ev<qd::None> tab = ev::OnBtnInfoClick) {
    showUnderBar<AvatarPanelUI>([id, tab](AvatarPanelUI& panel) {
        panel.setGameObject(id);
        delayDo(&panel, [tab] { raise(tab); }, 0.2f);
    });
}

void showFinishedTalisman() {
    qd::GameGene& gene = *sampleHero().getGameGene();
    gene.setRank(gene.getMaxRank());
    showGuardroom(sampleHero().getId(), ev::OnBtnGeneClick);
}

void showOutfitUpgrade() {
    if (!samplePartner().getEquipByPosition(1)) samplePartner().initEquips();
    showUnderBar<AvatarUpgradeUI>([](auto& panel) { panel.setGameObject(samplePartner().getId(), 2); });
}

void showRules() {
    showUnderBar<ContentTipsUI>([](ContentTipsUI& tips) {
        tips.setTitle(getUIString("STR_RULE_DESC"));
        tips.setContent(getUIString("STR_CHIP_RULE_DESC"));
    });
}

}  // namespace

Samples heroSamples() {
    return {
        {"AvatarPanelUI", [] { showGuardroom(sampleHero().getId()); }},
        {"AvatarPanelUI.skills", [] { showGuardroom(sampleHero().getId(), ev::OnBtnSpellClick); }},
        {"AvatarPanelUI.talisman", [] { showGuardroom(sampleHero().getId(), ev::OnBtnGeneClick); }},
        {"AvatarPanelUI.talisman-top", showFinishedTalisman},
        {"AvatarPanelUI.weapons", [] { showGuardroom(sampleHero().getId(), ev::OnBtnWeaponClick); }},
        {"AvatarPanelUI.partner", [] { showGuardroom(samplePartner().getId(), ev::OnBtnWeaponClick); }},
        {"AvatarUpgradeUI", showOutfitUpgrade},
        {"AvatarDetailUI",
         [] { showUnderBar<AvatarDetailUI>([](auto& details) { details.setGameObject(sampleHero().getId()); }); }},
        {"GeneMainUI", [] { place<GeneMainUI>([](auto& page) { page.setGameGene(sampleHero().getId()); }); }},
        {"SpellPanel", [] { place<SpellPanel>([](auto& page) { page.setData(sampleHero().getId()); }); }},
        {"ContentTipsUI", showRules},
    };
}
