#pragma once

#include "hud/HudWidget.h"

// What shows the battle's remaining time. It looks once a second, stands still in a pause and stops at the end.
class CountDownWidget : public HudWidget {
 public:
    virtual void setSumTime(int seconds) = 0;
    void startCountDown();
    void stopCountDown() { unschedule("countDown"); }
    void onExit() override;

    Fn<> onTimeOver;

 protected:
    void wire() override;
    virtual int nextSecond() { return hud::secondsLeft(); }
};

// A clock: minutes and seconds, or seconds alone where the layout has the plate "DaoJiShi-di".
class StageCountDownUI : public Screen<StageCountDownUI, CountDownWidget> {
 public:
    void setSumTime(int seconds) override;                       // nothing for less than 0
    void setWarningTime(int seconds) { warningTime = seconds; }  // from then on it blinks
    void setOwnTime(int seconds) { ownTime = seconds; }          // counts these in place of the battle's time

 private:
    void wire() override;
    int nextSecond() override;

    Child<Node> digitsPlace{this, "Node_1"};
    NumericLabel* time = nullptr;
    bool secondsOnly = false;
    int warningTime = -1;
    int ownTime = 0;
};
