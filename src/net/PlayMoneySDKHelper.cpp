#include "Classes/Template/ErrorTemplate.h"
#include "Classes/Template/IpTemplate.h"
#include "Classes/Template/StringTemplate.h"
#include "account/events.h"
#include "engine/input.h"
#include "engine/system/net.h"
#include "net/NetHandler.h"
#include "net/SDKHelper.h"
#include "net/events.h"
#include "proto/login_messages.h"
#include "proto/payment_messages.h"
#include "world/GameWorld.h"

namespace {

std::string outcomeOf(const engine::HttpResponse& response) {
    int err = 0;
    if (!response.ok || !qd::JsonText(response.body.c_str()).root().at("err").to(err))
        return getUIString("UI_PAY_NO_ANSWER");
    return err ? getErrorString(err) : getUIString("UI_PAY_ON_ITS_WAY");
}

}  // namespace

// Lost or refused, it still asks what has come, and goes on asking: an earlier purchase may wait for it.
void PlayMoneySDKHelper::pay(const qd::PayGoodsServerData& goods) {
    const qd::GameWorld& world = *qd::GameWorld::getInstance();
    engine::Input::get().hearOnce();
    raise(qd::ev::ShowNetWait);
    engine::HttpClient::get().send({.url = ipTemplate.storeUrl,
                                    .body = "user=" + qd::encodeFormValue(world.passportId) + "&sid=" +
                                            qd::encodeFormValue(world.sid) + "&goods=" + std::to_string(goods.tmplId)},
                                   [](const engine::HttpResponse& response) {
                                       raise(qd::ev::HideNetWait);
                                       std::string text = outcomeOf(response);
                                       raise(qd::ev::ShowSysMsg, &text);
                                       NetHandler::getInstance()->queryPayGoodsInfo();
                                   });
}
