#pragma once

#include <map>

#include "Classes/UI/KLWidget.h"

// Sends a screen's uses of experience potions, one piece each. A held finger asks faster than the server answers, so
// it counts what is on its way and never asks for more than the stack holds.
class PotionUses {
 public:
    enum Outcome { sent, noneLeft, cannotLearn, awaitsReplies };

    explicit PotionUses(KLWidget* screen);
    Outcome use(uint64_t itemId, uint64_t fighterId);

 private:
    std::map<uint64_t, int> unanswered;  // by stack
};
