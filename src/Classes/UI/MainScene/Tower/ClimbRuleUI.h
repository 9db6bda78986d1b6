#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Screen.h"

// The rules of the tower, or of anything else: a text that scrolls when it is long.
class ClimbRuleUI : public Screen<ClimbRuleUI> {
 public:
    static void open(Str text);
    void setData(Str text);
    void initFields() override;

 private:
    Popup body{this, "body"};
    Child<Widget> backdrop{this, "noAdjust_backdrop"};
    Child<Button> closeButton{this, "body/btnClose"};
    Child<ScrollView> scroll{this, "body/scrollDesc"};
    Child<Text> rules{scroll, "text"};
};
