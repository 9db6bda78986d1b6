#pragma once

#include "Classes/UI/Screen.h"

struct GuideEvent;
struct TeamMember;

namespace qd {
struct QualityUp;
}

// A place of a talisman: filled, or grey with a word on what the bag can do about it. A tap opens its item's details.
class GeneEquipUI : public Screen<GeneEquipUI> {
 public:
    void setData(const TeamMember& bearer, int index);
    void guideGeneEquip(GuideEvent*);

    void initContentSize() { setContentSize(qualityFrame->getContentSize()); }
    void initFields() override;

 private:
    enum Mark { ownedTooEarly, composableTooEarly, owned, composable, none };
    void openItem() const;

    Child<ImageView> qualityFrame{this, "imgQuality"};
    Child<ImageView> icon{this, "imgGene"};
    Child<Node> marks[4]{{this, "imgState1"}, {this, "imgState2"}, {this, "imgState3"}, {this, "imgState4"}};
    Child<Node> missing{this, "noEquip"};
    Child<Text> ownedText{missing, "curr"};
    Child<Text> neededText{missing, "amount"};
    Child<Node> emptyBack{this, "zidi"};

    uint64_t bearerId = 0;
    int index = 0;
    uint32_t itemId = 0;
    uint16_t needed = 0;
    bool wasFilled = false;
};

// The talisman's page of the wardrobe: its places, its rank, and the button that raises it.
class GeneMainUI : public Screen<GeneMainUI> {
 public:
    void setGameGene(uint64_t bearerId);  // that of a hero or partner

    // --- The tutorial ---
    GeneEquipUI* getGeneEquip(int index) const;
    Button* getRankButton() const { return rankButton; }
    void guideRankButton(GuideEvent*) { raiseRank(); }  // the reply completes the step

    void initFields() override;
    void refresh() override;

 private:
    void setGeneItemPosition(int count);
    void raiseRank();
    void onUpQuality(const qd::QualityUp&);

    Child<GeneEquipUI> slots[6]{{this, "di/ProjectNode_1"}, {this, "di/ProjectNode_2"}, {this, "di/ProjectNode_3"},
                                {this, "di/ProjectNode_4"}, {this, "di/ProjectNode_5"}, {this, "di/ProjectNode_6"}};
    Child<ImageView> lineIcon{this, "Image_3"};
    Child<ImageView> linePicture{this, "Image_4"};
    Child<Button> rankButton{this, "Button_1"};
    Child<Node> rankDot{rankButton, "Image_53"};
    Child<Text> rankText{this, "Text_1_Copy"};
    Child<Text> goldText{this, "gold"};
    Child<Text> topText{this, "top"};
    Child<Text> advice{this, "advice"};

    uint64_t bearerId = 0;
};
