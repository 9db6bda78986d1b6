#include "net/host_texts.h"

#include "Classes/Template/FunctionOpenTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "account/GameAccount.h"
#include "account/guild/AccountGuild.h"
#include "core/log.h"
#include "net/SDKHelper.h"
#include "proto/json.h"
#include "proto/payment_messages.h"
#include "world/GameWorld.h"

using namespace qd;

PayInfo PayInfo::of(const PayGoodsServerData& goods) {
    const auto* account = getCurrentGameAccount();
    PayInfo info{.productId = std::to_string(goods.tmplId),
                 .productName = goods.name,
                 .productDesc = goods.description,
                 .price = std::to_string(goods.price),
                 .buyNum = std::to_string(goods.base),
                 .coinNum = std::to_string(account ? account->getSuperMoney() : 0),
                 .currency = getUIString("STR_RECHARGE_CURRENCY_NAME"),
                 .rate = getUIString("STR_RECHARGE_CURRENCY_RATE")};
    DebugLog("PayInfo %s,%s,%s,%s,%s,%s,%s,%s,%s", info.productId.c_str(), info.productName.c_str(),
             info.productDesc.c_str(), info.price.c_str(), info.buyNum.c_str(), info.coinNum.c_str(),
             info.currency.c_str(), info.rate.c_str(), info.extension.c_str());
    return info;
}

std::string PayInfo::toJson() const {
    Body body;
    body.FIELDS(productId, productName, productDesc, price, buyNum, coinNum, currency, rate, extension);
    return body.text();
}

std::string host::roleInfo() {
    const auto* account = getCurrentGameAccount();
    if (!account) return {};
    const GameWorld* world = GameWorld::getInstance();
    Body body;
    body.put("playerid", account->shortId);
    body.put("rolename", account->name);
    body.put("rolelevel", std::to_string(account->getLevel()));
    body.put("viplevel", std::to_string(account->getVipLevel()));
    body.put("serverid", std::to_string(world->serverId));
    const GameGuild* guild = account->guild().getGameGuild();
    body.put("laborunion", guild ? guild->name : "no join");
    body.put("servername", world->serverName);
    return body.text();
}

std::string host::pushInfo() {
    const auto& notices = *TemplateManager<PushInfoTemplate>::getInstance();
    DebugLog("PushInfo::toJson %d", int(notices.size()));
    Body body;
    body.put("size", std::to_string(notices.size()));
    for (size_t i = 1; i <= notices.size(); ++i) {
        const PushInfoTemplate* notice = notices.getTemplate(unsigned(i));
        if (!notice) continue;
        const std::string number = std::to_string(i);
        body.put(("time" + number).c_str(), notice->time);
        body.put(("name" + number).c_str(), notice->name);
        body.put(("info" + number).c_str(), notice->info);
    }
    return body.text();
}
