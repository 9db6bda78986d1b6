#pragma once

#include "hud/HudWidget.h"

struct GuideEvent;

// The pause button, and the switch for fighting automatically.
class SystemFunctionUI : public Hud<SystemFunctionUI> {
 public:
    void setPauseBtn(bool visible) { pauseButton->setVisible(visible); }
    // Forbidding hides the switch at once; allowing waits for decideAutoFightVisible().
    void setAutoFightShouldVisiable(bool allowed);
    void decideAutoFightVisible();

    // By its key, before the switch shows and while somebody speaks: it goes on, and says so.
    void startUnseen();
    Button* getAutoFightButton() const { return autoFightButton; }
    void guideAutoFightButtonClick(GuideEvent*);

 private:
    void wire() override;
    void toggleAutoFight();

    Child<Button> pauseButton{this, "pause"};
    Child<Button> autoFightButton{this, "autoFight"};
    bool autoFight = false;
    bool autoFightAllowed = false;
};
