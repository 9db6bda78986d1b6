// What leads to the screens of the bag, and what they tell each other.
#pragma once

#include <cstdint>
#include <vector>

#include "Classes/UI/MsgName.h"

// A place in the gene of a hero or partner.
struct GeneSlot {
    uint64_t ownerId = 0;  // 0: none
    uint32_t index = 0;
};

struct ItemDetailsRequest {
    uint32_t itemId = 0;  // its template
    uint16_t count = 0;   // how many are needed; 0: it is only looked at
    GeneSlot slot;        // what they are needed for
};

namespace MsgName {

inline constexpr Ev<int> enterBagPage{"EventBagPage"};                               // may tell the tab to open on
inline constexpr Ev<uint64_t> enterItemMedicineUsePage{"EventItemMedicineUsePage"};  // the stack of potions
inline constexpr Ev<None> showExpUseleseUI{"EventShowExpUseleseUI"};
inline constexpr Ev<uint64_t> showItemUsePanel{"EventShowItemUsePanel"};  // the hero or partner
inline constexpr Ev<ItemDetailsRequest> showItemDetailsUI{"EventShowItemDetailsUI"};
inline constexpr Ev<std::vector<uint64_t>> enterAutoSellItemUI{"EventAutoSellItemUI"};  // stacks of the bag

}  // namespace MsgName

namespace ev {

inline constexpr Ev<None> SwitchShowTypeChip{"SwitchShowTypeChip"};

}  // namespace ev
