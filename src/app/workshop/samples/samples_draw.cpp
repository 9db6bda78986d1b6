/*
 * Opens the vendor page and the two reward screens. The vendor's state goes into the account
 * through its own handler before the page reads it, while a reward screen is handed a made-up draw
 * directly.
 */
#include "Classes/UI/MainScene/Draw/DrawReceipt.h"
#include "Classes/UI/MainScene/Draw/VendorMainUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/draws/AccountDraws.h"
#include "app/workshop/samples/samples.h"
#include "core/clock.h"

namespace {

void showPennyMachines() {
    qd::MessageVendorInfo told;
    // Counted back from the server's clock, so the last time is 2 min 48 s ago whenever the sample
    // is opened.
    told.vendInfo = {{.tmplId = 1, .dayAccount = 1, .lastTime = uint64_t(qd::serverSeconds() - 168)}};
    account().draws().handle_getVendorInfo(told);
    showFilled<VendorMainUI>([](auto& pier) { pier.setVendorData(); });
}

// Both reward screens get the same eleven items, whatever number the screen is meant for.
template <class Result>
void showDrawn() {
    showFilled<Result>([](Result& result) {
        qd::MessageVendorBuy draw;
        draw.tmplId = 2;
        // The stack comes from the id and lies between 1 and 5, so it can't be zero: 2001 gives 2
        // and 5019 gives 5.
        for (const int itemId : {5019, 1002, 2001, 2004, 5002, 1013, 4004, 2104, 2008, 5003, 1016})
            draw.reward.rewardItems.push_back({.item = {.itemId = itemId, .stack = 1 + itemId % 5}});
        result.setRewardData(draw);
    });
}

}  // namespace

Samples drawSamples() {
    return {
        {"VendorMainUI", showPennyMachines},
        {"VendorReward1UI", showDrawn<VendorReward1UI>},
        {"VendorReward10UI", showDrawn<VendorReward10UI>, 4},
    };
}
