#pragma once

#include "Classes/UI/MainScene/Item/ItemButtonUI.h"
#include "Classes/UI/Screen.h"

struct GuideEvent;
namespace qd {
struct ElementStageGroupListTemplate;
}

// When a trial that is closed today opens, and what it gives. Any tap beside it closes it.
class NotOpenTipsUI : public Screen<NotOpenTipsUI> {
 public:
    void setData(const qd::ElementStageGroupListTemplate&);
    void initFields() override;

 private:
    Child<Widget> backdrop{this, "backdrop"};
    Child<Text> name{this, "lbName"};
    Child<Text> days{this, "lbDesc0"};
    Child<Text> description{this, "lbDesc1"};
    Child<ItemButtonUI> items[8]{{this, "nodeItem0"}, {this, "nodeItem1"}, {this, "nodeItem2"}, {this, "nodeItem3"},
                                 {this, "nodeItem4"}, {this, "nodeItem5"}, {this, "nodeItem6"}, {this, "nodeItem7"}};
};

// The door of one element's trials, grey while it is closed.
class TrialPanel : public Screen<TrialPanel> {
 public:
    void setData(const qd::ElementStageGroupListTemplate&);
    bool isOpen() const { return open; }
    Node* getGuideNode() const { return door; }
    void guideTrialClick(GuideEvent*);
    void initFields() override;

 private:
    void knock();

    Child<ImageView> door{this, "imgIcon"};
    Child<Text> name{door, "lbName"};
    Child<ImageView> sign{door, "imgType"};
    Child<Node> light{door, "imgBg"};
    const qd::ElementStageGroupListTemplate* trial = nullptr;
    bool open = false;
};

// The trials of up to five elements, side by side.
class TrialMainUI : public Screen<TrialMainUI> {
 public:
    Node* getTrialPanel() const;  // the first that is open, or null
    void guideTrialClick(GuideEvent*);
    void initFields() override;
    void refresh() override;

 private:
    Child<TrialPanel> panels[5]{
        {this, "nodeTrial0"}, {this, "nodeTrial1"}, {this, "nodeTrial2"}, {this, "nodeTrial3"}, {this, "nodeTrial4"}};
    TrialPanel* guidePanel = nullptr;
};

// After the day has changed, closes the trials' screens and asks for the new day's. Whether it has.
bool renewTrialsOfYesterday();
