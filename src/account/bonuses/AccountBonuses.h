#pragma once

#include "account/AccountFeature.h"
#include "account/bonuses/GameFundManager.h"

namespace qd {

struct MessageBuyFund;
struct MessageFirstPayReward;
struct MessageFundGetReward;
struct MessageFundRewardInfo;
struct MessageSignInInfo;
struct MessageSignInRewardInfo;

// Rewards for coming back and for paying: sign-in, growth fund and first recharge. Today's sign-in and the state of the
// first recharge stand in the account itself.
class AccountBonuses : public AccountFeature, public GameFundManager {
 public:
    using AccountFeature::AccountFeature;
    static void addReplies(Replies& replies);

    uint32_t getSignInTmplId() const { return signInTmplId; }  // 0 until the server has told
    uint32_t getSignInCount() const { return signInCount; }    // days signed
    bool isSignIn2() const { return signIn2; }                 // the last reward was the VIP part of an earlier one
    bool isVipSignIn() const;                                  // the VIP level suffices for the day's second part

    void load(const MessageGameInit& snapshot) override;
    void beginDay() override { setStatus(0); }

    void handle_getSignInInfo(MessageSignInInfo& reply);
    void handle_getSignInRewardInfo(MessageSignInRewardInfo& reply);
    void handle_buyFund(MessageBuyFund& reply);
    void handle_getFundRewardInfo(MessageFundRewardInfo& reply);
    void handle_getFundReward(MessageFundGetReward& reply);
    void handle_getFirstPayReward(MessageFirstPayReward& reply);

    // --- Kept for other callers ---
    uint64_t getSignInTime() const { return signInTime; }  // the last one's

 private:
    void setStatus(uint8_t status);

    uint32_t signInTmplId = 0;
    uint32_t signInCount = 0;
    uint64_t signInTime = 0;
    bool signIn2 = false;
};

}  // namespace qd
