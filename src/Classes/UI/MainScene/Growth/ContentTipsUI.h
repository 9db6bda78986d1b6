#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Screen.h"

// The rules of something, under a title. A tap beside it closes it.
class ContentTipsUI : public Screen<ContentTipsUI> {
 public:
    void setTitle(Str title) { titleText->setString(title); }
    void setContent(Str markup);

    void initFields() override;

 private:
    Popup body{this, "bg", 0.5f};
    Child<Widget> backdrop{this, "panel"};
    Child<Text> titleText{this, "bg/title"};
    Child<ScrollView> view{this, "bg/scrollView"};
};
