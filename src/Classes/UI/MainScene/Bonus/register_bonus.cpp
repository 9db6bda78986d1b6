#include "Classes/UI/MainScene/Bonus/FirstRechargeUI.h"
#include "Classes/UI/MainScene/Bonus/GrowthFundUI.h"
#include "Classes/UI/MainScene/Bonus/SignInUI.h"
#include "Classes/UI/MainScene/Bonus/events.h"
#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/bonuses/AccountBonuses.h"
#include "account/bonuses/events.h"
#include "proto/task_messages.h"

namespace {

constexpr uint32_t townsFund = 1;

}  // namespace

void registerBonusScreens() {
    registerScreen<FirstRechargeUI>("FirstRechargeUI", "csd/limitActivity/FirstRecharge.csb");
    registerScreen<GrowthFundRewardItem>("GrowthFundRewardItem", "csd/limitActivity/GrowthFundPanel.csb");
    registerScreen<GrowthFundUI>("GrowthFundUI", "csd/limitActivity/GrowthFund.csb");
    registerScreen<SignInHintUI>("SignInHintUI", "csd/guidesystem/SignInHint.csb");
    registerScreen<SignInItemUI>("SignInItemUI", "csd/guidesystem/SignInItem.csb");
    registerScreen<SignInRewardUI>("SignInRewardUI", "csd/guidesystem/SignInReward.csb");
    registerScreen<SignInRow>("SignInRow", "csd/guidesystem/SignInRow.csb");
    registerScreen<SignInUI>("SignInUI", "csd/guidesystem/SignIn.csb");
}

void routeBonus(Router on) {
    on(qd::ev::RefreashSignInInfo).inPlace().open("SignInUI");
    on(qd::ev::RefreashSignInRewardInfo).atOnce().open<SignInRewardUI>([](auto& page, auto& reply) {
        page.setRewardData(&reply);
    });
    on(ev::EnterSignInHintUI).open<SignInHintUI>([](auto& hint, int level) {
        hint.setVipLevel(std::to_string(level));
    });
    on(qd::ev::FundRewardInfoEx).open<GrowthFundUI>([](auto& page, qd::GameFund&) {
        page.initWithFund(account().bonuses().getFundInfo(townsFund));
    });
    on(ev::enterFirstRechargeUI).open("FirstRechargeUI");
}
