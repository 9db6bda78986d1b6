#pragma once

#include "hud/HudWidget.h"

// The bullets in the weapon, out of how many; its bar fills again while the weapon is reloaded.
class ReloadAreaUI : public Hud<ReloadAreaUI> {
 public:
    void setPercent(float percent) { bar->setPercent(percent); }
    void updateBulletCount();

 private:
    void wire() override;
    void refresh() override { updateBulletCount(); }

    Child<Node> bulletsPlace{this, "nodeNum1"};
    Child<Node> capacityPlace{this, "nodeNum2"};
    Child<Sprite> separator{this, "separator"};
    Child<Node> endlessMark{this, "imgMax"};
    Child<LoadingBar> bar{this, "cooldownBar"};
    NumericLabel* bullets = nullptr;
    NumericLabel* capacity = nullptr;
};

// A bar in a frame that a mode may show; the HUD keeps it hidden.
class OverloadProgressUI : public Hud<OverloadProgressUI> {
    Child<LoadingBar> bar{this, "Image_1/LoadingBar_1"};
};
