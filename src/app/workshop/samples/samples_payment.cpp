#include "Classes/UI/MainScene/Payment/VipPanelUI.h"
#include "app/workshop/samples/samples.h"

namespace {

qd::PayGoodsServerData gems(int id, int base, int gift, uint32_t price, int bought = 0) {
    return {.tmplId = id,
            .icon = "ui/pay/gems-" + std::to_string(id) + ".png",
            .base = base,
            .isFirstReward = true,
            .firstReward = base,
            .normalReward = gift,
            .price = price,
            .index = id,
            .buyCount = bought};
}

void showOffers() {
    showFilled<VipPanelUI>([](VipPanelUI& panel) {
        qd::MessageGetPayGoodsList reply;
        reply.goods = {gems(1, 60, 6, 20, 2),
                       gems(2, 300, 30, 50),
                       gems(3, 680, 68, 100, 1),
                       gems(4, 1980, 198, 280, 1),
                       gems(5, 3280, 328, 450, 1),
                       gems(6, 6480, 648, 850, 1),
                       {.tmplId = 7, .monthCardId = 7, .price = 50, .index = 7, .name = "Harbour card"}};
        reply.crowns = 60;
        reply.crownsADay = 10;
        panel.setMode(VipPanelUI::recharge);
        panel.explainMSG(&reply);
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
                 cell.setInfoName("300 gems");
                 cell.setDesc("30 more as a gift");
                 cell.setPriceString(50);
             });
         }},
    };
}
