#pragma once

#include "Classes/UI/Screen.h"

// Shown while a festival doubles what adventures give. Pressed, it says so in a speech bubble.
class DoubleRewardBadge {
 public:
    DoubleRewardBadge(KLWidget* screen, Str button, Str bubble, Str words);

    void wire();     // in the screen's initFields()
    void refresh();  // the festival may have ended
    void sayWords(Str text);
    void hideWords() { bubble->setVisible(false); }

 private:
    KLWidget* const screen;
    Child<Button> button;
    Child<ImageView> bubble;
    Child<Text> words;
};
