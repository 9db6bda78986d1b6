#pragma once

#include <vector>

#include "Classes/UI/MainScene/Result/ResultButtons.h"

// A lost battle, with up to two ways to come back stronger. Following one leaves the battle as "Return" does.
class LostUI : public Screen<LostUI> {
 public:
    // Ids of advice: first what the player could do at once, then by chance whatever is open.
    static std::vector<unsigned> getFrustrationGuideList(int count);

    void initFields() override;
    void onEnter() override;

 private:
    Child<Widget> background{this, "background"};
    Child<Node> lamp{this, "Spine_kulou"};
    ResultButtons buttons{this, false};
};
