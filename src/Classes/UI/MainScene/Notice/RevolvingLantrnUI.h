#pragma once

#include "Classes/UI/Screen.h"

class RichTextUI;

// The strip across which announcements scroll, one after the other, as the account has them due. Its plate
// is as long as what is seen of the text, and it never takes a tap.
class RevolvingLantrnUI : public Screen<RevolvingLantrnUI> {
 public:
    void refreashData();  // goes on to the next that is due, unless one is still on its way
    void showContent(Str text);

    void initFields() override;
    void onEnter() override;
    void update(float dt) override;

 private:
    Child<Panel> panel{this, "panel"};
    Child<Node> strip{panel, "bg"};
    Child<Panel> window{panel, "window"};  // where the text is seen, within the strip's round ends
    Child<Text> style{panel, "txt"};       // never shown: the scrolling text takes its looks
    RichTextUI* line = nullptr;
};
