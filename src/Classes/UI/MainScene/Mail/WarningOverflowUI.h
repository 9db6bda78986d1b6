#pragma once

#include "Classes/UI/Screen.h"

// Shows what of a mail's attachments would be lost, and asks whether to take them all the same.
class WarningOverflowUI : public Screen<WarningOverflowUI> {
 public:
    void setData(uint64_t mailId);

    void initFields() override;

 private:
    void takeAnyway();

    Child<Widget> backdrop{this, "Panel_1"};
    Child<Node> listPlace{this, "Node_3"};
    Child<Button> takeButton{this, "Button_get"};
    Child<Button> leaveButton{this, "Button_no_get"};

    uint64_t mailId = 0;
};
