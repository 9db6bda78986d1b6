#pragma once

#include "Classes/UI/Screen.h"

// What makes a screen a whole page: the way back, and a wall behind it. A page begins with
// "background layout 0,0 file=csd/editorcommon/Background1.csb", or brings a scenery of its own and ends with
// PageHeader.csb, which has no wall. What it puts into either, like its title, stands in a row with the way back.
class Background1UI : public Screen<Background1UI> {
 public:
    void setBackground(Str file);
    void setBlurBackground(Str file);  // behind all, as large as the window

    void lift() override {}
    void initFields() override;
    void refresh() override;
    std::string describe() const override { return "Background"; }  // a page's base leaves it in its place
    Widget::TouchHandler onLocateTouchCallback(Str name) override;

    // --- Kept for other callers ---
    void setBackgroundColor(Color3);

 private:
    void onTouchBtnReturn(Widget*, TouchType);

    Child<Button> returnButton{this, "btnReturn"};
    Child<ImageView> backgroundImage{this, "imgBackground", false};
};
