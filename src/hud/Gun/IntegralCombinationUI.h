#pragma once

#include "hud/Goals/StageCountDownUI.h"

// The score mode's order: heads to hit one after the other, the next one large, with the bonus for all of them and the
// seconds that the mode still lasts.
class IntegralCombinationUI : public Screen<IntegralCombinationUI, CountDownWidget> {
 public:
    void setSumTime(int seconds) override;  // less than 0 hides the time

 private:
    struct Slot {
        Slot(KLWidget* panel, const std::string& number)
            : small(panel, "Monster_" + number), big(panel, "Monster_big_" + number) {}
        void show(int monsterTmplId, bool next) const;
        void hide() const;

        Child<Node> small;
        Child<Node> big;
        ImageView* head = nullptr;
    };

    void wire() override;
    int nextSecond() override { return secondsLeft - 1; }
    void resetCombination();
    void updateCombination(int next);
    void sendBonusToScore();

    Child<Text> bonusTitle{this, "Combination_1"};
    Child<Text> bonusText{this, "Combination_2"};
    Child<Text> time{this, "Time/leftTime"};
    Slot slots[4]{{this, "1"}, {this, "2"}, {this, "3"}, {this, "4"}};
    std::vector<int> combination;
    int secondsLeft = -1;
    int bonus = 0;
    int nextSlot = 0;
    bool first = true;
};
