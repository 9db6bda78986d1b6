#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/MainScene/Payment/VipPanelUI.h"
#include "Classes/UI/MainScene/Payment/events.h"
#include "Classes/UI/MainScene/Router.h"
#include "Classes/UI/player.h"
#include "account/GameAccount.h"
#include "account/payments/events.h"

namespace {

void offerRecharge() {
    PromptUI::showWithEventName(getUIString("STR_SUPERMONEY_NO_ENOUGH_TIPS"), getUIString("STR_RECHARGE"),
                                getUIString("STR_CLOSE"), MsgName::enterVipPanelUI.name, "");
}

void askForOffers() { net().getPayGoodsList(); }

// A level to look at opens its privileges; without one it is about buying.
void enterVipPanel(uint16_t* level) {
    if (!level) return askForOffers();
    routing::open(className<VipPanelUI>, routing::Opening::atOnce, [wanted = *level](KLWidget& opened) {
        auto* panel = dynamic_cast<VipPanelUI*>(&opened);
        if (!panel) return false;
        panel->setMode(VipPanelUI::privileges);
        panel->setShownLevel(wanted);
        return true;
    });
}

void showOffers(VipPanelUI& panel, const qd::MessageGetPayGoodsList& reply) {
    panel.setMode(VipPanelUI::recharge);
    panel.setShownLevel(account().getVipLevel());
    panel.explainMSG(&reply);
    panel.refreashData();
}

}  // namespace

void registerPaymentScreens() {
    registerScreen<RechargeCell>("RechargeCell", "csd/guidesystem/RechargePanel.csb");
    registerScreen<RechargePanelUI>("RechargePanelUI", "csd/guidesystem/RechargePanel.csb");
    registerScreen<RechargeRow>("RechargeRow", "csd/guidesystem/RechargeRow.csb");
    registerScreen<VipPanelUI>("VipPanelUI", "csd/guidesystem/VipPanel.csb");
}

void routePayment(Router on) {
    on(ev::SuperMoneyNotEnough).run(offerRecharge);
    on(ev::eventVipPanelUI).run(askForOffers);
    on(MsgName::enterVipPanelUI).run(enterVipPanel);
    on(qd::ev::showPayGoodsUIEvent).inPlace().open<VipPanelUI>(showOffers);
}
