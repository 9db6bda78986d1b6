#pragma once

#include "Classes/UI/KLWidget.h"

// The part of a screen that springs open when the screen enters, and shrinks before it closes.
//
//     Popup body{this, "bg"};        a panel of the layout
//     Popup body{this, "", 1, 2};    the whole screen
class Popup {
 public:
    Popup(KLWidget* screen, Str path, float closed = 0.8f, float open = 1);
    void close();  // hides the screen when it has shrunk; once, however often it is tapped

 private:
    KLWidget* screen;
    Node* body = nullptr;
    float closed;
    float open;
    bool closing = false;
};
