/*
 * Opens the sign-in book, its rewards and the growth fund. The state of the account is made by
 * passing made-up messages to its own handlers, and that comes before the screen opens. A sample
 * overwrites the sign-in state of the one before, so each sets its own count and status.
 */
#include "Classes/UI/MainScene/Bonus/GrowthFundUI.h"
#include "Classes/UI/MainScene/Bonus/SignInUI.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/bonuses/AccountBonuses.h"
#include "app/workshop/samples/samples.h"
#include "proto/bonus_messages.h"
#include "proto/task_messages.h"

namespace {

void signDays(uint32_t count, uint8_t status) {
    qd::MessageSignInInfo told;
    told.tmplId = 1;
    told.count = count;
    told.status = status;
    account().bonuses().handle_getSignInInfo(told);
}

// The fill is empty because the book is handed nothing. showFilled is still needed, since it also
// shows the screen.
void showBook(uint32_t count, uint8_t status) {
    signDays(count, status);
    showFilled<SignInUI>([](SignInUI&) {});
}

void showPay(int status) {
    signDays(8, 0);
    showFilled<SignInRewardUI>([status](SignInRewardUI& page) {
        qd::MessageSignInRewardInfo reply;
        reply.items = {{.itemId = 2001, .stack = 2}};
        reply.status = status;
        page.setRewardData(&reply);
    });
}

// The purchase is handled first, because the fund's info and its first prize are used right after
// it without a check. One prize is marked as rewarded, so that it differs from the rest.
void showFund() {
    qd::AccountBonuses& bonuses = account().bonuses();
    qd::MessageBuyFund bought;
    bought.investTmplId = 1;
    bonuses.handle_buyFund(bought);
    bonuses.getFundInfo(1)->getPrizeInfo(1)->isReward = true;
    // Asks the account again instead of using the local reference, so nothing of this function has
    // to outlive it.
    showFilled<GrowthFundUI>([&](GrowthFundUI& page) { page.initWithFund(account().bonuses().getFundInfo(1)); });
}

}  // namespace

Samples bonusSamples() {
    return {
        {"SignInUI", [] { showBook(7, 0); }},
        {"SignInUI.half", [] { showBook(8, 1); }},
        {"SignInUI.done", [] { showBook(12, 2); }},
        {"SignInRewardUI", [] { showPay(2); }},
        {"SignInRewardUI.plain", [] { showPay(1); }},
        {"SignInHintUI", [] { showFilled<SignInHintUI>([](auto& hint) { hint.setVipLevel("12"); }); }},
        {"GrowthFundUI", showFund},
        {"GrowthFundRewardItem", [] { place<GrowthFundRewardItem>(); }},
    };
}
