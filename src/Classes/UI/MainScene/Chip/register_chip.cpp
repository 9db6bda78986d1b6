#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Chip/events.h"
#include "Classes/UI/MainScene/Route.h"
#include "account/names.h"
#include "net/events.h"

namespace {

void offerRoomForChips() {
    const auto smelt = [] { raise(ev::EnterChipSmeltUI); };
    const auto expand = [] {
        int chips = 2;
        raise(MsgName::enterBagPage, &chips);
        raise(ev::SwitchShowTypeChip);
    };
    PromptUI::showWithCallback(getUIString("STR_BAG_EXPAND_DESC"), getUIString("STR_SMELT"), getUIString("STR_EXPAND"),
                               smelt, expand);
}

}  // namespace

void registerChipScreens() {}

void routeChip(Router on) {
    on(MsgName::enterChipPanel).atOnce().open("ChipPanel");
    on(MsgName::enterEquipChangePage).open("EquipChangePageUI");
    on(ev::EnterChipSmeltUI).needs(qd::FunctionName::chip).open("ChipSmeltUI");
    on(qd::ev::CheckChipCapacity).run(offerRoomForChips);
}
