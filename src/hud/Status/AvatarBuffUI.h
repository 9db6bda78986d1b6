#pragma once

#include "hud/HudWidget.h"

// One effect that lies on the hero. A shadow goes round it while its time runs out.
class AvatarBuffUI : public Hud<AvatarBuffUI> {
 public:
    void setBuffIcon(Str picture);
    void setIsBuff(bool good);
    void setCd(float seconds, float fromPercent, float toPercent);
    void setNum(int stacks);
    void setEmpty();

 private:
    void wire() override;

    Child<ImageView> icon{this, "imgBuff"};
    Child<Node> goodFrame{this, "Image_141"};
    Child<Node> badFrame{this, "Image_141_Copy"};
    Child<Text> stackCount{this, "lbNum"};
    ProgressTimer* sweep = nullptr;
};
