// Paying. The payment itself is the platform's; see SDKHelper.
#include "net/send.h"
#include "proto/payment_messages.h"

using namespace qd;

void NetHandler::getPayGoodsList() { send<MessageGetPayGoodsList>(); }
void NetHandler::queryPayGoodsInfo() { send<MessageQueryPayGoodsInfo>({.wait = false}); }
void NetHandler::queryMonthInfo() { send<MessageQueryMonthInfo>({.wait = false}); }
