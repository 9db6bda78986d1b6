#pragma once

#include <vector>

#include "Classes/UI/MainScene/Result/ResultButtons.h"
#include "hud/Pause/StageRecommendUI.h"

// A lost battle, with up to two ways to come back stronger. Following one leaves the battle as "Return" does.
class LostUI : public Screen<LostUI> {
 public:
    // Ids of advice on what can be done at once: first for whoever fought.
    static std::vector<unsigned> getFrustrationGuideList(int count);

    void initFields() override;
    void onEnter() override;

 private:
    void showAdvice();

    Child<Widget> background{this, "background"};
    Child<Node> lamp{this, "Spine_kulou"};
    Child<Node> adviceHeading{this, "txtAdvice"};
    Child<StageRecommendUI> advice[2]{{this, "item1"}, {this, "item2"}};
    ResultButtons buttons{this, false};
};
