#pragma once

#include "Classes/UI/Screen.h"

namespace qd {
class GamePartnerTask;
struct PartnerTaskData;
}  // namespace qd

// One kind of pay in a layout: its picture, an "x" and the amount. All three are hidden for an amount of 0.
class ErrandPay {
 public:
    ErrandPay(KLWidget* screen, Str picture, Str times, Str amount)
        : picture(screen, picture), times(screen, times), amount(screen, amount) {}
    void show(uint64_t value);

 private:
    Child<Node> picture;
    Child<Node> times;
    Child<Text> amount;
};

// Experience, gold, gems and plain chests, in this order.
void showErrandPay(ErrandPay (&kinds)[4], const qd::PartnerTaskData&);

qd::GamePartnerTask* findErrand(uint32_t chapterId);          // the player's, or null
std::string hoursOfErrand(const qd::PartnerTaskData&);        // "2 h"
std::string errandTimeLeft(int64_t seconds, bool zeroHours);  // "1 h 5 min"; whole days are left out
