/*
 * Opens the chip and hero choosers and the rows they are built from. Where a chip is needed it is
 * taken from the sample account's smelting list, and an account without any gives null or an id of
 * 0. Screens are opened with openScreen and call show themselves, which leaves the order of
 * filling and showing to each.
 */
#include "Classes/UI/MainScene/Chip/AvatarChooseUI.h"
#include "Classes/UI/MainScene/Chip/ChipSmeltChooseUI.h"
#include "Classes/UI/MainScene/Chip/EquipChangePageUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/GameEquip.h"
#include "app/workshop/samples/samples.h"
#include "world/avatar/GameAvatar.h"

namespace {

// Takes the last of the list, so it is the best one just as far as the list is ordered that way.
// The list is a local one and the caller owns nothing: the pointer is for use at once, while the
// account keeps the chip.
const qd::GameEquip* bestSampleChip() {
    const auto chips = account().getChipSmeltList({});
    return chips.empty() ? nullptr : chips.back().get();
}

uint64_t bestSampleChipId() { return bestSampleChip() ? bestSampleChip()->getId() : 0; }

}  // namespace

Samples chipSamples() {
    return {
        {"AvatarChooseUI",
         [] {
             openScreen<AvatarChooseUI>([](AvatarChooseUI& screen) {
                 screen.setSelectedAvatar(account().getCurrentGameAvatar()->getId());
                 screen.show();
             });
         }},
        {"ChipInfoUI",
         [] {
             place<ChipInfoUI>([](ChipInfoUI& tips) { tips.refreashData(ChipTipsType::bag, bestSampleChipId(), -1); });
         }},
        {"ChipSmeltBag", [] { place<ChipSmeltBag>([](ChipSmeltBag& row) { row.setId(bestSampleChipId(), true); }); }},
        {"ChipSmeltChooseUI",
         [] {
             // Shown first and filled after, the reverse of what showFilled does.
             openScreen<ChipSmeltChooseUI>([](ChipSmeltChooseUI& screen) {
                 screen.show();
                 screen.setData({});
             });
         }},
        {"EquipBagUI", [] { place<EquipBagUI>([](EquipBagUI& row) { row.refreashData(bestSampleChip(), 0); }); }},
        {"EquipChangePageUI",
         [] {
             openScreen<EquipChangePageUI>([](EquipChangePageUI& screen) {
                 screen.refreashData(1, 0);
                 screen.show();
             });
         }},
    };
}
