#pragma once

#include "Classes/UI/KLWidget.h"

// The part of a screen that springs open when the screen enters, and shrinks before it closes.
//
//     Popup body{this, "bg"};        a panel of the layout
//     Popup body{this, "", 1, 2};    the whole screen
class Popup {
 public:
    Popup(KLWidget* screen, Str path, float closed = 0.8f, float open = 1);
    void close();                 // hides the screen when it has shrunk; once, however often it is tapped
    void closeWith(Fn<> finish);  // likewise, for a screen that has more to do than to hide itself
    // The usual ways out: the button, and a tap on the backdrop beside the body.
    void closeBy(Widget* button, Widget* backdrop);

 private:
    KLWidget* screen;
    Node* body = nullptr;
    float closed;
    float open;
    bool closing = false;
};
