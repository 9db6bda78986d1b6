#include "Classes/Template/StringTemplate.h"
#include "Classes/UI/Dialog/PromptUI.h"
#include "Classes/UI/MainScene/Bag/events.h"
#include "Classes/UI/MainScene/Chip/AvatarChooseUI.h"
#include "Classes/UI/MainScene/Chip/ChipPanel.h"
#include "Classes/UI/MainScene/Chip/ChipSmeltChooseUI.h"
#include "Classes/UI/MainScene/Chip/ChipSmeltUI.h"
#include "Classes/UI/MainScene/Chip/EquipChangePageUI.h"
#include "Classes/UI/MainScene/Chip/events.h"
#include "Classes/UI/MainScene/Router.h"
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

void showChipsForPlace(EquipChangePageUI& page, ChipPlace& place) { page.refreashData(place.position, place.group); }

}  // namespace

void registerChipScreens() {
    registerScreen<AvatarChooseUI>("AvatarChooseUI", "csd/equipment/AvatarChoose.csb");
    registerScreen<ChipInfoUI>("ChipInfoUI", "csd/equipment/ChipInfo.csb");
    registerScreen<ChipPanel>("ChipPanel", "csd/equipment/Chip.csb");
    registerScreen<ChipSmeltBag>("ChipSmeltBag", "csd/equipment/ChipSmeltBag.csb");
    registerScreen<ChipSmeltChooseUI>("ChipSmeltChooseUI", "csd/equipment/ChipSmeltChoose.csb");
    registerScreen<ChipSmeltUI>("ChipSmeltUI", "csd/equipment/ChipSmelt.csb");
    registerScreen<EquipBagUI>("EquipBagUI", "csd/equipment/EquipmentBag.csb");
    registerScreen<EquipChangePageUI>("EquipChangePageUI", "csd/equipment/EquipmentChange.csb");
}

void routeChip(Router on) {
    on(MsgName::enterChipPanel).atOnce().open("ChipPanel");
    on(MsgName::enterEquipChangePage).open<EquipChangePageUI>(showChipsForPlace);
    on(MsgName::enterAvatarChooseUI).atOnce().open(&AvatarChooseUI::setSelectedAvatar);
    on(ev::EnterChipSmeltUI).needs(qd::FunctionName::chip).open("ChipSmeltUI");
    on(qd::ev::CheckChipCapacity).run(offerRoomForChips);
}
