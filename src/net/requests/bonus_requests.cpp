// Sign-in, fund and first recharge.
#include "net/send.h"
#include "proto/bonus_messages.h"
#include "proto/task_messages.h"

using namespace qd;

void NetHandler::getSignInInfo() { send<MessageSignInInfo>(); }
void NetHandler::getSignInRewardInfo() { send<MessageSignInRewardInfo>(); }
void NetHandler::getFirstPayReward() { send<MessageFirstPayReward>(); }

void NetHandler::buyFund(uint32_t investTmplId) {
    send<MessageBuyFund>({}, [&](auto& request) { request.investTmplId = investTmplId; });
}

void NetHandler::getFundRewardInfo(uint32_t investTmplId) {
    send<MessageFundRewardInfo>({}, [&](auto& request) { request.fund.investTmplId = investTmplId; });
}

void NetHandler::getFundReward(uint32_t investTmplId, uint32_t prizeTmplId) {
    send<MessageFundGetReward>({}, [&](auto& request) {
        request.investTmplId = investTmplId;
        request.prizeTmplId = prizeTmplId;
    });
}
