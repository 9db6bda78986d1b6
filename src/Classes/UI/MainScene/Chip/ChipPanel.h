#pragma once

#include "Classes/UI/MainScene/Chip/ChipNotes.h"
#include "Classes/UI/MainScene/Formation/HeadButton.h"
#include "Classes/UI/MainScene/Growth/WeaponPositionUI.h"
#include "Classes/UI/Tabs.h"

struct GuideEvent;

// Shows the chip of a place, or its grey outline, and the red dot when a new chip for it waits.
void showChipPlace(WeaponPositionUI& slot, int group, int position);

// The wheelhouse: the six chips of one of three groups around a hero, and in the logbook what they give together.
class ChipPanel : public Screen<ChipPanel> {
 public:
    void setCurrChipGroupId(int group);
    void setAvatar(uint64_t id);  // a change is told to the server
    void refreashData();

    // --- The tutorial ---
    WeaponPositionUI* getPositionUI(int index) const;
    void guidePositionUIClick(int index, GuideEvent*);

    void initFields() override;
    void onEnter() override;
    void onGainFocus() override;

 private:
    void chooseGroup(int group);
    void openPlace(int index) const;
    void setChipGroupTips();

    Child<Node> panel{this, "panel"};
    Child<WeaponPositionUI> positions[6]{{panel, "equip0"}, {panel, "equip1"}, {panel, "equip2"},
                                         {panel, "equip3"}, {panel, "equip4"}, {panel, "equip5"}};
    Tabs groups{this, {"panel/btnGroup0", "panel/btnGroup1", "panel/btnGroup2"}};
    Child<Button> avatarButton{panel, "btnAvatarChange"};
    Child<Button> rulesButton{panel, "btnDesc"};
    Child<HeadButton> head{panel, "avatarNode"};
    Child<ScrollView> tipsView{panel, "scrollView"};
    Child<Node> emptyNote{panel, "empty"};
    ChipNotes notes{this, "panel"};

    int currentGroup = 0;
    uint64_t avatarId = 0;
};
