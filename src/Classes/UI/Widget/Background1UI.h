#pragma once

#include "Classes/UI/Screen.h"

// The wall behind a page, with the way back. Layouts place it with
// "background layout 0,0 file=csd/editorcommon/Background1.csb".
class Background1UI : public Screen<Background1UI> {
 public:
    void setBackground(Str file);
    void setBackgroundColor(Color3);
    void setBlurBackground(Str file);  // behind all, as large as the window

    void initFields() override;
    std::string describe() const override { return "Background"; }  // a page's base leaves it in its place
    Widget::TouchHandler onLocateTouchCallback(Str name) override;

 private:
    void onTouchBtnReturn(Widget*, TouchType);

    Child<Button> returnButton{this, "btnReturn"};
    Child<ImageView> backgroundImage{this, "imgBackground"};
};
