#pragma once

#include "Classes/UI/Screen.h"

struct GuideEvent;

// The little menu above the town's chip button: to the chips, or to the smelter. It folds after any tap.
class SubFunctionPanel : public Screen<SubFunctionPanel> {
 public:
    void refreashData() { refresh(); }
    void guideChipButtonClick(GuideEvent* step);  // the tutorial taps "Chips"

    void initFields() override;
    void refresh() override;

 private:
    void openChips();
    void openSmelter();

    Child<Panel> backdrop{this, "backdrop"};
    Child<Button> chips{this, "btnChip"};
    Child<Node> newChipDot{chips, "noticeIcon"};
    Child<Button> smelter{this, "btnSmelt"};
};
