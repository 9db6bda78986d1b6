#pragma once

#include "hud/HudWidget.h"

// One line of news in the middle of the window. A new one takes the place of the one before.
class MissionTipsUI : public Hud<MissionTipsUI> {
 public:
    void show(Str text, float fadeInSeconds, float fadeOutSeconds, Action then = {});
    void moveUp(Str text, Vec2 offset, float seconds, Action then = {});
    void blinkShow(Str text, float wait, float blinkSeconds, int times, Action then = {});
    void restAt(float y) { restingY = y; }  // where each begins

 private:
    using KLWidget::show;
    void refresh() override { setVisible(false); }
    void play(Str text, int opacity, Action);

    Child<Node> band{this, "bg"};
    Child<Text> line{this, "text"};
    float restingY = 0;
};
