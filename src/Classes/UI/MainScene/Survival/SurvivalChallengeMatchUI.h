#pragma once

#include "Classes/UI/Screen.h"

namespace qd {
struct MessageSurvivalStart;
}

// Waits until the server has found an opponent. After a few seconds the player may call it off.
class SurvivalChallengeMatchUI : public Screen<SurvivalChallengeMatchUI> {
 public:
    void initFields() override;
    void onEnter() override;

 private:
    void updateTime();
    void leave();
    void handOver(const qd::MessageSurvivalStart&);

    Child<Button> cancelButton{this, "Button"};
    Child<Text> timer{this, "txtReward2_Copy"};
    Child<Node> boat{this, "boat", false};
    int waitedSeconds = 0;
};
