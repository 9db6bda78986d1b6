/*
 * Opens the bag's screens and widgets on what the sample account owns. Some take an item id and
 * others the id of a stack in the account, which stackOf looks up. Whole screens go through
 * showFilled, and parts of a screen are set in the middle by place.
 */
#include "Classes/UI/MainScene/Bag/AutoSellItemsUI.h"
#include "Classes/UI/MainScene/Bag/BagPageUI.h"
#include "Classes/UI/MainScene/Bag/ItemDetailsUI.h"
#include "Classes/UI/MainScene/Bag/ItemMedicineUsePageUI.h"
#include "Classes/UI/MainScene/Bag/ItemSellUI.h"
#include "Classes/UI/MainScene/Bag/ItemUsePanel.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "app/workshop/samples/samples.h"
#include "world/avatar/GameAvatar.h"

namespace {

// The account must hold lampOil, brassScraps, sailcloth and watchLog, because stackOf looks for
// them. The other two are passed on as plain item ids.
constexpr uint32_t lampOil = 2001, brassScraps = 2002, sailcloth = 2003, lensShard = 2010, saltCharm = 4001;
constexpr uint32_t watchLog = 5001;

// Takes the first stack found, so it needs at least one of the item in the account.
uint64_t stackOf(uint32_t itemId) { return account().findGameItem(itemId).at(0)->getId(); }
// Needs a current hero, as the result is used without a check.
uint64_t sampleHeroId() { return account().getCurrentGameAvatar()->getId(); }

// The tab is a template argument so that showBagTab<2> is itself a function without parameters, as
// Sample::show wants.
template <int showType>
void showBagTab() {
    showFilled<BagPageUI>([](auto& bag) { bag.refreashData(showType); });
}

// The details are filled first, then the part about getting the item is opened on them.
template <uint32_t itemId>
void showItemSources() {
    showFilled<ItemDetailsUI>([](auto& details) {
        details.refreashData(itemId, 2);
        details.showGetItemUI();
    });
}

void showCharmDetails() {
    showFilled<ItemDetailsUI>([](auto& details) { details.refreashData(saltCharm, 1, {sampleHeroId(), 0}); });
}

// The sale takes stack ids, not item ids.
void showSaleOfThree() {
    showFilled<AutoSellItemsUI>(
        [](auto& sale) { sale.initWithItems({stackOf(lampOil), stackOf(brassScraps), stackOf(sailcloth)}); });
}

void showPotionPage() {
    showFilled<ItemMedicineUsePageUI>([](auto& page) { page.refreashData(stackOf(watchLog)); });
}

}  // namespace

Samples bagSamples() {
    return {
        {"AutoSellItemsUI", showSaleOfThree},
        {"BagPageUI.chips", showBagTab<2>},
        {"BagPageUI.materials", showBagTab<4>},
        {"ExpBarRowUI",
         [] {
             // Each bar of the row gets the same hero, so one hero is enough to fill it.
             place<ExpBarRowUI>([](auto& row) {
                 for (ExpBarUI* bar : row.bars) bar->refreashData(sampleHeroId());
             });
         }},
        {"ExpBarUI", [] { place<ExpBarUI>([](auto& bar) { bar.refreashData(sampleHeroId()); }); }},
        {"GetItemUI", [] { place<GetItemUI>([](auto& panel) { panel.refreashData(5020, 1); }); }},
        {"ItemDetailsUI", showCharmDetails},
        {"ItemDetailsUI.recipe", showItemSources<lensShard>},
        {"ItemDetailsUI.stages", showItemSources<lampOil>},
        {"ItemInfoUI", [] { place<ItemInfoUI>([](auto& label) { label.refreashData(watchLog, 0, false); }); }},
        {"ItemMedicineUsePageUI", showPotionPage},
        {"ItemSellUI", [] { place<ItemSellUI>([](auto& panel) { panel.refreashData(stackOf(lampOil)); }); }},
        {"ItemUsePanel", [] { showFilled<ItemUsePanel>([](auto& panel) { panel.setTargetId(sampleHeroId()); }); }},
        {"StageInformationUI", [] { place<StageInformationUI>([](auto& row) { row.refreashData(1103); }); }},
    };
}
