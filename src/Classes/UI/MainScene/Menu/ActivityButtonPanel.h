#pragma once

#include <map>
#include <string>

#include "Classes/UI/KLWidget.h"

// The order of the activity buttons on the screen.
class ActivityButtonHelper {
 public:
    int getButtonIndex(Str name);  // a new name comes behind all others

 private:
    std::map<std::string, int> indices{{"firstPay", 1},   {"recharge", 2},      {"signin", 3},    {"dailyReward", 4},
                                       {"openServer", 5}, {"limitActivity", 6}, {"fundInvest", 7}};
};

inline ActivityButtonHelper g_act_btn_helper;

// The row of round buttons that lead to gifts and activities. It holds those that the account has a use for, each with
// a red dot while something waits behind it. Made with make<ActivityButtonPanel>(); the row begins at its origin.
class ActivityButtonPanel : public Node {
 public:
    void initButton();  // all that the account calls for now
    // Takes the place of one of the same name.
    Button* createButton(Str name, Str normalPicture, Str pressedPicture, Fn<> onClick);
    void removeButton(Str name);
    // Six side by side, any more below the sixth; no gaps.
    void relayout();

    void onEnter() override;
    void onExit() override;

 private:
    struct Schedules;  // the two kinds of activities that last for a time
    static const Schedules openServer;
    static const Schedules limitActivity;

    void listen();
    void showDot(Str buttonName, bool on);

    void addSignIn();
    void updateSignIn();
    void updateDailyReward();
    void addFirstPay();
    void updateFirstPay();
    void onFirstPayClick();
    void addSchedules(const Schedules&);
    void updateSchedules(const Schedules&);
    void onSchedulesClick(const Schedules&);
    void addFund();
    void updateFund();

    Listeners listeners;
    std::map<int, Button*> buttons;  // by their place in the row
};
