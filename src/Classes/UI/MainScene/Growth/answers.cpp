#include "Classes/UI/MainScene/Growth/answers.h"

#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/Dialog/SystemMessageUI.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/names.h"

void showHint(Str key) { SystemMessageUI::showText(getUIString(key)); }

bool canBuyGoldToday() {
    using qd::FinanceName::gold;
    return account().getFinanceCostCount(gold) < account().getFinanceCostCountLimit(gold);
}

void offerGoldFor(int64_t gold) {
    const bool canBuy = canBuyGoldToday();
    const std::string& text = getUIString(canBuy ? "STR_NO_ENOUGH_MONEY2" : "STR_NO_ENOUGH_MONEY");
    PromptUI::showWithEventNameAndTitle(format(text, {std::to_string(gold)}), getUIString(canBuy ? "BUY" : "OK"),
                                        getUIString("CANCEL"), canBuy ? ev::enterBuyGoldPage.name : "", "");
}

void showItemDetails(uint32_t itemId, int needed) {
    ItemDetailsRequest request{itemId, static_cast<uint16_t>(needed)};
    raise(MsgName::showItemDetailsUI, &request);
}

// From the smallest stack that holds them all, else from the largest.
void usePieces(uint32_t itemId, int count) {
    auto stacks = account().findGameItem(itemId);
    if (stacks.empty()) return;
    std::ranges::sort(stacks, {}, [](const auto& stack) { return stack->getStack(); });
    const auto enough = std::ranges::find_if(stacks, [count](const auto& stack) { return stack->getStack() >= count; });
    net().useItem(account().getId(), (enough == stacks.end() ? stacks.back() : *enough)->getId(), count);
}
