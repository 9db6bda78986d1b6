#pragma once

#include "Classes/UI/MainScene/Errand/ErrandPay.h"
#include "Classes/UI/Rows.h"

struct GuideEvent;

// The slip of one errand: what it pays, and a button to begin it, the time until they are back, or their chests. That
// of a locked chapter names the stage that opens it.
class PartnerTaskItem : public Screen<PartnerTaskItem> {
 public:
    void initWithTask(const qd::GamePartnerTask*);  // may be null

    // --- The tutorial ---
    uint32_t getChapterId() const { return chapterId; }
    Button* getStartTaskButton() const { return startButton; }
    void guideStartTaskButtonClick(GuideEvent*) { openErrand(); }

    void initFields() override;
    void refresh() override;
    void onExit() override;

 private:
    void showHints(Str first, Str second, Str third);
    void updateTaskStatus(const qd::PartnerTaskData&);
    void countDown();
    void timeOver();
    void openErrand() const;
    void openChests() const;

    Child<Node> locked{this, "panelLocked"};
    Child<Node> lockedSheet{locked, "img-bg2"};
    Child<Text> hints[3]{{locked, "textHint1"}, {locked, "textHint2"}, {locked, "textHint3"}};
    Child<Node> unlocked{this, "panelUnlocked"};
    Child<Text> title{unlocked, "txtTitle"};
    Child<ImageView> rank{unlocked, "imgRank"};
    Child<Text> partnerCount{unlocked, "txtPartnerNumber"};
    Child<Text> timeLabel{unlocked, "lbTime"};
    Child<Text> timeText{unlocked, "txtTime"};
    Child<Button> startButton{unlocked, "btnStartTask"};
    Child<Button> busyButton{unlocked, "btnBusy"};
    Child<Button> rewardButton{unlocked, "btnGetReward"};
    Child<Node> shade{unlocked, "panelGrey"};
    ErrandPay pay[4]{
        {this, "panelUnlocked/imgExp", "panelUnlocked/txtXExp", "panelUnlocked/txtExp"},
        {this, "panelUnlocked/imgGold", "panelUnlocked/txtXGold", "panelUnlocked/txtGold"},
        {this, "panelUnlocked/imgDiamond", "panelUnlocked/txtXDiamond", "panelUnlocked/txtDiamond"},
        {this, "panelUnlocked/imgBasicChest", "panelUnlocked/txtXBasicChest", "panelUnlocked/txtBasicChest"}};

    uint32_t chapterId = 0;
};

// The errands of all chapters.
class PartnerTaskMainUI : public Screen<PartnerTaskMainUI> {
 public:
    PartnerTaskItem* getPartnerTaskItem(int index) const;  // for the tutorial; null while it is out of sight

    void initFields() override;
    void refresh() override;

 private:
    Rows<PartnerTaskItem, uint32_t> errands{this, "panelItems", {832, 100}};
    Child<Button> rulesButton{this, "btnRule"};
};
