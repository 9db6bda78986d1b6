#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Screen.h"

// Stands in for a screen that nobody has built yet: its title, and a way back.
class ComingLaterUI : public Screen<ComingLaterUI> {
 public:
    static ComingLaterUI* of(Str className);  // titled by the text "UI_TITLE_" + className, else by that name

    void initFields() override;

 private:
    Popup body{this, "body"};
    Child<Widget> backdrop{this, "noAdjust_backdrop"};
    Child<Button> back{this, "body/back"};
    Child<Button> title{this, "body/title"};
};
