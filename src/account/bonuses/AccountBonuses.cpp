/*
 * Applies the server's replies on sign-in, funds and first recharge to the account, then tells the
 * listeners. The funds must have been built by load before a fund reply can do anything, because
 * the handlers pass over a fund they can't find. The sign-in status is kept in the account and is
 * written here through setStatus alone, which announces real changes only.
 */
#include "account/bonuses/AccountBonuses.h"

#include <algorithm>

#include "Classes/Template/PayTemplate.h"
#include "Classes/Template/ShopTemplate.h"
#include "account/GameAccount.h"
#include "account/bonuses/events.h"
#include "account/events.h"
#include "account/shops/AccountShops.h"
#include "account/upgrade.h"
#include "core/log.h"
#include "proto/MessageGameInit.h"
#include "proto/bonus_messages.h"
#include "proto/replies.h"
#include "proto/task_messages.h"

namespace qd {

void AccountBonuses::load(const MessageGameInit& snapshot) {
    // Has to come first: getFundInfo finds only funds built from the tables. A fund in the
    // snapshot without a table row is skipped, and one that the snapshot leaves out keeps its
    // state.
    initFunds();
    for (const GameFund& told : snapshot.investInfo)
        if (GameFund* fund = getFundInfo(told.investTmplId)) fund->reset(&told);
}

// --- Signing in ---

bool AccountBonuses::isVipSignIn() const {
    if (const auto* calendar = getTemplate<SignInTemplate>(signInTmplId)) {
        const auto day = calendar->rewardList.find(signInCount);
        // The count itself is the key: after 3 days entry 3 decides. If that asks for VIP level 2,
        // level 2 is enough and level 1 is not.
        if (day != calendar->rewardList.end()) return account.getVipLevel() >= day->second.vipLevel;
    }
    DebugLog("SignInTempalte not find id = %u ", signInTmplId);
    return false;
}

void AccountBonuses::setStatus(uint8_t status) {
    // Without this a new day would announce a change even when the status was 0 already.
    if (account.getSignInStatus() == status) return;
    account.setSignInStatus(status);
    emit(account, ev::SignInStatusChanged);
}

void AccountBonuses::handle_getSignInInfo(MessageSignInInfo& reply) {
    signInCount = reply.count;
    signInTmplId = reply.tmplId;
    signInTime = reply.time;
    setStatus(reply.status);
    emit(account, ev::RefreashSignInInfo);
}

void AccountBonuses::handle_getSignInRewardInfo(MessageSignInRewardInfo& reply) {
    signInCount = reply.count;
    // Must be read before setStatus overwrites the old status. Only the step from 1 to 2 counts,
    // so going straight from 0 to 2 leaves it false.
    signIn2 = account.getSignInStatus() == 1 && reply.status == 2;
    setStatus(uint8_t(reply.status));
    signInTime = reply.time;
    account.addGameItem(reply.items, true);
    account.addFinance(reply.finance);
    emit(account, ev::RefreashSignInRewardInfo, reply);
}

// --- Funds ---

void AccountBonuses::handle_buyFund(MessageBuyFund& reply) {
    GameFund* fund = getFundInfo(reply.investTmplId);
    if (!fund) return;
    // Opened before the refresh, which does nothing for a closed fund. The refresh then marks at
    // once the prizes that the current level already reaches.
    fund->isOpen = true;
    fund->refreshFundPrizeStatus(account.getLevel());
    const auto* row = getTemplate<InvestConfigTemplate>(reply.investTmplId);
    if (row) account.shops().pay(getTemplate<GoodsTemplate>(row->goodsId));
    emit(account, ev::FundBoughtStateEx, *fund);
}

void AccountBonuses::handle_getFundRewardInfo(MessageFundRewardInfo& reply) {
    GameFund* fund = getFundInfo(reply.fund.investTmplId);
    if (!fund) return;
    fund->reset(&reply.fund);
    emit(account, ev::FundRewardInfoEx, *fund);
}

void AccountBonuses::handle_getFundReward(MessageFundGetReward& reply) {
    // Taken before the lookup, so the reward reaches the account even if the fund or prize is
    // unknown; then only the marks and the event are left out.
    account.takeReward(reply.reward);
    GameFund* fund = getFundInfo(reply.investTmplId);
    GameFundPrize* prize = fund ? fund->getPrizeInfo(reply.prizeTmplId) : nullptr;
    if (!prize) return;
    // Both marks are set, so the prize counts as collected and drops out of getPrizeAbleNum, even
    // if its level had not been noted here.
    prize->isWin = prize->isReward = true;
    prize->reward = reply.reward;
    emit(account, ev::FundRewardGot, *prize);
}

// --- The first recharge ---

void AccountBonuses::handle_getFirstPayReward(MessageFirstPayReward& reply) {
    account.takeReward(reply.reward);
    account.setFirstPayStatus(GameAccount::firstPayCollected);
    emit(account, ev::GetRewardUnityMessage, reply.reward);
}

void AccountBonuses::addReplies(Replies& replies) {
    replies.on(&AccountBonuses::handle_getSignInInfo);
    replies.on(&AccountBonuses::handle_getSignInRewardInfo);
    replies.on(&AccountBonuses::handle_buyFund);
    replies.on(&AccountBonuses::handle_getFundRewardInfo);
    replies.on(&AccountBonuses::handle_getFundReward);
    replies.on(&AccountBonuses::handle_getFirstPayReward);
}

}  // namespace qd
