#pragma once

#include "hud/HudWidget.h"

// The gunner's score, and below it the kills of the present streak in the colour of their bonus.
class ScoreCounterUI : public Hud<ScoreCounterUI> {
 public:
    void setKillNum(int kills, int tier);
    Vec2 getScoreTextPos() const { return toWorld(scorePlace->getPosition()); }

 private:
    struct Tier {
        NumericLabel* kills = nullptr;
        Node* word = nullptr;
    };

    void wire() override;
    void floatBonus(int bonus);

    Child<Node> scorePlace{this, "Text_score"};
    Child<Node> killsPlace{this, "Text_killNum"};
    Child<Node> wordPlace{this, "Image_3"};
    Child<Node> streakFrame{this, "Image_4"};
    NumericLabel* score = nullptr;
    Tier tiers[3];
};
