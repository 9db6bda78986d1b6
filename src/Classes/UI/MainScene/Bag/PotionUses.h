#pragma once

#include <map>

#include "Classes/UI/Dialog/PromptUI.h"

// Sends a screen's uses of experience potions, one piece each. A held finger asks faster than the server answers, so
// it counts what is on its way and never asks for more than the stack holds. Where some of the experience would be
// lost, the player is asked first.
class PotionUses {
 public:
    enum Outcome { sent, noneLeft, cannotLearn, awaitsAnswer };

    explicit PotionUses(KLWidget* screen);
    Outcome use(uint64_t itemId, uint64_t fighterId);

 private:
    void send(uint64_t itemId, uint64_t fighterId);

    KLWidget* const screen;
    engine::Weak<PromptUI> question;
    std::map<uint64_t, int> unanswered;  // by stack
};
