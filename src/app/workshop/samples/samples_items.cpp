#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/MainScene/Item/GetRewardUI.h"
#include "account/GameAccount.h"
#include "app/workshop/samples/samples.h"
#include "world/GameWorld.h"

namespace {

void showSlots() {
    const Fn<ItemButtonUI&> kinds[] = {
        [](auto& slot) { slot.setItem(2001, 7); },
        [](auto& slot) { slot.setItem(2004, 0); },
        [](auto& slot) { slot.setItem(2011, 1200); },
        [](auto& slot) { slot.setItem(1001, 30); },
        [](auto& slot) { slot.setItem(3021, 1); },
        [](auto& slot) { slot.setMoney(1, 250000); },
        [](auto& slot) {
            slot.setItem(5011, 2);
            slot.isExpired(true);
        },
        [](auto& slot) {
            slot.setItem(2007, 12);
            slot.setBtnHiglight();
        },
        [](auto& slot) {
            slot.setItem(3011, 1);
            slot.setBtnHiglightType(ItemButtonHiglightType::choose2);
            slot.setBtnHiglight();
        },
    };
    for (float x = -400; const auto& fill : kinds) {
        auto* slot = newWidget<ItemButtonUI>();
        fill(*slot);
        placeAt(slot, std::exchange(x, x + 92), -36);
    }
}

void showRewards(GetRewardData rewards) {
    rewards.title = getUIString("STR_REWORD_TITLE");
    auto* popup = newWidget<GetRewardUI>();
    popup->setData(rewards);
    popup->easeShow();
}

void showExp(GetExpReward& row) { row.setDataWithAvatar(qd::getCurrentGameAccount()->getCurrentGameAvatar(), 120); }

}  // namespace

Samples itemSamples() {
    return {
        {"GetExpReward", [] { place<GetExpReward>(showExp); }},
        {"GetItemReward", [] { place<GetItemReward>([](auto& row) { row.setData(2010, 3); }); }},
        {"GetMoneyReward", [] { place<GetMoneyReward>([](auto& row) { row.setData(1, 2500); }); }},
        {"GetRewardUI", [] { showRewards({"", {{2010, 3}}, {{1, 2500}, {2, 30}}}); }},
        {"GetRewardUI.long", [] { showRewards({"", {{5016, 1}, {1001, 5}, {3011, 1}, {2001, 40}}, {{1, 2500}}}); }},
        {"ItemButtonUI", showSlots},
    };
}
