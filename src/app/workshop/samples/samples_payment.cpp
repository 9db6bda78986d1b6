#include "Classes/UI/MainScene/Payment/VipPanelUI.h"
#include "app/workshop/samples/samples.h"
#include "base/files.h"

namespace {

void showOffers() {
    showFilled<VipPanelUI>([](VipPanelUI& panel) {
        const std::string offers = base::Files::get().readText("template/tpl_pay_goods.json");
        const std::string reply = R"({"crowns": 60, "crownsADay": 10, "goodsList": )" + offers + "}";
        panel.setMode(VipPanelUI::recharge);
        panel.explainMSG(qd::MessageGetPayGoodsList::createFormJson(reply.c_str()).get());
    });
}

void showLevel() {
    showFilled<VipPanelUI>([](VipPanelUI& panel) { panel.setShownLevel(3); });
}

}  // namespace

Samples paymentSamples() {
    return {
        {"VipPanelUI", showOffers},
        {"VipPanelUI.levels", showLevel},
        {"RechargeCell",
         [] {
             place<RechargeCell>([](RechargeCell& cell) {
                 cell.setInfoName("100 gems");
                 cell.setDesc("10 more as a gift");
                 cell.setPriceString(50);
             });
         }},
    };
}
