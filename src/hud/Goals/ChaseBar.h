#pragma once

#include "hud/HudWidget.h"

// A chase: the hero's mark follows his way, and after a head start the pursuer's runs along the same track.
class ChaseBar : public Hud<ChaseBar> {
 public:
    // The pursuer: its speed along the track, the seconds until it starts, and how far along.
    void setInfo(float speed, float delaySeconds, float offset);

 private:
    void wire() override;
    void setPercent(Node* marker, float fraction) const;
    void waitForBoss(float seconds);
    void showBoss();
    void timeEnd();

    Child<Node> avatar{this, "avatar"};
    Child<Node> boss{this, "Boss"};
    Child<Node> bar{this, "bar"};
    Rect track;
    float elapsed = 0;
    float bossDelay = -1;
    float bossSpeed = 0;
    bool started = false;
    bool spellsPaused = false;
};
