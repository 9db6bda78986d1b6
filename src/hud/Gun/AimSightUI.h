#pragma once

#include "hud/HudWidget.h"

namespace qd {
struct GunInstanceConfigTemplate;
}

// The fixed gun's sight in the middle of the window; the field moves under it. It also keeps the gun's heat: each shot
// adds to it, each idle second takes from it, and too much of it blocks the gun until it has cooled.
class AimSightUI : public Hud<AimSightUI> {
 public:
    void initData();
    void addPosition(Vec2 onField);
    const qd::GamePosition& getAimGamePosition() const { return aimed; }  // the ground under it
    void showAimImage(bool red);

    void changeTemperature(float delta);
    void update(float seconds) override;

 private:
    void wire() override;
    void setPercentage(float heat);
    void setCanAttack(bool);
    void resetHeat();
    void showSpellMarker(int index, bool shown);

    Child<Node> plainSight{this, "biaozhi-normal"};
    Child<Node> redSight{this, "biaozhi-hong"};
    Child<Node> spellMarkers[2]{{this, "Image_3_Copy/Image_2"}, {this, "Image_3_Copy_Copy/Image_2_Copy"}};
    Child<Node> hotTip{this, "Image_4"};
    Child<Node> tooHotTip{this, "Image_8"};
    Child<Node> gaugePlace{this, "Image_1/LoadingBar_1"};
    ProgressTimer* gauge = nullptr;

    const qd::GunInstanceConfigTemplate* config = nullptr;
    qd::GamePosition aimed;
    float temperature = 0;
    float coolingTimer = 0;
    bool waitingToCool = false;
    bool firing = true;
    bool canAttack = true;
    bool mayWarn = true;
};
