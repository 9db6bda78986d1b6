#pragma once

#include "Classes/UI/Screen.h"

// Words that appear beside a button and fade by themselves. The layout has the bubble, hidden, with its text in it.
class SpeechBubble {
 public:
    SpeechBubble(KLWidget* screen, Str bubble, Str text)
        : bubble(screen, bubble, false), text(screen, bubble + "/" + text, false) {}

    void say(Str words) {
        text->setString(words);
        const float width = text->getContentSize().width;
        bubble->setContentSize({width < 55 ? 70 : width + 40, bubble->getContentSize().height});
        text->setPosition(bubble->getContentSize().width / 2, text->getY());
        bubble->stopAllActions();
        bubble->setVisible(true);
        bubble->setOpacity(0);
        bubble->runAction(sequence(fadeIn(0.1f), delay(1.8f), fadeOut(0.6f)));
    }
    void hide() { bubble->setVisible(false); }

 private:
    Child<ImageView> bubble;
    Child<Text> text;
};
