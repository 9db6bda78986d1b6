#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Screen.h"

// A long text in a box that scrolls, such as the rules of signing in.
class DescriptionUI : public Screen<DescriptionUI> {
 public:
    void setDescription(Str text);  // shows its beginning

    void initFields() override;

 private:
    Child<Widget> backdrop{this, "Panel_1"};
    Popup body{this, "bg2"};
    Child<Button> closeButton{this, "bg2/btnClose"};
    Child<ScrollView> view{this, "bg2/ScrollView_1"};
    Child<Text> label{view, "text"};
};
