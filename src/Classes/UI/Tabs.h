#pragma once

#include <deque>

#include "Classes/UI/Screen.h"

// The tabs of a screen: buttons of its layout, each with a part "chosen" that lies over it while it is open. A part
// "plain" shows as long as it isn't. At first the first one is open.
//
//     Tabs tabs{this, {"Button_System", "Button_Guild"}};
//
//     tabs.tapped = [this](int tab) { … };  // opens it, unless something speaks against that
//     tabs.open(1);
class Tabs {
 public:
    static constexpr int tag = 7103;  // of each: the keys' ring goes on from a tab into its page

    Tabs(KLWidget* screen, const std::vector<std::string>& paths);

    void open(int tab);
    int getOpen() const { return now; }
    Fn<int> tapped;                              // never the open one
    void show(int tab, Str part, bool isShown);  // such as its red dot
    Widget* operator[](int tab) const { return buttons[tab]; }

 private:
    std::deque<Child<Widget>> buttons;
    int now = 0;
};
