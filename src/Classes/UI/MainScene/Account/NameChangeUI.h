#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Screen.h"

// Where the player names the account, beginning with a suggestion of the server. The first name is free; a later one
// costs gems and has to wait some days after the last. It closes when the server has taken the name.
class NameChangeUI : public Screen<NameChangeUI> {
 public:
    void initFields() override;
    void refresh() override;
    void onEnter() override;
    void onExit() override;

 private:
    void onOk();
    void askToPay();
    void pay();

    Popup body{this, "bg"};
    Child<Node> firstNameTitle{this, "bg/image-XianTiao"};
    Child<Node> newNameTitle{this, "bg/image-Xiugai"};
    Child<Text> advice{this, "bg/advice"};
    Child<TextField> input{this, "bg/slot/input"};
    Child<Button> dice{this, "bg/btnSearch"};
    Child<Button> cancel{this, "bg/btnCancel"};
    Child<Button> ok{this, "bg/btnOk"};
};
