#pragma once

#include "hud/HudWidget.h"

// A race: the cart's place on the track, and the points for all that it has run over.
class RacingChapterUI : public Hud<RacingChapterUI> {
 public:
    void setTrackLength(float distance) { trackLength = distance; }
    int getScore() const { return score; }
    void runEndAction();  // the word of the finish springs up

 private:
    void wire() override;
    void setScoreText(int points) { scoreLabel->setString(std::to_string(points)); }
    void showProgress(float percent);

    Child<Node> scorePlate{this, "Image_84"};
    Child<Node> finish{this, "Image_85"};
    Child<LoadingBar> bar{this, "LoadingBar_1"};
    Child<Node> car{this, "car"};
    NumericLabel* scoreLabel = nullptr;
    int score = 0;
    float trackLength = 1;
};
