#pragma once

#include "Classes/UI/Screen.h"
#include "Classes/UI/Widget/SpeechBubble.h"
#include "account/schedules/LimitActivityScheduleStatus.h"

// Shown while a festival doubles what a stage pays. Pressed, it says so in a speech bubble.
class DoubleRewardBadge {
 public:
    DoubleRewardBadge(KLWidget* screen, Str button, Str bubble, Str words)
        : button(screen, button), words(screen, button + "/" + bubble, words) {}

    void showFor(qd::DoubleRewardType);  // hidden without such a festival
    void hide() { button->setVisible(false); }

 private:
    Child<Button> button;
    SpeechBubble words;
};
