#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/Route.h"
#include "account/payments/events.h"

namespace {

void offerRecharge() {
    PromptUI::showWithEventName(getUIString("STR_SUPERMONEY_NO_ENOUGH_TIPS"), getUIString("STR_RECHARGE"),
                                getUIString("STR_CLOSE"), MsgName::enterVipPanelUI.name, "");
}

}  // namespace

void registerPaymentScreens() {}

void routePayment(Router on) {
    on(ev::SuperMoneyNotEnough).run(offerRecharge);
    on(ev::eventVipPanelUI).skipTo(qd::ev::showPayGoodsUIEvent);
    on(MsgName::enterVipPanelUI).skipTo(qd::ev::showPayGoodsUIEvent);
    on(qd::ev::showPayGoodsUIEvent).open("VipPanelUI");
}
