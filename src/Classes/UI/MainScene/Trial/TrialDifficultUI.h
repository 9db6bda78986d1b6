#pragma once

#include "Classes/UI/Popup.h"
#include "Classes/UI/Rows.h"

struct GuideEvent;

// One difficulty of a trial, with a lock while the account is too low for it.
class TrialDiffcultyPanel : public Screen<TrialDiffcultyPanel> {
 public:
    void setData(unsigned groupId, int index);
    Node* getGuideNode() const { return card; }
    void guideDifficultyClick(GuideEvent*);
    void initFields() override;

 private:
    void choose() const;

    Child<ImageView> card{this, "imgBg"};
    Child<ImageView> icon{card, "imgIcon"};
    Child<Node> pressedLook{card, "imgBg2"};
    Child<ImageView> label{card, "imgDifficult"};
    Child<Node> lock{card, "imgNotOpen"};
    unsigned groupId = 0;
    int index = 0;
    float labelX = 0;
};

// The difficulties of one element's trial, with the tries that are left today and what one costs.
class TrialDifficultUI : public Screen<TrialDifficultUI> {
 public:
    void setData(unsigned id) { groupId = id; }  // before show()
    Node* getGuideNode() const;                  // the easiest, or null
    void guideDifficultyClick(GuideEvent*);

    void initFields() override;
    void refresh() override;
    void onGainFocus() override;

 private:
    Popup body{this, "imgBg"};
    Child<Widget> backdrop{this, "noAdjust_backdrop"};
    Child<Button> closeButton{this, "imgBg/btnClose"};
    Child<Button> name{this, "imgBg/lbName"};
    Child<Text> tries{this, "imgBg/lbCountVal"};
    Child<Text> cost{this, "imgBg/lbCostEnergyVal"};
    Rows<TrialDiffcultyPanel, int> difficulties{this, "imgBg/list", {170, 170}, Way::horizontal};
    unsigned groupId = 0;
};
