#pragma once

#include "Classes/UI/MainScene/Item/GetRewardUI.h"
#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"

namespace qd {
struct MessageUseItem;
}

// Turns the things that an activity collects into points: all that are in the bag, one stack after the other.
class ExchangeItemsUI : public Screen<ExchangeItemsUI> {
 public:
    bool setSchedule(uint32_t scheduleId);  // false when the activity has gone
    void initFields() override;

 private:
    struct Stack {
        qd::Id item = 0;
        uint32_t kind = 0;
        uint16_t count = 0;
    };
    void collect(int dictionary);
    void confirm();
    void exchangeNext();
    void onUsed(const qd::MessageUseItem&);

    Popup body{this, "imgBg", 0.5f};
    Child<Widget> shade{this, "panelShade"};
    Child<Widget> sheet{this, "imgBg"};
    Child<Button> closeButton{sheet, "btnClose"};
    Child<Text> emptyNote{sheet, "empty"};
    Child<Text> pointsText{sheet, "txtMoney"};
    Child<Button> confirmButton{sheet, "btnConfirm"};
    Rows<GetItemReward, Stack> rows{this, "imgBg/tableViewBg", {380, 72}};
    std::vector<Stack> left;
    qd::Id inFlight = 0;  // the stack that the server was asked about; 0: none
};
