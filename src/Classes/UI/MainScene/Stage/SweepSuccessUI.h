#pragma once

#include "Classes/UI/Screen.h"
#include "account/events.h"
#include "proto/records.h"

// Up to five things that one patrol has brought; each is hidden until it pops in.
class SweepRewardUI : public Screen<SweepRewardUI> {
 public:
    std::vector<Node*> setData(const qd::SweepStageReward& pass, size_t first);  // gives their frames

 private:
    Child<Node> slots[5]{{this, "Node_1"}, {this, "Node_2"}, {this, "Node_3"}, {this, "Node_4"}, {this, "Node_5"}};
};

// One patrol, or the extra reward: a title, rows of things, and experience and gold. It is as high as it needs to be.
class SweepSuccessPanelUI : public Screen<SweepSuccessPanelUI> {
 public:
    void setData(const qd::SweepStageReward& pass, int passIndex);
    const std::vector<Node*>& getFrames() const { return frames; }
    void showOtherWidget(bool shown) { earnings->setVisible(shown && !isExtra); }
    void showAllFrameWidget();

 private:
    Child<Node> header{this, "Image_33"};
    Child<Text> passTitle{header, "Node_27/TextBattle"};
    Child<Node> extraTitle{header, "TextReward"};
    Child<Node> earnings{this, "ExpAndGoldNode"};
    Child<Node> earningsPlate{earnings, "Image_32"};
    Child<Text> gold{earnings, "TextGold"};
    Child<Text> exp{earnings, "TextExp"};
    std::vector<Node*> frames;
    bool isExtra = false;
};

// The patrols report, one after the other. A tap shows all at once; the next one closes it.
class SweepSuccessUI : public Screen<SweepSuccessUI> {
 public:
    void setData(const qd::MessageSweepStage&);
    void initFields() override;

 private:
    void buildPanels(const std::vector<qd::SweepStageReward>&);
    Action reportOf(SweepSuccessPanelUI*);
    void finish();

    Child<Widget> backdrop{this, "PanelBg"};
    Child<Button> closeButton{this, "ButtonClose"};
    Child<ScrollView> list{this, "ScrollView"};
    Child<Node> endMark{list, "ImageOver"};
    Child<Node> light{endMark, "lightSpineNode"};
    std::vector<SweepSuccessPanelUI*> panels;
    qd::LevelUp before;
    bool finished = false;
};
