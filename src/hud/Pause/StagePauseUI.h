#pragma once

#include "hud/HudWidget.h"
#include "world/instance/InstanceCondition.h"

// The battle stands still: which stars can still be won, the two sound switches, and the ways on: back into the
// battle, the stage anew, or home.
class StagePauseUI : public Screen<StagePauseUI> {
 public:
    void initFields() override;
    void refresh() override;

 private:
    struct Condition {
        Condition(KLWidget* screen, int row);
        void show(const qd::GameInstanceStarEvaluation&) const;
        void hide() const;

        Child<Text> text;
        Child<Text> progress;
        Child<Node> star;
        Child<Node> socket;
        Child<Node> possible;
        Child<Node> impossible;
    };

    void showSound();
    void showConditions();
    void toggleMusic();
    void toggleEffects();
    void giveUp(const char* answer, Fn<> then);
    void goHome();
    void playOn();
    void replay();

    Child<Node> sheet{this, "panel/sheet"};
    Child<Node> title{this, "panel/title"};
    Child<Button> home{this, "panel/btnHome"};
    Child<Button> music{this, "panel/btnVoice"};
    Child<Node> musicOff{music, "imgStop"};
    Child<Text> musicText{music, "txtVoice"};
    Child<Button> effects{this, "panel/btnEffectsVolume"};
    Child<Node> effectsOff{effects, "imgStop"};
    Child<Text> effectsText{effects, "txtVolume"};
    Child<Button> play{this, "panel/btnPlay"};
    Child<Button> again{this, "panel/btnReplay"};
    Condition conditions[3]{{this, 0}, {this, 1}, {this, 2}};
};
