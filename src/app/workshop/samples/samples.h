// Any screen by itself, to be looked at. One that draws itself from the account needs nothing here; one that its opener
// fills has a line in the list of its area.
#pragma once

#include <string>
#include <vector>

#include "Classes/UI/Screen.h"

struct Sample {
    const char* name;   // of the class; "PromptUI.long" for one more of the same
    void (*show)();     // in an empty scene with a window stack, the sample account logged in
    float seconds = 2;  // from then until its picture
};
using Samples = std::vector<Sample>;

// The samples and the classes that have a layout, in order: all, those that begin so, or for "A-F" with one of these.
std::vector<std::string> sampleNames(const std::string& beginning = "");
// Goes to a scene with nothing but this one. Answers the seconds until it is worth a picture.
float showSample(const std::string& name);
// The same over the scene that runs.
float addSample(const std::string& name);

// Puts a node where a layout would, in units from the middle of the window.
inline void placeAt(Node* node, float x, float y) {
    const Size window = Director::get().getWindowSize();
    node->setPosition(window.width / 2 + 2 * x, window.height / 2 + 2 * y);
    node->setScale(2 * node->getScaleX(), 2 * node->getScaleY());
    MainSceneUIManager::getInstance()->getRootNode()->addChild(node);
}

// A widget that is no screen, in the middle of one.
template <class T>
void place(Fn<T&> fill = [](T&) {}) {
    T* widget = newWidget<T>();
    fill(*widget);
    widget->setAnchorPoint({0.5f, 0.5f});
    widget->setScale(1);
    placeAt(widget, 0, 0);
}

// A screen of the window stack that its opener fills.
template <class T>
void showFilled(Fn<T&> fill) {
    openScreen<T>([fill](T& screen) {
        fill(screen);
        screen.show();
    });
}
