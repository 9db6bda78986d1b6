#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Screen.h"

// Where the player types a gift code. It stays open for another try until the server has taken one.
class BetakeysUI : public Screen<BetakeysUI> {
 public:
    void initFields() override;

 private:
    void send();
    void onAnswer(int error);

    Popup body{this, "body"};
    Child<TextField> code{this, "body/slot/TextField_1"};
    Child<Button> ok{this, "body/Button_1"};
    Child<Button> closeButton{this, "body/Button_2"};
};
