#pragma once

#include "Classes/UI/MainScene/Chip/ChipInfoUI.h"
#include "Classes/UI/Rows.h"

// A spare chip with a box to tick for the smelter. With six chosen, only those have a box.
class ChipSmeltBag : public Screen<ChipSmeltBag> {
 public:
    void setId(uint64_t id, bool isShown);  // shown: the sheet beside the list tells of it
    void initFields() override;

 private:
    void setChoose();
    void look();

    Child<Widget> background{this, "imgBg"};
    Child<Node> highlight{this, "imgChoose"};
    Child<Text> nameText{this, "lbName"};
    Child<ImageView> frame{this, "imgFrame"};
    Child<ImageView> icon{frame, "imgIcon"};
    Child<Text> levelText{this, "lbLvVal"};
    Child<CheckBox> box{this, "chkChoose"};
    Child<Node> newMark{this, "imgNew"};

    uint64_t chipId = 0;
};

// All chips that may be melted, the least precious first. What is ticked here stands in the smelter at once.
class ChipSmeltChooseUI : public Screen<ChipSmeltChooseUI> {
 public:
    void setData(const std::vector<int>& excludedQualities);
    void initFields() override;

 private:
    void onShowChipInfo(uint64_t id);

    Child<Node> panel{this, "panel"};
    Rows<ChipSmeltBag> candidates{this, "panel/imgBg2/list", {311, 100}};
    Child<Node> emptyNote{panel, "empty"};
    Child<ChipInfoUI> tips{panel, "nodeChip"};
    Child<Button> okButton{panel, "btnOK"};
    Child<Button> cancelButton{panel, "btnCancel"};
    Child<Button> closeButton{panel, "btnClose"};

    uint64_t shownId = 0;
};
