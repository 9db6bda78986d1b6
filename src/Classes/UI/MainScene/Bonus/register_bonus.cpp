#include "Classes/UI/MainScene/Bonus/events.h"
#include "Classes/UI/MainScene/Route.h"
#include "account/bonuses/events.h"

void registerBonusScreens() {}

void routeBonus(Router on) {
    on(qd::ev::RefreashSignInInfo).open("SignInUI");
    on(qd::ev::RefreashSignInRewardInfo).atOnce().open("SignInRewardUI");
    on(ev::EnterSignInHintUI).open("SignInHintUI");
    on(qd::ev::FundRewardInfoEx).open("GrowthFundUI");
    on(ev::enterFirstRechargeUI).open("FirstRechargeUI");
}
