#pragma once

#include "hud/HudWidget.h"

// What the player should do next, on a plate that grows with the text.
class TargetTips : public Hud<TargetTips> {
 public:
    void setString(Str text);

 private:
    Child<Text> line{this, "Text_1"};
    Child<Node> plate{this, "Image_1"};
};
