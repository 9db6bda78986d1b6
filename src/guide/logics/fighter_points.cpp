// Hands that point at heroes and partners, and at what they wear, carry and know.
#include "Classes/UI/MainScene/Bag/ItemDetailsUI.h"
#include "Classes/UI/MainScene/Bag/ItemUsePanel.h"
#include "Classes/UI/MainScene/Chip/ChipPanel.h"
#include "Classes/UI/MainScene/Chip/EquipBagUI.h"
#include "Classes/UI/MainScene/Chip/EquipChangePageUI.h"
#include "Classes/UI/MainScene/Hero/AvatarPanelUI.h"
#include "Classes/UI/MainScene/Hero/AvatarUpgradeUI.h"
#include "Classes/UI/MainScene/Hero/GeneMainUI.h"
#include "Classes/UI/MainScene/Hero/SpellPanel.h"
#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/MainScene/Partner/PartnerBookUI.h"
#include "Classes/UI/MainScene/Partner/PartnerCardPanel.h"
#include "Classes/UI/MainScene/Weapon/WeaponItem0.h"
#include "Classes/UI/MainScene/Weapon/WeaponItemUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponLibraryUI.h"
#include "Classes/UI/MainScene/Weapon/WeaponUI.h"
#include "core/log.h"
#include "guide/logics/rows.h"

namespace guide {
namespace {

int found(GuideEvent& step, const char* key) { return step.getOwnerBlock()->getBlockParam(key).asInt(); }

// A whole row or card that is tapped.
template <class Part, class Hook>
Target all(Part* part, Hook hook) {
    if (!part) return {};
    return {part, [part = Weak<Part>(part), hook](GuideEvent* step) {
                if (part) (*part.*hook)(step);
            }};
}

Target geneSlot(AvatarPanelUI& panel, GuideEvent& step) {
    const Value& told = step.getOwnerBlock()->getBlockParam("GeneIndex");
    const int index = (told.isNull() ? step.getContentParam("index") : told).asInt();
    return all(panel.getGeneMainUI() ? panel.getGeneMainUI()->getGeneEquip(index) : nullptr,
               &GeneEquipUI::guideGeneEquip);
}

Target spellButton(AvatarPanelUI& panel, GuideEvent& step) {
    const SpellPanel* spells = panel.getSpellPanel();
    return targetOf(spells ? spells->getSpellItemByTmplId(found(step, "SpellTmplId")) : nullptr,
                    &SpellItem::getUpButton, &SpellItem::guideUpButton);
}

Target clothesPlace(AvatarPanelUI& panel, GuideEvent& step) {
    WeaponPositionUI* place = panel.getWeaponPositionUIByIndex(found(step, "ClothesPos") - 1);
    return {place, [panel = Weak<AvatarPanelUI>(&panel), place = Weak<WeaponPositionUI>(place)](GuideEvent* tapped) {
                if (panel && place) panel->guideWeaponPositionUI(place, tapped);
            }};
}

Target heroCard(PartnerBookUI& book, GuideEvent& step) {
    return all(book.getAvatarCardPanelByTmplId(found(step, "AvatarTmplId")), &PartnerCardPanel::guideCardPanelClick);
}

// Without a button the hero carries that weapon already.
Target weaponToCarry(WeaponLibraryUI& library, GuideEvent& step) {
    WeaponItem0* card = library.getEquipItem(found(step, "WeaponTmplId"));
    if (card && !card->getEquipWeaponButton()) {
        step.getOwnerBlock()->errorSkip();
        return {};
    }
    return targetOf(card, &WeaponItem0::getEquipWeaponButton, &WeaponItem0::guideEquipWeaponClick);
}

Target chipPlace(ChipPanel& panel, GuideEvent& step) {
    const int index = found(step, "ChipPos") - 1;
    return {panel.getPositionUI(index), [panel = Weak<ChipPanel>(&panel), index](GuideEvent* tapped) {
                if (panel) panel->guidePositionUIClick(index, tapped);
            }};
}

using ChipHook = void (EquipChangePageUI::*)(EquipBagUI*, GuideEvent*);

Fn<GuideEvent*> onChip(EquipChangePageUI& page, EquipBagUI* row, ChipHook hook) {
    return [page = Weak<EquipChangePageUI>(&page), row = Weak<EquipBagUI>(row), hook](GuideEvent* tapped) {
        if (page) (*page.*hook)(row, tapped);
    };
}

Target spareChip(EquipChangePageUI& page) {
    const int index = page.getIndexOfChipCanEquip();
    if (index == -1) qd::DebugLog("ChipChooseContentLogic can't find chip can equip");
    EquipBagUI* row = index == -1 ? nullptr : page.getEquipBagUI(index);
    return {row, onChip(page, row, &EquipChangePageUI::guideEquipBagChoose)};
}

Target chosenChip(EquipChangePageUI& page) {
    EquipBagUI* row = page.getCurrSelectEquip();
    if (!row) qd::DebugLog("ChipChangeContentLogic CurrSelectEquip is nullptr");
    return {row ? row->getChangeButton() : nullptr, onChip(page, row, &EquipChangePageUI::guideEquipBagChange)};
}

}  // namespace

std::vector<ContentRow> fighterPoints() {
    using Panel = AvatarPanelUI;
    return {
        // The guardroom.
        {35, "WeaponTabContentLogic", pointAt(&Panel::getWeaponTab, &Panel::guideWeaponTabClick)},
        {36, "WeaponUpContentLogic", onScreen<Panel>([](Panel& panel) {
             return targetOf(panel.getWeaponItem(1), &WeaponItemUI::getUpButton, &WeaponItemUI::guideUpButton);
         })},
        {37, "GeneTabContentLogic", pointAt(&Panel::getGeneTab, &Panel::guideGeneTabClick)},
        {38, "GeneEquipContentLogic", onScreen<Panel>(geneSlot)},
        {39, "GeneRankContentLogic", onScreen<Panel>([](Panel& panel) {
             return targetOf(panel.getGeneMainUI(), &GeneMainUI::getRankButton, &GeneMainUI::guideRankButton);
         })},
        {40, "SkillTabContentLogic", pointAt(&Panel::getSkillTab, &Panel::guideSkillTabClick)},
        {41, "SkillUpgradeContentLogic", onScreen<Panel>(spellButton).orSay("spellItem can't not be found")},
        {50, "AvatarClothesOpenLogic", onScreen<Panel>(clothesPlace)},
        {56, "GeneralWeaponEquipWeaponLogic",
         pointAt(&Panel::getEquipWeaponButton, &Panel::guideEquipWeaponClick).orNothing()},
        {92, "ExpButtonContentLogic", pointAt(&Panel::getExpButton, &Panel::guideExpButtonClick)},
        {94, "UpStarContentLogic", pointAt(&Panel::getUpStarButton, &Panel::guideUpstarButtonClick)},

        // The workbench, the tailor and the armoury.
        {48, "AvatarEvolutionTabLogic", pointAt(&WeaponUI::getEvolutionTab, &WeaponUI::guideEvolutionTabClick)},
        {49, "AvatarEvolutionWeaponLogic", pointAt(&WeaponUI::getEvolutionUp, &WeaponUI::guideEvolutionUp)},
        {74, "AvatarWeaponLevelUpContentLogic", pointAt(&WeaponUI::getLevelUpButton, &WeaponUI::guideLevelUpButton)},
        {51, "EquipUpgradeLogic", pointAt(&AvatarUpgradeUI::getUpgradeButton, &AvatarUpgradeUI::guideUpgradeClick)},
        {59, "EquipSwitchToUprankLogic",
         pointAt(&AvatarUpgradeUI::getUpRankTab, &AvatarUpgradeUI::guideUpRankTabClick)},
        {57, "ComposeWeaponLogic", onScreen<WeaponLibraryUI>([](WeaponLibraryUI&) { return Target{}; }).orNothing()},
        {58, "WeaponLibrayEquipWeaponLogic", onScreen<WeaponLibraryUI>(weaponToCarry).orNothing()},

        // The books.
        {90, "AvatarBookContentLogic", onScreen<PartnerBookUI>(heroCard).orNothing()},  // it may be the partners' book
        {91, "PartnerBookContentLogic", onScreen<PartnerBookUI>([](PartnerBookUI& book, GuideEvent& step) {
             return all(book.getPartnerCardPanelByTmplId(found(step, "PartnerTmplId")),
                        &PartnerCardPanel::guideCardPanelClick);
         })},

        // Items.
        {75, "GeneItemButtonContentLogic", pointAt(&ItemDetailsUI::getButton, &ItemDetailsUI::guideButtonClick)},
        {93, "ExpItemButtonContentLogic", onScreen<ItemUsePanel>([](ItemUsePanel& panel, GuideEvent& step) {
             return all(panel.getItemButtonByTmplId(found(step, "ExpItemTmplId")), &ItemButtonUI::guideButtonClick);
         })},

        // Chips.
        {87, "ChipPanelPositionUIContentLogic", onScreen<ChipPanel>(chipPlace)},
        {88, "ChipChooseContentLogic", onScreen<EquipChangePageUI>(spareChip).orNothing()},
        {89, "ChipChangeContentLogic", onScreen<EquipChangePageUI>(chosenChip).orNothing()},
    };
}

}  // namespace guide
