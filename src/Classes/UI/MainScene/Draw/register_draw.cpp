#include "Classes/UI/MainScene/Draw/DrawReceipt.h"
#include "Classes/UI/MainScene/Draw/VendorMainUI.h"
#include "Classes/UI/MainScene/Draw/events.h"
#include "Classes/UI/MainScene/Router.h"
#include "account/draws/events.h"
#include "account/names.h"
#include "net/NetHandler.h"

namespace {

// The machines stay below the prizes of the turn that made them ask.
void showMachines() {
    routing::open(className<VendorMainUI>, routing::Opening::inPlace, [](KLWidget& pier) {
        static_cast<VendorMainUI&>(pier).setVendorData();
        return true;
    });
}

template <class Result>
void showPrizes(qd::MessageVendorBuy& reply) {
    const auto fill = [draw = qd::Ref<qd::MessageVendorBuy>(&reply)](Result& result) {
        result.show();
        result.setRewardData(*draw);
    };
    openScreen<Result>(fill, false);
}

}  // namespace

void registerDrawScreens() {
    registerScreen<VendorItemUI>("VendorItemUI", "csd/luckdraw/VendorItem.csb");
    registerScreen<VendorMainUI>("VendorMainUI", "csd/luckdraw/VendorMain.csb");
    registerScreen<VendorReward10UI>("VendorReward10UI", "csd/luckdraw/tenhits.csb");
    registerScreen<VendorReward1UI>("VendorReward1UI", "csd/luckdraw/1hits.csb");
}

void routeDraw(Router on) {
    on(ev::EventTimeMachineEntrancePage).needs(qd::FunctionName::vendor).run([] { net().getVendorInfo(); });
    on(qd::ev::VendorInfoSuccess).run(showMachines);
    on(qd::ev::VendorBuySuccess).run([](qd::MessageVendorBuy& draw) {
        draw.isTen ? showPrizes<VendorReward10UI>(draw) : showPrizes<VendorReward1UI>(draw);
    });
}
