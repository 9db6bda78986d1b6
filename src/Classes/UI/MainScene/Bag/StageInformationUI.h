#pragma once

#include "Classes/UI/Screen.h"

// A stage in which an item can be found: its chapter and name, and the battles left today or its lock.
class StageInformationUI : public Screen<StageInformationUI> {
 public:
    void refreashData(uint32_t stageTmplId);

 private:
    Child<Node> panel{this, "panel"};
    Child<Text> chapterName{panel, "stagegroupname"};
    Child<Text> stageName{panel, "stagename"};
    Child<Text> difficulty{panel, "stagedifficulty"};
    Child<Node> countLabel{panel, "entertxt"};
    Child<Text> battlesLeft{panel, "enternum"};
    Child<Text> battlesADay{panel, "enternumsum"};
    Child<Node> lock{panel, "locked"};
};
