#pragma once

#include "hud/HudWidget.h"

// The hero's combo: a star for each level, a bar towards the next, and a word of praise. For a HUD that wants it.
class ComboBarUI : public Node {
 public:
    ComboBarUI();

 private:
    Sprite* addPicture(Str picture, Vec2 at = {});
    SkeletonNode* addPraise(Vec2 at);
    void onUpdateCombo(const ComboMsg&);

    Sprite* stars[3]{};
    ProgressTimer* bar = nullptr;
    SkeletonNode* word = nullptr;
    SkeletonNode* bonus = nullptr;
    int level = 0;
    Listeners listeners;
};
