#pragma once

#include <deque>

#include "Classes/UI/Popup.h"
#include "Classes/UI/Screen.h"

// The posters that greet the player after the login, one a tap. A box keeps them away for the rest of the day.
class SystemNoticeUI : public Screen<SystemNoticeUI> {
 public:
    static void showSystemNoticeUI();  // in front of the whole window stack

    void refreashData();  // turns to the next poster, or closes after the last

    void initFields() override;
    void onEnter() override;

 private:
    void finish();

    Child<Widget> backdrop{this, "panel"};
    Popup body{this, "bg"};
    Child<ImageView> poster{this, "bg/img"};
    Child<Button> closeButton{this, "bg/btnClose"};
    Child<CheckBox> notAgainToday{this, "bg/CheckBox_1"};
    std::deque<std::string> pictures;  // those still to come
};
