#pragma once

#include "Classes/UI/Screen.h"

// "Return" and "Replay" of the win and the loss screen, which rise when the stars have fallen. Replay is only there
// where the stage may be fought again at once; Return always leaves. Either takes the screen away and hands over to the
// battle's scene.
class ResultButtons {
 public:
    ResultButtons(KLWidget* screen, bool won) : screen(screen), won(won) {}

    void wire();  // in the screen's initFields()
    void leave();

 private:
    void riseLate();
    void replay();
    bool takeScreenAway();  // false when it is going already

    KLWidget* const screen;
    const bool won;
    Child<Button> replayButton{screen, "btnReplay"};
    Child<Button> returnButton{screen, "btnReturn"};
    bool going = false;
};
